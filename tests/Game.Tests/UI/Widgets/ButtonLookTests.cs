using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Vesk.Utils.Components;

namespace Thornveil.Tests;

public class ButtonLookTests : WidgetFixture
{
    [Fact]
    public void APressedLookGoesWhenTheFingerSlidesOff()
    {
        var button = Node(100, 50);
        button.Add(new UIButtonPressHighlight { pressedSprite = Sprite.White });
        Frames();
        InputFeed.Finger(1, Middle(button), TouchStage.Began);
        Frames();
        Assert.True(button.Find("pressed")!.Active);
        InputFeed.Finger(1, Middle(button) + new Vector2(200, 0), TouchStage.Moved);
        Frames();
        Assert.False(button.Find("pressed")!.Active);
    }

    /// <summary>Those that are placed by a corner have their pivot there.</summary>
    [Fact]
    public void APressedButtonShrinksWhereItStands()
    {
        var button = Node(100, 50);
        button.Box().Pivot = new(1, 0);
        button.Add<UIButtonScale>();
        Frames();
        var (middle, place) = (Middle(button), button.Box().AnchoredPosition);
        InputFeed.Finger(1, middle, TouchStage.Began);
        Seconds(0.2f);
        Assert.Equal(0.9f, button.LocalScale.X, tolerance: 0.001f);
        Assert.Equal(middle.X, Middle(button).X, tolerance: 0.01f);
        Assert.Equal(middle.Y, Middle(button).Y, tolerance: 0.01f);
        InputFeed.Finger(1, middle, TouchStage.Ended);
        Seconds(0.2f);
        Assert.Equal(place, button.Box().AnchoredPosition);
    }

    [Theory]
    [InlineData(UISound.Trigger.OnClick, false, true)]
    [InlineData(UISound.Trigger.OnEnable, true, false)]
    public void ANodeSoundsOnlyOnItsTrigger(UISound.Trigger trigger, bool whenShown, bool whenClicked)
    {
        const string Sound = "Thornveil/Audio/UI/UI_Panel_Open_1";
        var button = Node(100, 50);
        button.Add(new UISound { soundName = Sound, trigger = trigger });
        Frames();
        Assert.Equal(whenShown, SoundFacade.Instance.GetSoundVO(Sound) is not null);
        Seconds(2);
        Stroke(Middle(button));
        Assert.Equal(whenClicked, SoundFacade.Instance.GetSoundVO(Sound) is not null);
    }

    [Fact]
    public void ALinkHasOneUnderlineNoWiderThanItsWordsAndTellsOfEachClickOnce()
    {
        var node = Node(200, 30);
        var words = node.Add(new Label { Text = "用户协议和隐私政策" });
        int clicks = 0;
        var link = node.Add(new TextLink { SetOnClickLinkBack = _ => clicks++ });
        link.CreateLink(isUnderLine: true);
        link.CreateLink(isUnderLine: true);
        Stroke(Middle(node));
        Assert.Equal(1, clicks);
        Assert.InRange(Assert.Single(node.Children).Get<Label>()!.PreferredWidth / words.PreferredWidth, 0.85, 1);
    }
}
