using Engine.Scene;

namespace Engine.Tests.Scene;

public class TransformTests : RunningApp
{
    [Fact]
    public void AChildFollowsItsMirroredParent()
    {
        var body = new SceneObject("body") { LocalPosition = new(10, 5, -100) };
        var arm = new SceneObject("arm", body) { LocalPosition = new(1, 0, -1), LocalRotation = 90 };
        var hand = new SceneObject("hand", arm) { LocalPosition = new(2, 0, 0) };
        AssertNear(new(11, 7, -101), hand.Position);

        body.LocalScale = new(-1, 1);

        AssertNear(new(9, 7, -101), hand.Position);
        Assert.Equal(-90, hand.Rotation);
    }

    [Fact]
    public void ReparentingKeepsEitherThePlaceOrTheLocalValues()
    {
        var cart = new SceneObject("cart") { LocalPosition = new(3, 4, 5), LocalRotation = 30, LocalScale = new(-2, 2) };
        SceneObject Crate() => new("crate") { LocalPosition = new(1, 1, 0), LocalRotation = 10 };
        var stays = Crate();
        var rides = Crate();
        var corner = stays.ToWorld(Vector2.One);

        stays.SetParent(cart, keepWorld: true);
        rides.SetParent(cart);

        AssertNear(new(corner, 0), new(stays.ToWorld(Vector2.One), stays.Position.Z));
        AssertNear(new(cart.ToWorld(Vector2.One), 5), rides.Position);
        Assert.Throws<InvalidOperationException>(() => cart.SetParent(rides));
    }

    [Fact]
    public void PathsFindInactiveObjectsAndTryEveryNamesake()
    {
        var root = new SceneObject("root");
        _ = new SceneObject("row", root);
        var cell = new SceneObject("cell", new SceneObject("row", root) { Active = false });

        Assert.Same(cell, root.Find("row/cell"));
        Assert.Same(cell, SceneTree.Find("row/cell"));
        Assert.Null(root.Find("cell"));
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4, $"{actual}");
}
