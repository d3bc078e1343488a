using Thornveil.Network;

namespace Thornveil;

/// <summary>
/// Gives each container of a room to one player at a time. A player alone opens it at once; a host takes its lock first; a
/// guest asks, and opens it when the answer comes. This file: the player who opens and closes.
/// </summary>
[In<NetSyncGroup>]
public sealed partial class ContainerSyncSystem : EntitySystem
{
    public const string OccupiedTip = "该容器正在被其他玩家使用";

    /// <summary>What a guest has asked for last; an answer about anything else opens nothing.</summary>
    StationArgs? pendingOpen;
    short pendingType;
    Cell? granted;

    /// <summary>Row, column and progress of the enchantment table that this guest has open.</summary>
    public event Action<int, int, float>? ContainerProgressReceived;

    public static ContainerSyncSystem Instance => World.Default!.GetSystem<ContainerSyncSystem>();

    public static void ShowContainerOccupiedTip()
    {
        TipsManager.GetInstance().AddTips(OccupiedTip);
        ConsoleMessagePublisher.AddSystem(ConsoleMessageText.FormatContainerOccupied("容器"));
    }

    public void TryOpenPanel(StationArgs panel)
    {
        // The panel that is open gives its container back first, which may be this very one.
        TilePanels.CloseAll();
        var root = panel.Root;
        if (!NetGameManager.IsInOnlineRoom()) panel.Show();
        else if (!NetGameManager.HasAuthority)
        {
            pendingOpen = panel;
            pendingType = root.Type;
            granted = null;
            NetGameManager.Instance?.Report(new OpenContainerReport((short)root.I, (short)root.J));
        }
        else if (TryLock(root, Host)) panel.Show();
        else ShowContainerOccupiedTip();
    }

    public void CancelPendingOpen() => pendingOpen = null;

    /// <summary>The host has answered this guest.</summary>
    public void NotifyContainerData(int tileI, int tileJ, bool success, byte[]? bytes)
    {
        if (success && bytes is not null) TileManager.Instance.SetTileExtraData(tileI, tileJ, bytes);
        var root = TileManager.Instance.Grid[tileI, tileJ];

        // What stands there is not the kind he saw, and his panel would write over its contents.
        if (pendingOpen?.Root == root && root.Type != pendingType) pendingOpen = null;
        if (pendingOpen is not { } panel || panel.Root != root)
        {
            // He has turned to something else meanwhile, and would keep this one from the others for good.
            if (success && root != granted) NotifyPanelClosed(tileI, tileJ);
            return;
        }

        pendingOpen = null;
        granted = root;
        if (success) TilePanels.Open(panel);
        else ShowContainerOccupiedTip();
    }

    public void NotifyContainerProgress(int tileI, int tileJ, float progress) =>
        ContainerProgressReceived?.Invoke(tileI, tileJ, progress);

    public void NotifyPanelClosed(int tileI, int tileJ)
    {
        if (NetGameManager.HasAuthority) Unlock(tileI, tileJ, Host);
        else NetGameManager.Instance?.Report(new CloseContainerReport((short)tileI, (short)tileJ));
    }
}
