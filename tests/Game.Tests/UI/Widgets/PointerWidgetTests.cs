using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Vesk.Utils.Components;

namespace Thornveil.Tests;

public class PointerWidgetTests : WidgetFixture
{
    readonly List<string> heard = [];

    [Theory]
    [InlineData(0, 0, "click")]
    [InlineData(12, 0, "click")]
    [InlineData(0, 1, "long click")]
    [InlineData(40, 0, "")]
    public void APressThatWandersIsNeitherClickNorLongPress(float way, float wait, string expected)
    {
        var pointer = UIPointerUtil.Get(Node(200, 200));
        pointer.onPointerClick = _ => heard.Add("click");
        pointer.onFirstLongPress = _ => heard.Add("long");
        pointer.onRest = _ => heard.Add("rest");
        Stroke(Middle(pointer.Object), new(way, 0), frames: way > 20 ? 40 : 1, wait);
        Assert.Equal(expected, string.Join(' ', heard));
    }

    [Fact]
    public void AClickAfterASlowFrameIsNoLongPress()
    {
        var pointer = UIPointerUtil.Get(Node(200, 200));
        pointer.onPointerClick = _ => heard.Add("click");
        pointer.onFirstLongPress = _ => heard.Add("long");
        InputFeed.Finger(1, Middle(pointer.Object), TouchStage.Began);
        Engine.Hosting.App.Step(seconds: 0.5);
        InputFeed.Finger(1, Middle(pointer.Object), TouchStage.Ended);
        Frames(2);
        Assert.Equal(["click"], heard);
    }

    [Fact]
    public void TheMouseRestsOnceOnANode()
    {
        var pointer = UIPointerUtil.Get(Node(200, 200));
        pointer.onRest = _ => heard.Add("rest");
        InputFeed.MoveMouse(Middle(pointer.Object));
        Seconds(0.3f);
        Assert.Empty(heard);
        Seconds(1);
        Assert.Single(heard);
    }

    [Theory]
    [InlineData(1.1f, 60, "right")]
    [InlineData(-1.1f, 60, "left")]
    [InlineData(0.8f, 60, "neither")]
    [InlineData(0.8f, 3, "right")]
    public void ASwipeIsLongOrQuick(float swipeLengths, int frames, string expected)
    {
        var swipe = MyDragEventUtil.Get(Node(50, 50));
        swipe.onDragPositive = () => heard.Add("right");
        swipe.onDragNegative = () => heard.Add("left");
        swipe.onDragInvalid = () => heard.Add("neither");
        Stroke(Middle(swipe.Object), new(swipeLengths * 0.05f * Screen.Size.X, 0), frames);
        Assert.Equal([expected], heard);
    }

    [Theory]
    [InlineData(90, 0, "b a ")]
    [InlineData(170, 0, " b a")]
    [InlineData(30, 0, "a b ")]
    [InlineData(0, 200, " b ")]
    public void ADroppedSlotSwapsWithTheNearestAndFliesHome(float x, float y, string expected)
    {
        var grid = Node(0, 0).Add(new DragGrid { outRemove = true });
        grid.Init(80, 80, [new(0, 0), new(100, 0), new(200, 0)]);
        foreach (string name in new[] { "a", "b" }) grid.Add(DragGrid.None, Node(10, 10), name);
        Stroke(Middle(grid.Object), new(x, y), frames: 20);
        Seconds(0.5f);
        Assert.Equal(expected, string.Join(' ', grid.GetItemDatas()));
        Assert.Equal(Vector2.Zero, grid.GetItemPosition(0));
    }

    [Theory]
    [InlineData(80, true)]
    [InlineData(-80, false)]
    [InlineData(30, null)]
    public void TwoFingersSpreadOrPinchOnlyBeyondAThreshold(float by, bool? isSpread)
    {
        var node = Node(600, 300);
        bool? told = null;
        TouchUtil.Get(node).onDragCallBack = spread => told = spread;
        InputFeed.Finger(2, Middle(node) - new Vector2(150, 0), TouchStage.Began);
        Frames();
        Stroke(Middle(node), by: new(by, 0), frames: 4);
        Assert.Equal(isSpread, told);
    }

    [Fact]
    public void ANodeThatIsLiftedForADragComesHomeWhereItWasLetGo()
    {
        var home = Node(300, 300);
        var node = Node(50, 50, home);
        var goal = Middle(node) + new Vector2(200, 40);
        bool wasLifted = false;
        UIDragUtil.Get(node, overlay: true).onDrag = _ => wasLifted = node.Parent != home;
        Stroke(Middle(node), by: new(200, 40), frames: 4);
        Assert.Equal((true, home), (wasLifted, node.Parent));
        Assert.True(Vector2.Distance(goal, Middle(node)) < 0.1f);
    }

    [Fact]
    public void AViewportThatTakesDragsItselfStillScrollsItsList()
    {
        var list = Node(200, 200);
        var viewport = Node(200, 200, list);
        var content = Node(200, 1000, viewport).Box();
        list.Add(new ScrollRect { Viewport = viewport.Box(), Content = content, Vertical = true });
        viewport.Add<ViewportDragUtil>();
        Stroke(Middle(list), new(0, 80), frames: 20);
        Assert.True(content.AnchoredPosition.Y > 40);
    }
}
