using Engine.Time;
using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>The host's side of joining: he gives each guest a block of ids, a body and the world, and sees him go.</summary>
public sealed class Membership : RoomSubject
{
    /// <summary>A guest gives up after this long. One without the world by then no longer keeps the host from saving.</summary>
    public const float JoinSeconds = 180;

    const float ReminderSeconds = 5;

    /// <summary>Members who have not introduced themselves yet, and since when.</summary>
    readonly Dictionary<string, double> awaited = [];

    /// <summary>Also of those who have left: what they left in the world still bears their ids.</summary>
    readonly HashSet<uint> dealtIds = [];

    Interval reminder = new(ReminderSeconds);

    NetWorldInitSender Copies => Room.Subject<NetWorldInitSender>();

    /// <summary>Tells a guest his spawn point, where his player is then set down.</summary>
    public void Acknowledge(Guest guest, float hp, float mp) => Room.SendTo(guest, new H2P_PlayerInfoAck(
        guest.SpawnI, guest.SpawnJ, hp, mp, Allowed: true, CurrentWorld.Instance.WorldInfo.worldName, AllowCreateMode: true,
        NetPvpSettings.AllowPvp));

    protected internal override void Begin()
    {
        if (!IsHost) return;
        Room.Manager.LocalUnitId = 1;
        Room.Manager.WorldInitDone = true;
        Room.Manager.WorldInitProgress = 1;
        var (spawnI, spawnJ) = OwnSpawnTile();
        Room.Manager.SetLocalSpawnPointTiles(spawnI, spawnJ, syncWorldCtrlMaps: true);
        Debug.Log($"[NetGameManager] 以 Host 身份初始化，LocalUnitId={Room.Manager.LocalUnitId} spawn=({spawnI},{spawnJ})");

        Room.Router.Add<C2H_PlayerInfo>(Admit);
        FromGuest<C2H_WorldInitAck>(Welcome);
        Room.Hear(nameof(RoomHandler.OnUserJoined), uid =>
        {
            Debug.Log($"[NetGameManager] 控制事件：玩家加入房间 uid={uid}，等待其 Relay 上报 C2H_PlayerInfo");
            awaited[uid] = Clock.Real;
        });
        Room.Hear(nameof(RoomHandler.OnUserOffline), uid =>
        {
            Debug.Log($"[NetGameManager] 玩家断线: uid={uid}");
            SeeOffline(uid);
        });
        Room.Hear(nameof(RoomHandler.OnUserLeft), SeeLeave, atOnce: Room.Accounts.Close);

        // He is often back before the relay has missed him. He counts as away all the same, until he introduces himself.
        Room.Hear(nameof(RoomHandler.OnUserOnline), uid =>
        {
            Debug.Log($"[NetGameManager] 玩家重连: uid={uid}");
            SeeOffline(uid);
        });
        Room.HearOwnReturn(ResendToAll);
    }

    protected internal override void OnFrame()
    {
        if (!IsHost) return;
        int pending = 0;
        foreach (double since in awaited.Values)
            if (Clock.Real - since < JoinSeconds) pending++;
        foreach (var guest in Room.Guests.Values)
        {
            if (!guest.IsOnline || guest.SeesWorld || Clock.Real - guest.WaitsSince >= JoinSeconds) continue;
            Spare(guest);
            if (!guest.HasWorld) pending++;
        }
        Room.Manager.PendingJoiners = pending;

        if (pending == 0 || !reminder.Tick(Clock.UnscaledDelta)) return;
        foreach (var (uid, since) in awaited)
            if (Clock.Real - since >= ReminderSeconds)
                Debug.LogWarning($"[NetGameManager] Host 仍未收到 uid={uid} 的 C2H_PlayerInfo（已等待 {Clock.Real - since:F0}s）。"
                    + "请核对客户端是否已 Initialize/SendLocalPlayerInfo，以及 Relay ToHost 是否送达。");
    }

    /// <summary>His body stands in the world before he can see what comes at it.</summary>
    static void Spare(Guest guest)
    {
        if (guest.Player is { IsNone: false } player && !Entities.Has<ReviveGraceComponent>(player))
            PlayerReviveGraceUtil.Apply(Entities, player);
    }

    static (short I, short J) OwnSpawnTile()
    {
        var tile = CurrentWorld.Instance.GetLocalPlayerBirthPos();
        var (i, j) = ((short)tile.Y, (short)tile.X);
        Tiles.ClampTileCoordsToWorld(ref i, ref j);
        return (i, j);
    }

    void Admit(string uid, C2H_PlayerInfo info)
    {
        Debug.Log($"[NetGameManager] Host 收到 C2H_PlayerInfo senderUid={uid} len={new MessageCodec().Write(info).Length}");
        awaited.Remove(uid);
        byte slot = 0;
        if (Room.Guests.TryGetValue(uid, out var guest)) TakeBack(guest, info);
        else
        {
            slot = (byte)Room.Guests.Count;
            guest = Enrol(uid, info);
        }

        guest.RoleName = info.Name;
        guest.ReportedHp = info.Hp;
        guest.IsOnline = true;
        SendWorld(guest, slot);
        Acknowledge(guest, info.Hp, info.Mp);
    }

    /// <summary>His ids go before it. The last answer may have been lost, and he would take himself for somebody else.</summary>
    void SendWorld(Guest guest, byte slot = 0)
    {
        Room.SendTo(guest, new H2P_ClientID(
            guest.UnitId, guest.UnitIdRangeMax, guest.UnitId, guest.SpawnI, guest.SpawnJ, slot));
        Copies.StartSendTo(guest);
    }

    /// <summary>He was here before, and gets his old ids and his old body, whichever he names.</summary>
    void TakeBack(Guest guest, C2H_PlayerInfo info)
    {
        Debug.Log($"[NetGameManager] 重连玩家 uid={guest.Uid} unitId={guest.UnitId}，重发世界快照");
        Room.WithUnit(guest.UnitId, player =>
        {
            // His game ended while he lay dead, and in his save he is alive: he begins at home like anybody revived.
            bool isRestarted = info.UnitId == 0;
            if (isRestarted && Entities.Get<PlayerInfomationComponent>(player).hp <= 0)
                NetRemoteTransformLerpSystem.Aim(Entities, player, guest.SpawnPlace, Vector2.Zero);
            ShowAgain(player, info);
        });
        Debug.Log($"[NetGameManager] 重连补发 H2P_ClientID uid={guest.Uid} unitId={guest.UnitId} "
            + $"range=[{guest.UnitId},{guest.UnitIdRangeMax}] spawn=({guest.SpawnI},{guest.SpawnJ})");
    }

    Guest Enrol(string uid, C2H_PlayerInfo info)
    {
        // Whoever was here before this game was restarted keeps his ids, unless somebody else has got them.
        uint id = info.UnitId;
        for (uint next = UnitIds.BlockSize + 1; !IsFree(id); next += UnitIds.BlockSize) id = next;
        dealtIds.Add(id);

        var (spawnI, spawnJ) = OwnSpawnTile();
        var guest = Room.Guests[uid] = new(uid, id, Room.Accounts.Payer!)
        {
            SpawnI = spawnI,
            SpawnJ = spawnJ,
            SpeaksOfFormerGame = info.UnitId != 0,
        };
        Units.CreateRemotePlayer(guest.UnitId, guest.SpawnPlace, PlayerSpawnSnapshot.Of(info).Write());
        Debug.Log($"[NetGameManager] 新玩家 uid={uid} 分配 unitId={guest.UnitId}，发送 ClientID；"
            + $"当前WorldInit队列={Copies.PendingQueueCount} isSending={Copies.IsSending}");
        return guest;
    }

    /// <summary>After a thousand blocks the owners repeat.</summary>
    bool IsFree(uint id) => id % UnitIds.BlockSize == 1 && UnitIds.OwnerOf(id) != 0
        && !dealtIds.Contains(id) && Room.OwnerOf(id) is null;

    static void SetRemotePlayerVisualVisible(Entity player, bool visible)
    {
        Entities.Get<PlayerSpineComponent>(player).opacity = visible ? 1 : 0;
        Debug.Log($"[NetGameManager] 远程玩家可视 unitId={Entities.Get<UnitIDComponent>(player).id} visible={visible}");
    }

    static void ShowAgain(Entity player, C2H_PlayerInfo info)
    {
        SetRemotePlayerVisualVisible(player, true);
        ref var life = ref Entities.Get<PlayerInfomationComponent>(player);
        life.hp = Math.Clamp(info.Hp, 0, life.hpMax);
        life.mp = Math.Clamp(info.Mp, 0, life.mpMax);
    }

    void Welcome(Guest guest, C2H_WorldInitAck ack)
    {
        if (ack.PlayerUnitId != guest.UnitId)
        {
            Log.WarningOnce(
                $"[NetGameManager] C2H_WorldInitAck unitId 不一致 uid={guest.Uid} ack={ack.PlayerUnitId} bucket={guest.UnitId}",
                topic: $"wrong id of {guest.Uid}");
            return;
        }
        if (!Copies.TryCatchUp(guest)) return;

        guest.HasWorld = true;
        guest.SpeaksOfFormerGame = false;
        Debug.Log($"[NetGameManager] Client uid={guest.Uid} WorldInitAck，unitId={guest.UnitId}");
        var clock = World.GetSystem<WorldTimeSystem>();
        Room.SendTo(guest, new H2P_WorldInfoAck(clock.WorldDay, clock.WorldTime));
        Room.WithUnit(guest.UnitId, _ => BroadcastNewPlayerSpawnToRoom(guest));
        Room.Tell(subject => subject.OnGuestReady(guest));
    }

    void BroadcastNewPlayerSpawnToRoom(Guest guest)
    {
        Room.SendToRoom(new H2R_EntitySpawn(new(
            guest.UnitId, UnitType.PLAYER, 0, Entities.Get<Position>(guest.Player).XY, 0, 0, 0, CreateType.None,
            PlayerSpawnSnapshot.Of(Entities, guest.Player).Write())));
        Debug.Log($"[NetGameManager] 已向全房间广播新玩家 uid={guest.Uid} unitId={guest.UnitId} 的 EntitySpawn");
    }

    void SeeOffline(string uid)
    {
        awaited.Remove(uid);
        if (!Room.Guests.TryGetValue(uid, out var guest)) return;

        guest.IsOnline = false;
        Room.WithUnit(guest.UnitId, player =>
        {
            SetRemotePlayerVisualVisible(player, false);
            Entities.Get<RemoteNetTransformSync>(player).TargetVel = Vector2.Zero;
        });
        Room.Tell(subject => subject.OnGuestAway(guest));
    }

    void SeeLeave(string uid)
    {
        Debug.Log($"[NetGameManager] 玩家离开房间: uid={uid}");
        SeeOffline(uid);
        if (!Room.Guests.TryGetValue(uid, out var guest)) return;

        Room.Tell(subject => subject.OnGuestLeft(guest));
        Room.Subject<UnitLives>().Despawn(guest.UnitId);
        Debug.Log($"[NetGameManager] 玩家离开，广播 H2R_EntityDespawn unitId={guest.UnitId} uid={uid}");
        Room.Guests.Remove(uid);
    }

    /// <summary>The host's line was down, and nobody knows what was lost with it.</summary>
    void ResendToAll()
    {
        Debug.Log("[NetGameManager] Host 重连恢复，对所有在线 Client 重发世界快照");
        foreach (var guest in Room.Guests.Values.Where(guest => guest.IsOnline))
        {
            Room.Tell(subject => subject.OnGuestAway(guest));
            SendWorld(guest);
        }
    }
}
