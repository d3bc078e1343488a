using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>
/// Saddles, rides and stables. The host takes a ridden mount out of the world and keeps a record of it on its rider; only from
/// that record does he make it anew, so that no mount is doubled or lost, whatever a guest says.
/// </summary>
public sealed class Mounts : RoomSubject
{
    /// <summary>Of a player's hands, and how far he and the mount may have moved meanwhile.</summary>
    const float Reach = 12, StableReach = 6;

    Entity Self => Units.GetEntity(Room.Manager.LocalUnitId);

    protected internal override void Begin()
    {
        if (IsHost) BeginAsHost();
        else BeginAsGuest();
    }

    /// <summary>No copy of the world says who rides and who stands in a stable.</summary>
    protected internal override void OnGuestReady(Guest guest)
    {
        foreach (var player in Entities.Query().All<PlayerUnitComponent, UnitIDComponent>())
        {
            if (Riding.MountOf(player) is { } mount) Room.SendTo(guest, RideOf(player, mount));
            else Room.SendTo(guest, new MountEvent_Dismount(IdOf(player)));
        }
        foreach (var mount in Entities.Query().All<PrisonedInContainerComponent, MountableCreatureComponent>())
            Room.SendTo(guest, StablingOf(mount));
    }

    /// <summary>The mount belongs to the world.</summary>
    protected internal override void OnGuestLeft(Guest guest) => Dismount(guest.Player);

    static uint IdOf(Entity unit) => Entities.Get<UnitIDComponent>(unit).id;

    static Vector2 PlaceOf(Entity unit) => Entities.Get<Position>(unit).XY;

    static bool IsAtHand(Entity mount, Entity player) =>
        Entities.Has<MountableCreatureComponent>(mount) && !player.IsNone
        && !Entities.Has<UnitDestroyComponent>(mount) && !Entities.Has<UnitDisappearComponent>(mount)
        && Vector2.Distance(PlaceOf(mount), PlaceOf(player)) <= Reach;

    static MountEvent_Mount RideOf(Entity player, PlayerNetMountPersistComponent mount) => new(
        IdOf(player), mount.mountKind, MountVariety: 0, mount.saddleId, PlaceOf(player),
        Entities.Get<PlayerSpineComponent>(player).faceLeft, mount.mountHp, mount.flyEnergy, mount.isFlyingAlpaca);

    static MountEvent_ShutInContainer StablingOf(Entity mount)
    {
        var (i, j) = Entities.Get<PrisonedInContainerComponent>(mount);
        return new(
            PlayerUnitId: 0, IdOf(mount), Entities.Get<UnitKindComponent>(mount).kind,
            Entities.Get<MountableCreatureComponent>(mount).saddleId, i, j, PlaceOf(mount));
    }

    void BeginAsHost()
    {
        OnReport<UnitReport.Saddled>(saddled => TellSaddle(saddled.UnitId, saddled.SaddleId));
        OnReport<UnitReport.Spawned>(born =>
        {
            if (born.Record.unitType == UnitType.CREATURE && CreatureBlob.Read(born.Record.info).SaddleId is not 0 and var saddle)
                TellSaddle(born.Record.unitId, saddle);
        });
        OnReport<MountReport.Ride>(ride => Ride(Self, ride.MountUnitId));
        OnReport<MountReport.Dismount>(_ => Dismount(Self));
        OnReport<MountReport.Release>(freed =>
            Room.SendToRoom(new MountEvent_ReleaseFromContainer(freed.PlayerUnitId, freed.MountUnitId, freed.MountKind)));
        OnReport<MountReport.ShutIn>(shut =>
        {
            if (shut.MountUnitId == 0) ShutIn(Self, shut.ContainerI, shut.ContainerJ);
            else Room.SendToRoom(StablingOf(Units.GetEntity(shut.MountUnitId)) with { PlayerUnitId = IdOf(Self) });
        });
        Room.Subject<StateTicks>().RemotePlayerShown += CountFlight;

        FromGuest<SpecialEvent_CreatureEquip>(Saddle);
        FromGuest<SpecialEvent_Mount>((guest, wish) => Ride(guest.Player, wish.MountUnitId));
        FromGuest<SpecialEvent_Dismount>((guest, _) => Dismount(guest.Player));
        FromGuest<SpecialEvent_CloseCreatureCon>((guest, wish) => ShutIn(guest.Player, wish.ContainerI, wish.ContainerJ));
        FromGuest<SpecialEvent_ReleaseFromContainer>((guest, wish) => Release(guest, Units.GetEntity(wish.MountUnitId)));
    }

    /// <summary>A mount's birth is told before its saddle and its stable, which do not fit into that message.</summary>
    void BeginAsGuest()
    {
        OnReport<UnitReport.Saddled>(saddled =>
            Room.SendToHost(new SpecialEvent_CreatureEquip(saddled.UnitId, saddled.SaddleId)));
        OnReport<MountReport.Ride>(ride => Room.SendToHost(new SpecialEvent_Mount(ride.MountUnitId)));
        OnReport<MountReport.Dismount>(_ => Room.SendToHost(new SpecialEvent_Dismount()));
        OnReport<MountReport.Release>(freed =>
            Room.SendToHost(new SpecialEvent_ReleaseFromContainer(freed.MountUnitId, freed.MountKind)));
        OnReport<MountReport.ShutIn>(shut => Room.SendToHost(new SpecialEvent_CloseCreatureCon(
            shut.ContainerI, shut.ContainerJ, shut.MountUnitId, shut.MountKind, shut.SaddleId)));

        FromHost<H2R_SetCreatureEquip>(saddles =>
        {
            foreach (var (mountId, saddleId) in saddles.Rows) ShowSaddle(mountId, saddleId);
        });
        FromHost<MountEvent_Mount>(ride => Room.WithUnit(ride.PlayerUnitId, player =>
        {
            Riding.BeginByRecord(player, new(ride.MountKind, ride.SaddleId, ride.MountHp, ride.FlyEnergy, ride.IsFlyingAlpaca));
            Debug.Log($"[MountNet] ApplyRideVisual player={ride.PlayerUnitId} kind={ride.MountKind} saddle={ride.SaddleId} "
                + $"local={player == Self}");
        }));
        FromHost<MountEvent_Dismount>(off =>
        {
            Room.WithUnit(off.PlayerUnitId, player =>
            {
                // A host who was restarted knows nothing of the ride. Its rider may fall from high up, which does not hurt him.
                bool isUnknownThere = Riding.EndByRecord(player) is not null && off.NewMountUnitId == 0;
                if (isUnknownThere) PlayerReviveGraceUtil.Apply(Entities, player);
                TurnLike(player, off.NewMountUnitId);
            });
            ShowSaddle(off.NewMountUnitId, off.SaddleId);
        });
        FromHost<MountEvent_ShutInContainer>(shut =>
        {
            // He gets down at once, or the mount would be seen both under him and in the stable.
            CreatureContainerUtil.ClearPlayerRidingVisual(shut.PlayerUnitId);
            Room.WithUnit(shut.MountUnitId, _ => CreatureContainerUtil.ApplyNetShutInContainer(
                shut.PlayerUnitId, shut.MountUnitId, shut.MountKind, shut.SaddleId, shut.ContainerI, shut.ContainerJ));
        });
        FromHost<MountEvent_ReleaseFromContainer>(freed => CreatureContainerUtil.ApplyNetReleaseFromContainer(freed.MountUnitId));
    }

    /// <summary>On the host. The birth of the mount must have been told: it has no room for the saddle.</summary>
    public void TellSaddle(uint mountId, int saddleId) => Room.SendToRoom(new H2R_SetCreatureEquip([new(mountId, saddleId)]));

    /// <summary>It faces the way he rode it.</summary>
    void TurnLike(Entity rider, uint mountId)
    {
        bool faceLeft = Entities.GetOrDefault<PlayerSpineComponent>(rider).faceLeft;
        Room.WithUnit(mountId, mount =>
        {
            if (Entities.Has<CreatureSpineComponent>(mount)) Entities.Get<CreatureSpineComponent>(mount).faceLeft = faceLeft;
        });
    }

    void ShowSaddle(uint mountId, int saddleId) => Room.WithUnit(mountId, mount =>
    {
        CreatureContainerUtil.EnsureSaddle(mount, saddleId);
        Debug.Log($"[MountNet] ApplyCreatureSaddleEquip mount={mountId} saddle={saddleId}");
    });

    /// <summary>
    /// Only a guest's own game knows how tired his mount is. The host counts along, by his ticks and not by the clock: then it
    /// does not matter when they arrive.
    /// </summary>
    static void CountFlight(Entity player, EntityState told)
    {
        if (!Entities.Has<PlayerNetMountPersistComponent>(player)) return;
        ref var mount = ref Entities.Get<PlayerNetMountPersistComponent>(player);
        bool flies = told.LoopAnima == (byte)PlayerFigure.AnimationType.Air_Up;
        mount.flyEnergy = Riding.FlyEnergyAfter(RoomGame.SyncInterval, mount.flyEnergy, flies);
    }

    /// <summary>He has paid with his saddle already. One that comes second, or too late, falls at his feet.</summary>
    void Saddle(Guest guest, SpecialEvent_CreatureEquip wish)
    {
        var (mountId, saddleId) = wish;
        var mount = Units.GetEntity(mountId);
        if (!ItemProxy.IsSaddle(saddleId) || guest.Player.IsNone)
        {
            Room.Subject<BagSync>().GiveBack(guest, [new(saddleId, 1)]);
            return;
        }

        if (IsAtHand(mount, guest.Player) && Riding.RecordOf(mount) is null) CreatureContainerUtil.EnsureSaddle(mount, saddleId);
        else Units.CreateLocalItem(PlaceOf(guest.Player), ItemBlob.Write(new(saddleId, 1)));
        TellSaddle(mountId, Riding.RecordOf(mount)?.saddleId ?? 0);
        Debug.Log($"[MountNet] Host SetCreatureEquip mount={mountId} saddle={saddleId}");
    }

    void Ride(Entity player, uint mountId)
    {
        if (player.IsNone || Entities.IsRiding(player)) return;

        // Friends who mount at the same moment all ask for the nearest. One gets it, and each of the others the next.
        var mount = Units.GetEntity(mountId);
        if (!IsAtHand(mount, player) || Entities.Has<PetrifiedStatueComponent>(mount))
        {
            mount = World.GetSystem<PlayerMountGetSystem>().ClosestMount(player);
            if (!mount.IsNone) mountId = IdOf(mount);
        }
        if (Riding.RecordOf(mount) is not { } record)
        {
            Log.WarningOnce(WhyNoMount(mountId), topic: "no mount");
            return;
        }

        Debug.Log($"[MountNet] Host RideMount 校验通过 mount={mountId} kind={record.mountKind} saddle={record.saddleId} "
            + $"hp={record.mountHp}");
        Riding.BeginByRecord(player, record);
        Room.Subject<UnitLives>().Despawn(mountId);
        Room.SendToRoom(RideOf(player, record));
        Debug.Log(
            $"[MountNet] Host RideMount player={IdOf(player)} mount={mountId} kind={record.mountKind} saddle={record.saddleId}");
    }

    static string WhyNoMount(uint id)
    {
        if (!Units.TryGetEntityByUnitId(id, out var unit)) return $"[MountNet] Host RideMount 找不到坐骑 mount={id}";
        short kind = Entities.Get<UnitKindComponent>(unit).kind;
        return Entities.TryGet(unit, out MountableCreatureComponent tack)
            ? $"[MountNet] Host 拒绝 RideMount：坐骑未装鞍 mount={id} kind={kind} saddle={tack.saddleId} isSaddled={tack.isSaddled}"
            : $"[MountNet] Host RideMount 坐骑快照无效 mount={id} kind={kind} isSaddled=-1 saddle=0";
    }

    void Dismount(Entity player)
    {
        if (player.IsNone) return;
        var off = new MountEvent_Dismount(IdOf(player), Place: PlaceOf(player));
        if (Riding.EndByRecord(player) is { } mount)
        {
            uint id = MakeAnew(mount, off.Place, stable: null);
            TurnLike(player, id);
            off = off with { NewMountUnitId = id, MountKind = mount.mountKind, SaddleId = mount.saddleId };
        }
        else CreatureContainerUtil.ClearPlayerRidingVisual(off.PlayerUnitId);
        Room.SendToRoom(off);
        Debug.Log($"[MountNet] Host Dismount player={off.PlayerUnitId} respawn={off.NewMountUnitId} kind={off.MountKind} "
            + $"saddle={off.SaddleId}");
    }

    void ShutIn(Entity player, short i, short j)
    {
        var stable = Tiles.Grid[i, j];
        var middle = CreatureContainerUtil.GetStableCenter(i, j);
        if (player.IsNone || !CreatureContainerUtil.IsStable(stable) || stable.Root != stable) return;
        if (Vector2.Distance(PlaceOf(player), middle) > StableReach) return;
        if (IsTaken(i, j))
        {
            Debug.Log($"[StableNet] Host 拒绝关入：马厩已占用 pos=({i},{j}) mount=0");
            return;
        }

        if (Riding.EndByRecord(player) is not { } mount) return;

        uint id = MakeAnew(mount, middle, (i, j));
        Room.SendToRoom(new MountEvent_ShutInContainer(IdOf(player), id, mount.mountKind, mount.saddleId, i, j, middle));
        Debug.Log($"[StableNet] Host ShutInFromPersist player={IdOf(player)} newMount={id} kind={mount.mountKind}");

        static bool IsTaken(short i, short j) => CreatureContainerUtil.IsStableOccupied(i, j)
            || Units.Unborn.Any(unit => unit.unitType == UnitType.CREATURE && CreatureBlob.Read(unit.info).Stable == (i, j));
    }

    /// <summary>His own game has let it out already, and is put right if he may not.</summary>
    void Release(Guest guest, Entity mount)
    {
        if (!Entities.Has<PrisonedInContainerComponent>(mount) || Riding.RecordOf(mount) is not { } record) return;
        if (!IsAtHand(mount, guest.Player))
        {
            Room.SendTo(guest, StablingOf(mount));
            return;
        }

        CreatureContainerUtil.ClearPrisoned(mount, Entities);
        Room.SendToRoom(new MountEvent_ReleaseFromContainer(guest.UnitId, IdOf(mount), record.mountKind));
        Debug.Log($"[StableNet] Host ReleaseFromContainer player={guest.UnitId} mount={IdOf(mount)}");
    }

    uint MakeAnew(PlayerNetMountPersistComponent mount, Vector2 place, (short I, short J)? stable)
    {
        var info = CreatureBlob.Write(mount.mountHp, stable: stable, saddleId: mount.saddleId);
        uint id = Units.NatureCreateLocalCreature(place, mount.mountKind, CreateType.None, info);
        if (mount.isFlyingAlpaca) Room.WithUnit(id, born => Entities.Add(born, new FlyAlpacaPersistedEnergyCpt(mount.flyEnergy)));
        return id;
    }
}
