using Engine.Entities;
using Engine.Physics;

namespace Engine.Tests;

public sealed class PhysicsTests : IDisposable
{
    readonly World world = new(typeof(MotionSystem), typeof(ContactSystem));

    EntityManager Entities => world.Entities;

    public void Dispose() => world.Dispose();

    [Fact]
    public void BodiesFallByTheirFactorAndDampingLimitsTheirSpeed()
    {
        var stone = Body();
        var feather = Body();
        var ghost = Body();
        Entities.Add(stone, new GravityFactor(2));
        Entities.Add(feather, new GravityFactor(1));
        Entities.Add(feather, new Damping(20));
        Entities.Add(ghost, new Velocity(new(3, 0)));

        for (int step = 0; step < 60; step++) world.Update();

        Assert.Equal(-19.6f, Entities.Get<Velocity>(stone).Linear.Y, 0.01f);
        Assert.Equal(-9.8f, Entities.Get<Position>(stone).Value.Y, 0.2f);
        Assert.Equal(-0.327f, Entities.Get<Velocity>(feather).Linear.Y, 0.01f);
        Assert.Equal(0, Vector2.Distance(new(3, 0), Entities.Get<Position>(ghost).XY), 0.001f);
    }

    [Fact]
    public void AContactEntersStaysAndExitsAndOnlyBetweenLayersThatMeet()
    {
        var contacts = world.GetSystem<ContactSystem>();
        contacts.Layers.Allow(1, 2);
        var wall = Body();
        var stranger = Body();
        var ball = Body();
        Entities.Add(wall, Collider.Box(default, new(2), layer: 1));
        Entities.Add(stranger, Collider.Box(default, new(2), layer: 1));
        Entities.Get<Position>(stranger).XY = new(0, 1.9f);
        Entities.Add(ball, Collider.Sphere(new(-2.4f, 0), 0.1f, layer: 2));
        Entities.Add(ball, new Velocity(new(60, 0)));

        List<string> seen = [];
        for (int step = 0; step < 5; step++)
        {
            world.Update();
            Assert.All(contacts.Contacts.ToArray(), contact => Assert.Equal((wall, ball), (contact.A, contact.B)));
            seen.Add(string.Concat(contacts.Contacts.ToArray().Select(contact => contact.State)));
        }

        Assert.Equal(["", "Enter", "Stay", "Exit", ""], seen);
    }

    [Theory]
    [InlineData("box", "box", 1.9f, 1.9f, true)]
    [InlineData("box", "box", 2, 0, false)]
    [InlineData("sphere", "box", 1.9f, 0, true)]
    [InlineData("sphere", "box", 1.8f, 1.8f, false)]
    [InlineData("sphere", "sphere", 1.5f, 1.5f, false)]
    [InlineData("sphere", "rising", 1.5f, 1.5f, true)]
    [InlineData("sphere", "rising", -1.5f, 1.5f, false)]
    [InlineData("rising", "falling", 0.5f, 0, true)]
    [InlineData("rising", "rising", 0.5f, 0, false)]
    [InlineData("rising", "box", 0, 0, true)]
    public void ShapesOverlapByTheirOutlineNotTheirBounds(string first, string second, float x, float y, bool overlap)
    {
        Assert.Equal(overlap, Shape(first).Overlaps(default, Shape(second), new(x, y)));
        Assert.Equal(overlap, Shape(second).Overlaps(new(x, y), Shape(first), default));

        static Collider Shape(string name) => name switch
        {
            "box" => Collider.Box(default, new(2)),
            "sphere" => Collider.Sphere(default, 1),
            "rising" => Collider.Capsule(new(-3), new(3), 0.1f),
            _ => Collider.Capsule(new(-3, 3), new(3, -3), 0.1f),
        };
    }

    [Fact]
    public void TheIndexFindsWhatComparingWithEveryBoxFinds()
    {
        var index = new BoxIndex<Rect>();
        var random = new XorShift32(5);
        for (int round = 0; round < 3; round++)
        {
            Rect[] boxes = [.. Enumerable.Range(0, 500).Select(_ => Any(6))];
            index.Clear();
            foreach (var box in boxes) index.Add(box, box);

            foreach (var area in Enumerable.Range(0, 200).Select(n => Any(n == 0 ? 1e12f : 12)))
                Assert.Equal(boxes.Where(area.Overlaps), index.Touching(area).ToArray());
        }

        Rect Any(float size) =>
            new(random.NextFloat(-60, 60), random.NextFloat(-60, 60), random.NextFloat(0, size), random.NextFloat(0, size));
    }

    Entity Body()
    {
        var body = Entities.Create(new Position());
        Entities.Add<Velocity>(body);
        return body;
    }
}
