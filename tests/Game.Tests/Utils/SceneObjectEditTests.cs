using Engine.Interface;
using Engine.Scene;

namespace Thornveil.Tests;

public class SceneObjectEditTests : GameFixture
{
    [Theory]
    [InlineData(true, 5), InlineData(false, 1)]
    public void ALayerPassesAChildThatHasItAlreadyOnlyWhenSetAfresh(bool afresh, int expected)
    {
        var root = new SceneObject("root");
        var grandchild = new SceneObject("grandchild", new SceneObject("child", root) { Layer = 5 }) { Layer = 1 };
        root.SetLayer(5, afresh);
        Assert.Equal((5, expected), (root.Layer, grandchild.Layer));
    }

    [Fact]
    public void GreyReachesHiddenDescendantsAndIsTakenBack()
    {
        var root = new SceneObject("root");
        var label = new SceneObject("label", new SceneObject("hidden", root) { Active = false }).Add(new Label());
        root.ToGray();
        Assert.True(label.Grey);
        root.BackGray();
        Assert.False(label.Grey);
    }
}
