using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

public sealed class TileTreeInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        if (TileManager.Instance.TryHarvestTileFruit(Root.I, Root.J)) PlayUseSound();
    }
}

public sealed class TileLightInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        var switched = new TileLightData { isOpen = !new TileLightData(Root.ExtraData).isOpen };
        TileExtraDataNetSync.PersistTileExtraData(Root.I, Root.J, Root.Type, switched.InCode());
        PlayUseSound();
    }
}

public sealed class TileSignInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        PlayUseSound();
        Requests.ReadSign?.Invoke(new(Root));
    }
}

public sealed class TileCalendarInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        PlayUseSound();
        Tips.AddTips($"当前天数: {World.Default?.FindSystem<WorldTimeSystem>()?.WorldDay ?? 0}");
    }
}

public sealed class TileStableInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        if (CreatureContainerUtil.TryShutInFromStableInteraction(Root))
        {
            PlayUseSound();
            return;
        }
        bool isTaken = CreatureContainerUtil.IsStableOccupied(Root.I, Root.J);
        Tips.AddTips(isTaken ? "马厩里已经住了一只羊驼" : "骑着羊驼过来，才能把它留在这里");
    }
}

public sealed class TileStoneOfRecallInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        var (i, j) = ((short)Root.I, (short)Root.J);
        CurrentWorld.Instance.SetLocalPlayerSpawnPointTiles(i, j);
        if (NetGameManager.Instance is { HasWorld: true } room) room.Report(new TileReport.SpawnPoint(i, j));
        PlayUseSound();
        Tips.AddTips("出生点已设置");
        ConsoleMessagePublisher.AddSystem(ConsoleMessageText.RespawnReset);
    }
}

/// <summary>The gate behind the guardian, which leads to a new world. That takes the place of this one.</summary>
public sealed class TileFortressDoorInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent()
    {
        if (!NetGameManager.HasAuthority)
        {
            Tips.AddTips("这扇门只有房主能打开");
            return;
        }

        TileManager.Instance.SetInUse(Root, true);
        PlayUseSound();
        string room = NetGameManager.Role == NetRole.Hosting ? "房间将随之关闭。" : "";
        Tips.Confirm(
            $"前往下一个世界地图？\n这个世界会消失，只有身上的东西跟你走。{room}", () => Requests.ChangeWorld?.Invoke(), tile: new(Root));
    }
}
