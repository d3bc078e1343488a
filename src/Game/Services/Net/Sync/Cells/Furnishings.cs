namespace Thornveil.Network;

/// <summary>What needs no lock: doors, lamps, signs, frames, fruit, the recall stone.</summary>
public sealed class Furnishings : RoomSubject
{
    protected internal override void Begin()
    {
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
        else if (TileLightData.IsFor(root)) ContainerSyncSystem.Persist(root, new TileLightData(change.ExtraData));
    }

    /// <summary>The item has left his bag. If the frame is gone, it falls where that hung.</summary>
    void Exhibit(Guest guest, Cell frame, TileSingleContainerEventData offered, bool stillStands)
    {
        if (offered.itemId != 0 && !Sanitizer.IsStack(offered.itemId, offered.itemNum))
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
