using static Thornveil.Network.TileFurnitureInteractionNetUtil;

namespace Thornveil.Network;

/// <summary>What needs no lock: doors, lamps, signs, frames, fruit, seats, the recall stone, the look of things in use.</summary>
public sealed class Furnishings : RoomSubject
{
    /// <summary>On the host. A tile looks in use for as long as it is in here, be it by one player or by several.</summary>
    readonly HashSet<(uint Player, Cell Tile)> uses = [];

    protected internal override void Begin()
    {
        OnReport<TileReport.FurnitureUse>(use =>
        {
            var told = new C2H_TileEvent(use.I, use.J, use.TileType, use.EventId);
            if (IsHost) Note(Room.Manager.LocalUnitId, told);
            else Room.SendToHost(told);
        });
        FromGuest<C2H_TileEvent>((guest, use) => Note(guest.UnitId, use));
        FromHost<H2R_TileEvent>(use => Show(use.Event));

        FromGuest<C2H_AnimaStateChange>(Swing);
        FromGuest<C2H_TileInfoChange>(Store);
        FromGuest<C2H_SetSpawnPoint>(MoveSpawnPoint);
        if (IsHost) return;

        OnReport<TileReport.DoorShape>(door =>
        {
            Room.SendToHost(new C2H_AnimaStateChange(door.I, door.J, door.TileType, door.Shape));
            Debug.Log($"[DoorShapeNet] Client 上报 C2H_AnimaStateChange pos=({door.I},{door.J}) shape={door.Shape}");
        });
        OnReport<TileReport.SpawnPoint>(stone => Room.SendToHost(new C2H_SetSpawnPoint(stone.I, stone.J)));
        OnReport<TileReport.ExtraData>(record =>
        {
            if (!ContainerSyncSystem.IsContainer(record.TileType))
                Room.SendToHost(new C2H_TileInfoChange(record.I, record.J, record.TileType, record.Bytes));
        });
    }

    /// <summary>Others may have left while his line was down, or believe that he has. The host says what is in use.</summary>
    protected internal override void OnResync()
    {
        foreach (var entity in Entities.Query().All<TileInUseComponent>().ToList())
            Tiles.SetInUse(Tiles.Grid[entity], isInUse: false);

        if (!Entities.TryGet(Units.GetLocalPlayer(), out InteractivingComponent seat)) return;
        ApplyFurnitureVisualByTileState(Tiles.Grid[seat.tileEntity], interacting: true);
        ReportInteractionEvent(Tiles.Grid[seat.tileEntity], EventId_Start);
    }

    protected internal override void OnGuestReady(Guest guest)
    {
        foreach (var entity in Entities.Query().All<TileInUseComponent>())
        {
            var tile = Tiles.Grid[entity];
            Room.SendTo(guest, new H2R_TileEvent(new((short)tile.I, (short)tile.J, tile.Type, EventId_Start)));
        }
    }

    /// <summary>The bath would run on without him.</summary>
    protected internal override void OnGuestAway(Guest guest) => End(use => use.Player == guest.UnitId);

    /// <summary>Who had a chest open when it was dug does not use the next one in its place.</summary>
    protected internal override void OnFrame() => uses.RemoveWhere(use => !use.Tile.Has<TileInUseComponent>());

    /// <summary>Nobody uses two chests, or two seats, at a time. That he has left the first may be told last, or never.</summary>
    void Note(uint player, C2H_TileEvent told)
    {
        var tile = Tiles.Grid[told.I, told.J].Root;
        if (tile.Type != told.TileType) return;

        if (told.EventId != EventId_Start) uses.Remove((player, tile));
        else if (uses.Add((player, tile)))
            End(use => use.Player == player && use.Tile.Type == tile.Type && use.Tile != tile);
        ShowToAll(tile);
    }

    void End(Predicate<(uint Player, Cell Tile)> isOver)
    {
        foreach (var use in uses)
            if (isOver(use) && uses.Remove(use)) ShowToAll(use.Tile);
    }

    void ShowToAll(Cell tile)
    {
        byte eventId = uses.Any(use => use.Tile == tile) ? EventId_Start : EventId_Stop;
        var use = new C2H_TileEvent((short)tile.I, (short)tile.J, tile.Type, eventId);
        Show(use);
        Room.SendToRoom(new H2R_TileEvent(use));
    }

    static void Show(C2H_TileEvent use) =>
        ApplyTileEventByNet(use.I, use.J, use.TileType, use.EventId);

    /// <summary>He is told the outcome even when nothing changes here: another's push may have overtaken his own.</summary>
    void Swing(Guest guest, C2H_AnimaStateChange push)
    {
        if (Tiles.Grid[push.I, push.J].Root is not { Type: TileTypeConst.Door } door) return;
        byte shape = new TileDoorShapeData(push.Shape).GetShape();
        DoorShapeNetUtil.ApplyDoorShapeByNet((short)door.I, (short)door.J, push.TileType, shape);
        Room.SendTo(guest, CellSync.ShapeOf(door));
    }

    void Store(Guest guest, C2H_TileInfoChange change)
    {
        var root = Tiles.Grid[change.I, change.J].Root;
        if (ContainerSyncSystem.IsContainer(change.TileType) || !root.Exists) return;

        bool stillStands = root.Type == change.TileType && root.Effective.Type == root.Type;
        Room.Accounts.CountBirths();
        if (change.TileType == TileTypeConst.SingleContainer)
        {
            Exhibit(guest, root, new(change.ExtraData), stillStands);
            return;
        }

        if (!stillStands) return;
        if (root.Data.GenFruits) Tiles.TryHarvestTileFruit(root.I, root.J);
        else if (root.Type == TileTypeConst.Sign) ContainerSyncSystem.Persist(root, new TileSignExtraData(change.ExtraData));
        else if (HasSwitch(root)) ContainerSyncSystem.Persist(root, new TileLightData(change.ExtraData));
    }

    static bool HasSwitch(Cell root) =>
        root is { Type: TileTypeConst.Light } or { Type: TileTypeConst.LargeDecoration, State: TileStateConst.Fireplace };

    /// <summary>The item has left his bag. If the frame is gone, it falls where that hung.</summary>
    void Exhibit(Guest guest, Cell frame, TileSingleContainerEventData offered, bool stillStands)
    {
        if (offered.itemId != 0 && !Hearsay.IsStack(offered.itemId, offered.itemNum))
        {
            Room.Subject<BagSync>().GiveBack(guest, [new(offered.itemId, offered.itemNum)]);
            Room.Subject<CellSync>().SendWhole(guest, [frame]);
            return;
        }
        TileSingleContainerInteractiveEvent.Drop(stillStands ? new(frame.ExtraData) : offered, frame);
        if (stillStands) ContainerSyncSystem.Persist(frame, offered);
    }

    void MoveSpawnPoint(Guest guest, C2H_SetSpawnPoint stone)
    {
        var (i, j) = stone;
        Tiles.ClampTileCoordsToWorld(ref i, ref j);
        (guest.SpawnI, guest.SpawnJ) = (i, j);
        var life = Entities.GetOrDefault<PlayerInfomationComponent>(guest.Player);
        Room.Subject<Membership>().Acknowledge(guest, life.hp, life.mp);
    }
}
