using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;
using Vesk.Utils.Components;

namespace Thornveil.Tests;

public class TipsTests : GameFixture
{
    static readonly TipsManager Tips = TipsManager.GetInstance();

    static SceneObject NodeOf(string view, string name) => Views.GetActiveView(view)!.skin.FindDeep(name)!;

    static void Press(SceneObject? node)
    {
        InputFeed.MoveMouse(node?.Box().LocalToScreen(node.Box().Rect.Center) ?? new(5, 5));
        InputFeed.Press(MouseButton.Left);
        Frames();
    }

    /// <summary>Without a node, beside the dialog.</summary>
    static void Click(SceneObject? node)
    {
        Press(node);
        InputFeed.Release(MouseButton.Left);
        Seconds(0.5f);
    }

    [Fact]
    public void TipsTakeTurnsNewestFirstEvenInAPausedGame()
    {
        Clock.Scale = 0;
        foreach (string tip in new[] { "甲", "乙！", "丙…" }) Tips.AddTips(tip);
        var panel = Views.GetView<PanelTips>()!;
        string Shown() => string.Concat(panel.skin.AllInChildren<Label>().Select(label => label.Text));

        (float, string)[] stages =
            [(0.65f, "甲。"), (0.1f, "甲。丙…"), (0.75f, "甲。丙…乙！"), (0.6f, "丙…乙！"), (1.5f, "")];
        foreach (var (seconds, shown) in stages)
        {
            Seconds(seconds);
            Assert.Equal(shown, Shown());
        }
        Assert.False(panel.active);

        Tips.AddTips("丁");
        Assert.Equal("丁。", Shown());
    }

    [Fact]
    public void ALongTipStaysUntilItCanBeRead()
    {
        const string Long = "铁锭徒手就能做，用铁粒；也能用熔炉烧铁矿石。";
        Tips.AddTips(Long);
        Seconds(1);
        Tips.AddTips("短");
        Seconds(3);
        Assert.Equal(Long, Assert.Single(Views.GetView<PanelTips>()!.skin.AllInChildren<Label>()).Text);
        Seconds(2);
        Assert.Null(Views.GetActiveView<PanelTips>());
    }

    [Fact]
    public void TipsNeverCoverEachOther()
    {
        const float Letter = 18;
        foreach (string tip in new[] { "从这里往下挖，能找到铁矿和煤，也会碰到骷髅。", "短", "铁锭徒手就能做，用铁粒；也能用熔炉烧铁矿石。", "短" })
            Tips.AddTips(tip);
        for (int frame = 0; frame < 360; frame++)
        {
            Frames();
            var labels = Views.GetActiveView<PanelTips>()?.skin.AllInChildren<Label>() ?? [];
            var lines = labels.Select(label => label.Object.Box().BoundsIn(Views.UIRoot!).Center.Y).Order().ToList();
            Assert.All(lines.Zip(lines.Skip(1)), pair => Assert.True(pair.Second - pair.First >= Letter));
        }
    }

    [Theory]
    [InlineData(nameof(PanelAlert), "[CLK]BtnRight", true)]
    [InlineData(nameof(PanelAlert), "[CLK]BtnLeft", false)]
    [InlineData(nameof(PanelAlert), null, false)]
    [InlineData(nameof(PanelAlertLeftOk), "[CLK]BtnLeft", true)]
    [InlineData(nameof(PanelAlertLargeLeftOK), "[CLK]BtnRight", false)]
    public void AnAlertAnswersOnceWhenItHasClosed(string view, string? button, bool expected)
    {
        List<(bool, object?)> answers = [];
        TipsManager.OnClickCallBack note = (_, isOk, follow) => answers.Add((isOk, follow![0]));
        if (view == nameof(PanelAlert)) Tips.Alert("走吗？", "右", "左", note, followData: [7]);
        else Tips.AlertLeftOk("走吗？", "右", "左", large: view == nameof(PanelAlertLargeLeftOK), note, followData: [7]);
        Seconds(0.5f);
        Click(button is null ? null : NodeOf(view, button));
        Assert.Equal([(expected, 7)], answers);
    }

    [Fact]
    public void AQuestionThatAnotherReplacesIsAnsweredWithNo()
    {
        List<string> answers = [];
        foreach (string question in new[] { "走吗？", "留吗？" })
            Tips.Alert(question, "右", "左", (_, isOk, _) => answers.Add($"{question}{isOk}"));
        Seconds(0.5f);
        Assert.Equal(["走吗？False"], answers);

        Click(NodeOf(nameof(PanelAlert), "[CLK]BtnRight"));
        Assert.Equal(["走吗？False", "留吗？True"], answers);
    }

    [Theory]
    [InlineData("[CLK]BtnRight", "灯")]
    [InlineData("[CLK]BtnLeft", "none")]
    [InlineData(null, "not called")]
    public void AnInputDialogHandsBackWhatWasWritten(string? button, string expected)
    {
        string answer = "not called";
        Tips.InputDialog("写点什么", "好", "算了", (_, text, _) => answer = text ?? "none");
        Seconds(0.5f);
        InputFeed.Type("灯");
        Frames();
        Click(button is null ? null : NodeOf(nameof(PanelInputDialog), button));
        Assert.Equal(expected, answer);
    }

    [Fact]
    public void OnlyATextForOthersToReadIsMasked()
    {
        foreach (var (isPublic, expected) in new[] { (true, "大**"), (false, "大笨蛋") })
        {
            string? answer = null;
            new InputDialogArgs("写点什么", "好", null, (_, text, _) => answer = text) { IsPublic = isPublic }.Show();
            Seconds(0.5f);
            InputFeed.Type("大笨蛋");
            Frames();
            Click(NodeOf(nameof(PanelInputDialog), "[CLK]BtnRight"));
            Assert.Equal(expected, answer);
        }
    }

    [Theory]
    [InlineData("好", null, false, true)]
    [InlineData("好", null, true, false)]
    [InlineData("好", "不", false, false)]
    [InlineData(null, null, false, false)]
    public void OfAlertsThatStayOpenEscClosesOnlyAMereNotice(string? right, string? left, bool isAwaited, bool closes)
    {
        Tips.Alert("留意", right, left, isAwaited ? (_, _, _) => { } : null, disableBgClickClose: true);
        Seconds(0.5f);
        Views.Escape();
        Seconds(0.5f);
        Assert.Equal(closes, Views.GetActiveView<PanelAlert>() is null);
    }

    [Fact]
    public void AHeldButtonShrinksAndRepeatsEverFaster()
    {
        Tips.Alert("按住", "好", null, null, disableBgClickClose: true);
        Seconds(0.5f);
        Click(null);
        var button = NodeOf(nameof(PanelAlert), "[CLK]BtnRight");
        var listener = EventTriggerListener.Get(button);
        List<string> log = [];
        int start = Clock.Frame;
        listener.onPress = (_, down) => log.Add($"press {down}");
        listener.onLongPress = (_, held) => log.Add(held ? $"{(Clock.Frame - start) / 60f:0.0}" : "long False");
        listener.onClick = _ => log.Add("click");

        Press(button);
        Seconds(1.1f);
        Assert.Equal(new(0.9f), button.LocalScale);
        InputFeed.Release(MouseButton.Left);
        Seconds(0.1f);
        Assert.Equal(["press True", "0.4", "0.8", "1.1", "press False", "long False", "click"], log);
        Assert.Equal(Vector2.One, button.LocalScale);
    }
}
