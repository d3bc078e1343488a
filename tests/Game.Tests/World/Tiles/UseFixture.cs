using Engine.Entities;
using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;

namespace Thornveil.Tests;

/// <summary>The whole game in a world of air, for using tiles that are built on its floor.</summary>
public abstract class UseFixture : GameFixture
{
    protected UseFixture() => EnterEmptyWorld();

    protected static Cell Build(int tileId, int column = 10)
    {
        Tiles.PlaceTile(0, column, tileId, force: true, playAudio: false);
        Frames(8);
        Assert.Equal(tileId, Tiles.Grid[0, column].TileId);
        return Tiles.Grid[0, column];
    }

    protected static Entity BringPlayer()
    {
        CurrentWorld.Instance.ResetSpawnPoints(0, 14);
        Units.InitLocalPlayer();
        FramesUntil(() => !Player.IsNone);
        Frames(3);
        return Player;
    }

    protected static List<TileReport> Host()
    {
        List<TileReport> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        NetGameManager.Instance!.On<TileReport>(reports.Add);
        return reports;
    }

    /// <summary>Waits for the dialog, writes the text if there is one, and presses a button.</summary>
    public static void Answer<TDialog>(string? text = null, string button = "[CLK]BtnRight") where TDialog : ViewBase
    {
        TDialog? Dialog() => Facade.Instance.ViewCore.GetActiveView<TDialog>();
        FramesUntil(() => Dialog()?.state == VState.appeared);
        var dialog = Dialog()!;
        if (text is not null) dialog.skin.GetInChildren<InputField>()!.Text = text;
        dialog.OnClickEvent(dialog.skin.FindDeep(button)!);
        FramesUntil(() => dialog.state >= VState.disappeared);
        Frames(3);
    }

    protected sealed class Lid : Behaviour, ITileView
    {
        public List<bool> Shown { get; } = [];

        public void ShowInUse(bool isInUse) => Shown.Add(isInUse);
    }
}
