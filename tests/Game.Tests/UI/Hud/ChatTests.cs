using Engine.Input;
using Engine.Interface;
using Thornveil.Network;
using Thornveil.Platform;

namespace Thornveil.Tests;

public class ChatTests : HudFixture
{
    static bool ConsoleIsSeen => Hud.skin.Find("bottomCenter/console/box")!.Active;
    static InputField Line => Node<SceneMain>("InputField").Get<InputField>()!;
    static IEnumerable<string> Said => ConsoleCtrl.Instance.Messages.Select(message => message.Content);

    static void Say(string text)
    {
        Strike(Key.Enter);
        InputFeed.Type(text);
        Strike(Key.Enter);
    }

    [Fact]
    public void WhatIsSaidStandsOverHisHeadAndInTheConsoleAndBothGoByThemselves()
    {
        Say("你好");
        Say(" <b>再见 ");
        Assert.Equal(["你好", "<b>再见"], Said);
        Assert.Equal("<b>再见", Assert.Single(Hud.skin.AllInChildren<UIChatBubble>()).Object.GetInChildren<Label>()!.Text);
        Assert.Equal((true, false), (ConsoleIsSeen, TextInput.IsActive));
        Assert.Null(Pointers.NodeAt(Middle(Node<SceneMain>("consoleView"))));

        Seconds(5);
        Assert.Equal((false, null), (ConsoleIsSeen, Hud.skin.GetInChildren<UIChatBubble>()));
    }

    [Fact]
    public void ABubbleSaysThatThereIsMoreToRead()
    {
        Say(string.Concat(Enumerable.Repeat("羊驼去哪儿了", 20)));
        var bubble = Assert.Single(Hud.skin.AllInChildren<UIChatBubble>()).Object;
        var words = bubble.GetInChildren<Label>()!;
        Assert.EndsWith("…", words.Text);
        Assert.InRange(words.Measure(words.Box.Size.X).Y, 50, words.Box.Size.Y);
    }

    [Fact]
    public void WhatAFriendOutOfSightSaysStandsOverNobody()
    {
        const uint Friend = 10001;
        UIChatBubbleManager.Show(Friend, "找到铁矿了");
        Frames();
        Assert.False(Hud.skin.GetInChildren<UIChatBubble>()!.Object.Find("Text")!.ActiveInHierarchy);
    }

    [Fact]
    public void KeysAreLettersWhileHeWritesAndEscEndsOnlyThat()
    {
        Strike(Key.Enter);
        Strike(Key.M);
        Strike(Key.Escape);
        Assert.Equal((null, false, false), (Views.GetActiveView<PanelMiniMap>(), GameplayPause.IsActive, ConsoleIsSeen));
    }

    [Theory, InlineData("我想想", true), InlineData("", false), InlineData("  ", false)]
    public void OnlyALineWithWordsInItWaitsForHimToGoOn(string written, bool waits)
    {
        Strike(Key.Enter);
        InputFeed.Type(written);
        Seconds(20);
        Strike(Key.M);
        Assert.Equal((waits, waits), (TextInput.IsActive, Views.GetActiveView<PanelMiniMap>() is null));
    }

    /// <summary>Some input methods show the syllables themselves, and the game hears of a word only when it is finished.</summary>
    [Fact]
    public void TheLineStaysOpenWhileTheInputMethodKeepsWhatIsTyped()
    {
        Strike(Key.Enter);
        InputFeed.OfferKeyToInputMethod();
        Seconds(20);
        Assert.True(TextInput.IsActive);

        InputFeed.Type("你");
        Seconds(4);
        Assert.Equal(("你", true), (Line.Text, TextInput.IsActive));
        Line.Text = "";
        InputFeed.OfferKeyToInputMethod();
        InputFeed.Press(Key.LeftShift);
        InputFeed.OfferKeyToInputMethod();
        InputFeed.Press(Key.LeftShift);
        Seconds(6);
        Assert.False(TextInput.IsActive);
    }

    [Fact]
    public void AMaskedWordIsRefusedAndLeftInTheLine()
    {
        Say("a*b");
        Assert.Equal(("消息具有敏感词", "a*b", true), (LastTip, Line.Text, TextInput.IsActive));
        Assert.Empty(Said);
    }

    [Fact]
    public void ACheckThatNeverAnswersFailsAfterTenSecondsAndItsLateAnswerIsIgnored()
    {
        List<Action<int, bool>> answers = [];
        var sender = new ChatSender { Check = (_, answer) => answers.Add(answer) };
        sender.Send("在吗");
        Seconds(10.1f);
        sender.Update();
        Assert.Equal("消息审核失败，请重试", LastTip);

        sender.Send("在吗");
        answers[0](SDKInteractive.Success, false);
        Assert.Empty(Said);
        answers[1](SDKInteractive.Success, false);
        Assert.Equal(["在吗"], Said);
    }

    [Fact]
    public void InARoomALineThatComesTooSoonIsRefused()
    {
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        var sender = new ChatSender { Check = (_, answer) => answer(SDKInteractive.Success, false) };
        sender.Send("大家好");
        sender.Send("大家好吗");
        Frames();
        Assert.Equal(["大家好"], Said);
        Assert.Equal("消息发送失败，请重试", LastTip);
    }
}
