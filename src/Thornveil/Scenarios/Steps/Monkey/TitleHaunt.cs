using Engine.Hosting;
using Engine.Input;
using Thornveil.Network;
using Thornveil.Platform;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>The menus. A bout ends early when they have led him into a world or the editor, or out of the program.</summary>
sealed class TitleHaunt(Monkey monkey) : Haunt(monkey)
{
    const int MaxEscapes = 60;

    /// <summary>Each fills the screen in place of the others.</summary>
    static readonly string[] Pages =
    [
        nameof(PanelLogin), nameof(PanelGamePortal), nameof(PanelRoleListMain), nameof(PanelMultiPlayerLobby),
        nameof(PanelMultiPlayerRoom),
    ];

    /// <summary>Only a publisher's build leads to these, from the sign-in.</summary>
    static readonly Action[] PublishersPanels =
    [
        () => Views.ShowView<PanelPassportSelect>(),
        () => Views.ShowView<PanelPassportLogin>(),
        () => Views.ShowView<PanelFcmRealNameTip>(),
        () => Views.ShowView<PanelHykbFirstOpenGame>(),
        () => new FcmTipArgs("一小时").Show(),
        () => new FcmQuitTipArgs("明天再来").Show(),
    ];

    static bool IsLoading => Views.GetActiveView<PanelLoading>() is not null;

    static bool HasLeft => App.WantsToQuit || IsLoading || Views.currentScene is not ScenePortal;

    Antic[] Antics =>
    [
        new(60, Monkey.ClickInterface),
        new(30, ClickTheTopPanel),
        new(10, () => Monkey.Tap(new(Key.Tab))),
        new(10, () => Monkey.Tap(new(Key.A, WithControlKey: true))),
    ];

    public override void PlayBout()
    {
        GoToTheTitle();
        Player.Until(() => Views.currentScene is ScenePortal { state: VState.appeared }, "the title did not come");
        LockstepSocket.Install();
        PanelGamePortal.ShowMapEditorEntry = true;
        SetOut();

        Monkey.ChangeMood(Antics);
        for (int frame = 0; frame < FramesABout && !HasLeft; frame++) PlayFrame();
        Monkey.PlayUntil(() => !IsLoading || App.WantsToQuit);
        TakeHandsOff();

        // Whoever has said yes to quitting is given time to read the last tip.
        Player.Frames(FramesToCalmDown);
        if (!HasLeft) EscapeToTheFirstPage();
    }

    public override void Rest()
    {
        GoToTheTitle();

        // Whatever he does there ends on one of two pages, and one has more nodes than the other.
        Views.HideAllPanelViews();
        Views.ShowView<PanelLogin>();

        // These would stay until a world is left, and he may have opened them or not.
        foreach (string page in (string[])[nameof(PanelRoleListMain), nameof(PanelMapListMain), nameof(PanelCloudArchive)])
            Views.DestroyView(page);
        base.Rest();
    }

    void PlayFrame()
    {
        string before = string.Join(' ', MonkeyChecks.OpenPanels());
        Monkey.PlayFrame();
        var shown = Pages.Where(page => Views.GetActiveView(page)?.state < VState.disappearing).ToList();
        if (shown.Count > 1)
            MonkeyChecks.Fail($"{string.Join(" and ", shown)} lie over each other; before it was [{before}]");
    }

    /// <summary>Left to himself he would seldom get past the second page.</summary>
    void SetOut()
    {
        if (Views.GetActiveView<PanelLogin>() is not null)
        {
            if (!Monkey.Stays && Chance.Next(2) == 0) Chance.Pick(PublishersPanels)();
        }
        else if (Company.Current is not null && Chance.Next(3) > 0)
        {
            ThornveilNetworkSession.Instance.Disconnect();
            Player.GoOnline();
        }
        else if (Chance.Next(2) == 0)
        {
            Views.HideAllPanelViews();
            new RoleListArgs(IsOnline: false).Show();
        }
    }

    void EscapeToTheFirstPage()
    {
        for (int escape = 0; escape < MaxEscapes && !HasLeft; escape++)
        {
            string[] open = [.. MonkeyChecks.OpenPanels()];
            if (open is [nameof(PanelLogin) or nameof(PanelGamePortal)])
            {
                if (ThornveilNetworkSession.Instance.State == SessionState.InRoom) MonkeyChecks.Fail("he is still in a room");
                return;
            }

            Monkey.Tap(new(Key.Escape));
            Player.Frames(FramesToCalmDown);

            // What must be answered gets any answer.
            if (MonkeyChecks.OpenPanels().SequenceEqual(open)) ClickTheTopPanel();
            Player.Frames(2 * FramesToCalmDown);
        }
        if (!HasLeft) MonkeyChecks.Fail($"no way leads back from [{string.Join(", ", MonkeyChecks.OpenPanels())}]");
    }

    void ClickTheTopPanel()
    {
        if (Views.GetTopVIew(MonkeyChecks.Bystanders) is { } top) Monkey.ClickWithin(top.Object);
    }
}
