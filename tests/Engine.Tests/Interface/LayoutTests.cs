using Engine.Interface;
using Engine.Scene;

namespace Engine.Tests.Interface;

public class LayoutTests : OnCanvas
{
    /// <summary>From the middle of the canvas.</summary>
    static Rect PlaceOf(SceneObject root, string name) => root.FindDeep(name)!.Box().BoundsIn(root);

    [Theory]
    [InlineData("<node name='it' at='left top' pos='16,-12' size='40,20'/>", -651, 343, 40, 20)]
    [InlineData("<node name='it' at='fill top' inset='10,0,30,0' size='500,46'/>", -657, 329, 1294, 46)]
    [InlineData("<node at='fill' page='400,200'><node name='it' at='fill bottom' inset='20,0' size='0,50'/></node>", -180, -100,
        360, 50)]
    [InlineData("<node size='100,100' scale='2'><node name='it' at='right top' size='10,10'/></node>", 80, 80, 20, 20)]
    [InlineData("<text name='it' font='20' lines='1' size='60,*'>一二三四</text>", -30, -20, 60, 40)]
    [InlineData("<row size='300,40' gap='10'><node size='50,10'/><node size='9,9' active='no'/><node name='it' grow='1'/></row>",
        -90, -20, 240, 40)]
    [InlineData("<column size='100,100' pad='10' align='right bottom'>"
        + "<node name='it' size='20,30'/><node free='yes' size='9,9'/></column>", 20, -40, 20, 30)]
    [InlineData("<grid size='100,100' cell='20,20' gap='5' rows='2' order='down'><node/><node/><node name='it'/></grid>", -25, 30,
        20, 20)]
    public void NodesStandWhereTheSkinSays(string nodes, float x, float y, float width, float height) =>
        Assert.Equal(new Rect(x, y, width, height), PlaceOf(Show(nodes), "it"));

    [Fact]
    public void FiguresWrittenIntoALabelAreMeasuredAndReadLikeAnyTextAndLeaveNoGarbage()
    {
        var label = Show("<text font='20'>888888/888888</text>").GetInChildren<Label>()!;
        float longWidth = label.PreferredWidth;
        label.Write($"{1234567890}/{1234567890}");
        Assert.True(label.PreferredWidth > longWidth);

        long before = GC.GetAllocatedBytesForCurrentThread();
        label.Write($"{8}/{100}");
        float width = label.PreferredWidth;
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        Assert.Equal("8/100", label.Text);
        Assert.InRange(width, 1, longWidth / 2);
        label.Text = "888888/888888";
        Assert.Equal(longWidth, label.PreferredWidth);
    }

    [Theory]
    [InlineData("一二三四五六", "一二三四…"), InlineData("一二三四五", "一二三四五"), InlineData("一二\\n三", "一二…")]
    public void ALabelThatIsCutTellsThatThereIsMore(string words, string shown)
    {
        var label = Show($"<text font='20' lines='1' cut='yes' size='100,20'>{words}</text>").GetInChildren<Label>()!;
        var whole = Show($"<text font='20' lines='1'>{shown}</text>").GetInChildren<Label>()!;
        Assert.Equal(whole.Measure(float.PositiveInfinity), label.Measure(100));
    }

    [Fact]
    public void ABoxFollowsTheWordsDeepInsideIt()
    {
        var root = Show(
            "<column name='box' size='80,*' pad='10'><column><text name='words' font='20' lines='1'>一</text></column></column>");
        Assert.Equal(40, PlaceOf(root, "box").Height);
        root.FindDeep("words")!.Get<Label>()!.Text = "一二三四五六七";
        Frames();
        Assert.Equal(80, PlaceOf(root, "box").Height);
    }

    [Fact]
    public void BothPositionsAgreeThroughResizingCopyingAndReparenting()
    {
        var root = Show(
            "<node name='a' size='200,100'><node name='it' at='right top' size='10,10'/></node><node name='b' size='40,40'/>");
        var a = root.Find("a")!;
        var b = root.Find("b")!;
        var it = root.Find("a/it")!;

        it.LocalPosition = new(90, 50, 0);
        Assert.Equal(new(-10, 0), it.Box().AnchoredPosition);
        a.Box().SizeDelta = new(400, 100);
        Assert.Equal(new(190, 50, 0), it.LocalPosition);

        Assert.Equal(new(10, 20, 0), it.Instantiate(b).LocalPosition);
        it.SetParent(b, keepWorld: true);
        Assert.Equal((new Vector3(190, 50, 0), new Vector2(170, 30)), (it.Position, it.Box().AnchoredPosition));
    }

    [Theory]
    [InlineData("", true), InlineData("rich='yes'", false)]
    public void TagsAreOrdinaryLettersUnlessTheSkinSaysOtherwise(string rich, bool areSeen)
    {
        var label = Show($"<text font='20' {rich}>&lt;b>一</text>").GetInChildren<Label>()!;
        Assert.Equal(areSeen, label.PreferredWidth > 20);
    }

    [Fact]
    public void ALinkHasABoxOnEachOfItsLines()
    {
        var root = Show("<text font='20' lines='1' size='60,40' rich='yes'>一二&lt;a href=x>三四&lt;/a>五</text>");
        var label = root.GetInChildren<Label>()!;
        Assert.Equal([("x", new Rect(10, 0, 20, 20)), ("x", new Rect(-30, -20, 20, 20))], label.LinkBoxes());
        Assert.Null(label.LinkAt(new(0, -10)));
    }

    [Theory]
    [InlineData("<nothing/>", "no such part")]
    [InlineData("<node colour='ink'/>", "colour")]
    [InlineData("<text style='loud'/>", "loud")]
    [InlineData("<node><Unheard/></node>", "Unheard")]
    [InlineData("<node size='1,2,3'/>", "numbers")]
    public void AMistakeInASkinNamesItsLine(string node, string problem)
    {
        string message = Assert.Throws<ContentException>(() => SkinFile.Parse($"<skin>\n{node}</skin>", "mine")).Message;
        Assert.StartsWith("mine(2)", message);
        Assert.Contains(problem, message);
    }
}
