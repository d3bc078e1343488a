using Engine.Hosting;
using Engine.Input;

namespace Engine.Tests;

public class InputTests : RunningApp
{
    [Fact]
    public void AClickWithinOneFrameIsAFingerThatBeginsWhereItWasPressedAndEndsLater()
    {
        InputFeed.MoveMouse(new(10, 10));
        InputFeed.Press(MouseButton.Left);
        InputFeed.MoveMouse(new(13, 14));
        InputFeed.Release(MouseButton.Left);
        InputFeed.Press(MouseButton.Left);

        Assert.Equal(
            [
                new(Touches.MouseFinger, new(10, 10), default, TouchStage.Began),
                new(Touches.MouseFinger, new(13, 14), new(3, 4), TouchStage.Ended),
                new(Touches.MouseFinger, new(13, 14), default, TouchStage.Began),
                new(Touches.MouseFinger, new(13, 14), default, TouchStage.Stationary),
            ],
            Over(4, () => Touches.All.ToArray().Single()));
    }

    [Fact]
    public void TwoFingersMoveInTheSameFrameAndAreCancelledWithTheFocus()
    {
        InputFeed.Finger(1, new(1, 1), TouchStage.Began);
        InputFeed.Finger(2, new(2, 2), TouchStage.Began);
        InputFeed.Finger(1, new(5, 5), TouchStage.Moved);
        InputFeed.Finger(2, new(6, 6), TouchStage.Moved);
        InputFeed.Press(Key.D);
        string Phases() => string.Join(' ', Touches.All.ToArray().Select(touch => touch.Phase));
        Assert.Equal(["Began Began", "Moved Moved"], Over(2, Phases));

        InputFeed.LetGoOfEverything();
        Assert.Equal(["Canceled Canceled", ""], Over(2, Phases));
        Assert.False(Keyboard.IsDown(Key.D));
    }

    [Fact]
    public void TheQuickestKeyIsSeenDownAndARepetitionIsNoNewPress()
    {
        InputFeed.Press(Key.Space);
        InputFeed.Release(Key.Space);
        InputFeed.Press(Key.Space);
        Assert.Equal([(true, true, true), (true, true, true)], Over(2, Space));

        InputFeed.Press(Key.Space);
        InputFeed.Release(Key.Space);
        Assert.Equal([(false, true, true), (false, false, false)], Over(2, Space));

        static (bool, bool, bool) Space() =>
            (Keyboard.WasPressed(Key.Space), Keyboard.WasStruck(Key.Space), Keyboard.IsDown(Key.Space));
    }

    /// <summary>A tap on a touchpad goes down and up within one frame.</summary>
    [Theory]
    [InlineData(MouseButton.Left), InlineData(MouseButton.Middle), InlineData(MouseButton.Right)]
    public void TheQuickestClickIsSeenDown(MouseButton button)
    {
        InputFeed.Press(button);
        InputFeed.Release(button);
        Assert.Equal([true, false], Over(2, () => Mouse.IsDown(button)));
    }

    [Fact]
    public void AKeyThatRepeatedThroughASlowFrameIsReleasedInTheNext()
    {
        for (int repetition = 0; repetition < 90; repetition++) InputFeed.Press(Key.D);
        InputFeed.Release(Key.D);

        Assert.Equal([true, false], Over(2, () => Keyboard.IsDown(Key.D)));
    }

    [Fact]
    public void ComposedSyllablesBecomeTextBeforeTheBackspaceThatFollows()
    {
        InputFeed.Compose("ni");
        App.Step();
        Assert.Equal(("ni", ""), (TextInput.Composition, TextInput.Typed));

        InputFeed.Type("你");
        InputFeed.Press(Key.Backspace);
        Assert.Equal([("", "你", false), ("", "", true)],
            Over(2, () => (TextInput.Composition, TextInput.Typed, Keyboard.WasStruck(Key.Backspace))));
    }

    [Theory]
    [InlineData("https://example.com/a?b", true), InlineData("http://example.com", true)]
    [InlineData("file:///etc/passwd", false), InlineData("/bin/sh", false)]
    [InlineData("javascript:alert(1)", false), InlineData("", false)]
    public void OnlyWebAddressesAreOpened(string address, bool opens) => Assert.Equal(opens, Desktop.OpenWebAddress(address));

    [Theory]
    [InlineData(30, true, 30), InlineData(30, false, 60), InlineData(120, false, 120), InlineData(-1, true, 60)]
    [InlineData(45, true, 60), InlineData(24, true, 30), InlineData(20, true, 20)]
    public void ALowFrameRateHoldsOnBatteryOnlyAndSharesOutThePhysicsEvenly(int asked, bool onBattery, int rate) =>
        Assert.Equal(rate, App.FrameRateFor(asked, onBattery));

    static List<T> Over<T>(int frames, Func<T> read) => [.. Enumerable.Range(0, frames).Select(_ =>
    {
        App.Step();
        return read();
    })];
}
