using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Time;

namespace Engine.Tests.Interface;

public class ControlTests : OnCanvas
{
    sealed class Broken : Graphic
    {
        protected override void Draw(Sketch sketch, Rect area) => throw new InvalidOperationException("broken");
    }

    static ScrollRect ShowScroll(string movement) => Show($"""
        <node size='200,200' mask='box'><ScrollRect content='rows' vertical='yes' movement='{movement}'/>
          <node name='rows' at='fill top' size='0,2200'/>
        </node>
        """).GetInChildren<ScrollRect>()!;

    static void Strike(params Key[] together)
    {
        foreach (var key in together) InputFeed.Press(key);
        foreach (var key in together) InputFeed.Release(key);
        Frames(3);
    }

    static void Type(string text)
    {
        InputFeed.Type(text);
        Frames();
    }

    [Fact]
    public void FlungContentGlidesOnInAPausedGameAndComesToAFullStop()
    {
        var scroll = ShowScroll("Elastic");
        Clock.Scale = 0;
        PressAt(0, -90);
        for (int y = -80; y <= 80; y += 10) MoveTo(0, y);
        Release();
        Assert.InRange(scroll.Velocity.Y, 550, 600);

        Seconds(5);
        Assert.Equal(Vector2.Zero, scroll.Velocity);
        Assert.InRange(scroll.Content!.AnchoredPosition.Y, 430, 480);
        scroll.ValueChanged += _ => Assert.Fail("Nothing moves.");
        Frames(3);
    }

    [Theory]
    [InlineData("Clamped", 0, 0, 0)]
    [InlineData("Elastic", -50, -20, 0)]
    [InlineData("Free", -100, -100, -100)]
    public void ContentPulledBeyondItsEnd(string movement, float heldFrom, float heldTo, float rests)
    {
        var scroll = ShowScroll(movement);
        PressAt(0, 90);
        MoveTo(0, 70);
        MoveTo(0, -30);
        Seconds(1);
        Assert.InRange(MathF.Round(scroll.Content!.AnchoredPosition.Y), heldFrom, heldTo);
        Release();
        Seconds(1);
        Assert.Equal(rests, scroll.Content.AnchoredPosition.Y, tolerance: 0.02f);
    }

    [Fact]
    public void AWidgetThatCannotBeDrawnIsReportedOnceAndTheOthersAreShown()
    {
        Log.FaultsAreFatal = false;
        var root = Show("<node size='9,9'/><image size='9,9' color='ink'/>");
        root.Children[0].Add<Broken>();

        Assert.Equal((1, 1), (Screen.Draw().Calls, Screen.Draw().Calls));
        Assert.Equal(["[Broken] InvalidOperationException: broken"], Complaints);
    }

    [Fact]
    public void CodeAndWheelMoveTheContent()
    {
        var scroll = ShowScroll("Clamped");
        Assert.Equal(1, scroll.NormalizedPosition.Y);
        scroll.NormalizedPosition = new(0, 0.25f);
        Assert.Equal(1500, scroll.Content!.AnchoredPosition.Y);

        MoveTo(0, 0);
        InputFeed.TurnWheel(new(0, -100));
        Frames();
        Assert.Equal(0, scroll.NormalizedPosition.Y);

        scroll.ValueChanged += _ => scroll.Velocity = new(0, -600);
        scroll.Velocity = new(0, -30);
        Seconds(1);
        Assert.InRange(scroll.Content.AnchoredPosition.Y, 1400, 1450);
    }

    [Fact]
    public void ASliderTellsOnlyRealChangesAndCanBeLockedFromAbove()
    {
        var root = Show("<node alpha='1'><slider size='200,44'/></node>");
        var slider = root.GetInChildren<Slider>()!;
        List<float> told = [];
        slider.ValueChanged += told.Add;
        PressAt(-50, 0);
        MoveTo(300, 0);
        MoveTo(400, 0);
        Release();
        root.GetInChildren<OpacityGroup>()!.Interactable = false;
        Click(0, 0);
        Assert.Equal([0.25f, 1], told);
        Assert.Equal(200, slider.Fill!.Size.X);
    }

    [Fact]
    public void CodeMovesASliderUnheardAndPlacesACaret()
    {
        var root = Show("<node size='100,20'><Slider/></node><node size='100,20' pos='0,100'><InputField/></node>");
        var slider = root.GetInChildren<Slider>()!;
        var field = root.GetInChildren<InputField>()!;
        slider.ValueChanged += _ => Assert.Fail("A listener was told.");
        field.Text = "ac";
        field.Activate();

        slider.SetQuietly(7);
        field.Caret = 1;
        Type("b");

        Assert.Equal((1, "abc", 2), (slider.Value, field.Text, field.Caret));
    }

    [Fact]
    public void AFieldIsWrittenInAndEdited()
    {
        var field = Show("<input limit='6'/>").GetInChildren<InputField>()!;
        Click(0, 0);
        InputFeed.Compose("deng");
        Strike(Key.Enter);
        Assert.Equal(("", "deng", true, false), (field.Text, field.Label!.Text, field.IsFocused, field.Placeholder!.Enabled));

        Type("灯𠮷人");
        Strike(Key.Left);
        Strike(Key.Backspace);
        Strike(Key.LeftShift, Key.Home);
        Strike(Key.LeftControl, Key.X);
        Strike(Key.End);
        Strike(Key.LeftControl, Key.V);
        Type("a\nbcdefg");
        Assert.Equal("人灯abcd", field.Text);
    }

    /// <summary>A panel says where its cursor goes while it is still being filled.</summary>
    [Fact]
    public void AFieldThatIsActivatedBeforeItIsShownTakesTheKeysThen()
    {
        var field = Show("<input/>").GetInChildren<InputField>()!;
        field.Object.Active = false;
        field.Activate();
        field.Object.Active = true;
        Type("灯");
        Assert.Equal("灯", field.Text);
    }

    [Theory]
    [InlineData(Key.Enter, "42 False")]
    [InlineData(Key.Escape, "4 True")]
    [InlineData(Key.None, "42 False")]
    public void AnEditEndsOnce(Key key, string expected)
    {
        var field = Show("<input kind='digits'/>").GetInChildren<InputField>()!;
        List<string> ended = [];
        field.EditEnded += text => ended.Add($"{text} {field.WasCanceled}");
        field.Text = "4";
        field.Activate();
        Type("x2");
        Strike(key);
        Click(500, 0);
        Assert.Equal([expected], ended);
        Assert.False(TextInput.IsActive);
    }

    [Fact]
    public void AShortcutGoesByTheLetterOnTheKey()
    {
        var field = Show("<input size='100,48'/>").GetInChildren<InputField>()!;
        field.Activate();
        Type("French");
        KeyLayout.Print(Key.Q, 'A');
        KeyLayout.Print(Key.A, 'Q');

        Strike(Key.LeftControl, Key.A);
        Type("!");
        Assert.Equal("French!", field.Text);

        Strike(Key.LeftControl, Key.Q);
        Type("?");
        Assert.Equal("?", field.Text);
    }

    [Fact]
    public void ALongTextShowsThePartAtTheCaretAndAPasswordNone()
    {
        var field = Show("<input size='100,48'/>").GetInChildren<InputField>()!;
        field.Activate();
        Type("一二三四五六七八");
        Assert.Equal("五六七八", field.Label!.Text);
        Strike(Key.Home);
        Assert.Equal("一二三四", field.Label.Text);

        field.Kind = InputKind.Password;
        Desktop.Clipboard = "";
        Strike(Key.LeftControl, Key.A);
        Strike(Key.LeftControl, Key.C);
        Assert.Equal(("", ""), (field.Label.Text.Trim('•'), Desktop.Clipboard));
    }
}
