using Engine.Hosting;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Engine.Tests.Interface;

public class PointerTests : OnCanvas
{
    readonly List<string> log = [];

    class PressSpy(List<string> log) : Behaviour, IPressHandler, IClickHandler
    {
        public void OnPointerDown(PointerEvent pointer) => Note("down");
        public void OnPointerUp(PointerEvent pointer) => Note("up");
        public void OnPointerClick(PointerEvent pointer) => Note($"click{pointer.ClickCount}");

        protected void Note(string what) => log.Add($"{Object.Name}.{what}");
    }

    sealed class DragSpy(List<string> log) : PressSpy(log), IDragHandler
    {
        public void OnBeginDrag(PointerEvent pointer) => Note("begin");
        public void OnDrag(PointerEvent pointer) => Note("drag");
        public void OnEndDrag(PointerEvent pointer) => Note("end");
    }

    sealed class HoverSpy(List<string> log) : Behaviour, IHoverHandler
    {
        public void OnPointerEnter(PointerEvent pointer) => log.Add($"{Object.Name}.enter");
        public void OnPointerExit(PointerEvent pointer) => log.Add($"{Object.Name}.exit");
    }

    /// <summary>A list with a row in its middle, and a button far to the right.</summary>
    SceneObject ShowList()
    {
        var root = Show("""
            <node name='list' size='200,200' touch='yes'>
              <node name='row' size='200,50'><node name='icon' size='40,40' touch='yes'/></node>
            </node>
            <node name='button' pos='400,0' size='60,60' touch='yes'/>
            """);
        root.Find("list")!.Add(new DragSpy(log));
        root.Find("list/row")!.Add(new PressSpy(log));
        root.Find("button")!.Add(new PressSpy(log));
        return root;
    }

    SceneObject ShowPage(string name)
    {
        var page = Show("<node name='button' size='200,200' touch='yes'><Button/></node>");
        page.Add<Page>();
        page.Find("button")!.Get<Button>()!.Clicked += () => log.Add(name);
        return page;
    }

    [Theory]
    [InlineData(0, 0, 0, 0, "row.down row.up row.click1")]
    [InlineData(0, 0, 0, 9, "row.down row.up row.click1")]
    [InlineData(0, 0, 0, 300, "row.down list.begin row.up list.drag list.end")]
    [InlineData(0, 60, 0, 90, "list.down list.begin list.drag list.up list.click1 list.end")]
    [InlineData(400, 0, 400, 25, "button.down button.up button.click1")]
    [InlineData(400, 0, 500, 0, "button.down button.up")]
    public void AGestureGivesItsEventsInOrder(float fromX, float fromY, float toX, float toY, string expected)
    {
        ShowList();
        PressAt(fromX, fromY);
        MoveTo(toX, toY);
        Release();
        Assert.Equal(expected, string.Join(' ', log));
    }

    [Fact]
    public void QuickClicksAreCounted()
    {
        ShowList();
        Click(400, 0);
        Click(400, 0);
        Seconds(0.4f);
        Click(400, 0);
        Assert.Equal(["button.click1", "button.click2", "button.click1"], log.Where(line => line.Contains("click")));
    }

    /// <summary>The first click leads to a second page, whose button lies in the same place.</summary>
    [Theory]
    [InlineData(0, 0.1f, "first"), InlineData(0, 0.6f, "first second"), InlineData(60, 0.1f, "first second")]
    public void ADoubleClickPressesNothingOnThePageThatItLeadsTo(float moves, float waits, string expected)
    {
        var first = ShowPage("first");
        var second = ShowPage("second");
        second.Active = false;
        first.Find("button")!.Get<Button>()!.Clicked += () => (first.Active, second.Active) = (false, true);
        Frames();
        Click(0, 0);
        Seconds(waits);
        Click(moves, 0);
        Assert.Equal(expected, string.Join(' ', log));
    }

    /// <summary>A slow machine takes long to show a page for the first time, and the second press was made meanwhile.</summary>
    [Fact]
    public void APressThatWasMadeBeforeAPageCouldBeSeenIsNotMeantForIt()
    {
        var page = ShowPage("page");
        page.Active = false;
        Click(0, 0);
        page.Active = true;
        App.Step(seconds: 0.9);
        InputFeed.Press(MouseButton.Left);
        Frames();
        Release();
        Assert.Empty(log);
    }

    [Fact]
    public void AClickBeforeTheRestartIsNotTheFirstOfTwo()
    {
        Click(0, 0);
        Restart();
        Frames(9);
        ShowPage("page");
        Click(0, 0);
        Assert.Equal(["page"], log);
    }

    [Fact]
    public void EachOfTwoQuickClicksCountsInAListThatIsFilledAnew()
    {
        var list = ShowPage("list");
        Fill();
        Click(0, 0);
        Click(0, 0);
        Assert.Equal(2, log.Count(line => line == "row"));

        void Fill()
        {
            list.Find("button")?.DestroyNow();
            var row = SkinFile.Parse("<skin size='200,200' touch='yes'><Button/></skin>").Instantiate(list);
            row.Name = "button";
            row.Get<Button>()!.Clicked += () =>
            {
                log.Add("row");
                Fill();
            };
        }
    }

    [Fact]
    public void FingersGoTheirOwnWaysAndACancelledOneDoesNotClick()
    {
        ShowList();
        InputFeed.Finger(1, new(667, 375), TouchStage.Began);
        InputFeed.Finger(2, new(1067, 375), TouchStage.Began);
        InputFeed.Finger(1, new(667, 375), TouchStage.Canceled);
        InputFeed.Finger(2, new(1067, 375), TouchStage.Ended);
        Frames(3);
        Assert.Equal("row.down button.down row.up button.up button.click1", string.Join(' ', log));
    }

    [Fact]
    public void AParentIsNotLeftForItsChild()
    {
        var root = ShowList();
        root.Find("list")!.Add(new HoverSpy(log));
        root.Find("list/row")!.Add(new HoverSpy(log));
        foreach (int y in new[] { 80, 0, 80, 300 }) MoveTo(0, y);
        Assert.Equal("list.enter row.enter row.exit list.exit", string.Join(' ', log));
    }

    [Theory]
    [InlineData("<node name='b' size='9,9' touch='yes'/>", "b")]
    [InlineData("<node name='b' size='9,9' touch='yes' alpha='0'/>", "b")]
    [InlineData("<node name='b' size='9,9' pos='10,0' touch='8'/>", "b")]
    [InlineData("<image name='b' size='9,9' color='ink'/>", "a")]
    [InlineData("<node active='no'><node name='b' size='9,9' touch='yes'/></node>", "a")]
    [InlineData("<node size='9,9' pos='50,0' mask='box'><node name='b' size='300,300' touch='yes'/></node>", "a")]
    [InlineData("<node><OpacityGroup takesPointers='no'/><node name='b' size='9,9' touch='yes'/></node>", "a")]
    [InlineData(
        "<node layer='16'><node name='b' layer='5' size='9,9' touch='yes'/></node><node name='c' size='9,9' touch='yes'/>", "b")]
    [InlineData("<node name='b' size='9,9' touch='yes'><CanvasOrder order='1'/></node><node name='c' size='9,9' touch='yes'/>",
        "b")]
    public void TheTopmostNodeThatCatchesIsHit(string above, string expected)
    {
        Show($"<node name='a' at='fill' touch='yes'/>{above}");
        Assert.Equal(expected, Pointers.NodeAt(new(667, 375))?.Name);
    }

    [Fact]
    public void ASeeThroughCornerCanLetPointersPass()
    {
        Show("<image name='ring' size='100,100' sprite='round' touch='yes'/>").GetInChildren<Image>()!.MinAlphaToHit = 0.8f;
        Assert.NotNull(Pointers.NodeAt(new(667 + 30, 375)));
        Assert.Null(Pointers.NodeAt(new(667 + 48, 375 + 48)));
    }

    [Fact]
    public void AnEventCanBePassedToWhatLiesBeneath()
    {
        var root = ShowList();
        var cover = SkinFile.Parse("<skin touch='yes'/>").Instantiate(root);
        Pointers.PassOn<IPressHandler>(cover, new(0) { Position = new(667, 375) }, (handler, pointer) =>
            handler.OnPointerDown(pointer));
        Assert.Equal(["row.down"], log);
    }
}
