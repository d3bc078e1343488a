using Engine.Time;
using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>A guest's side of joining: he introduces himself until the host answers, and steps into the world he gets.</summary>
public sealed class Arrival : RoomSubject
{
    public const float ClientIdRetryInterval = 2;

    /// <summary>By then the host has heard again what was under way when a line dropped, and has answered.</summary>
    const float SecondsToCatchUp = 5;

    /// <summary>When he asks again, in real time.</summary>
    double nextQuestion = double.PositiveInfinity;

    /// <summary>Likewise when he got the latest copy of the world.</summary>
    double arrivedAt = double.NegativeInfinity;

    /// <summary>
    /// His spawn point. The host gives a newcomer one; from then on his own game knows it, and tells a host who has not heard
    /// of his stone, or who was restarted.
    /// </summary>
    (short I, short J)? home;

    (short I, short J) homeAtHost;

    /// <summary>He has touched a stone, and is set down there once the host has heard of it.</summary>
    bool isMovingHome;

    /// <summary>Where his body is: the host's copy of the world says it, and his own game knows better.</summary>
    Vector2? body;

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    NetGameManager Manager => Room.Manager;

    protected internal override void Begin()
    {
        if (IsHost) return;
        FromHost<H2P_ClientID>(TakeId);
        FromHost<H2P_PlayerInfoAck>(TakeSpawnPoint);
        OnReport<TileReport.SpawnPoint>(stone =>
        {
            home = (stone.I, stone.J);
            isMovingHome = true;
        });
        FromHost<H2P_WorldInfoAck>(ack =>
            Debug.Log($"[NetGameManager] 收到 H2P_WorldInfoAck: dayCount={ack.DayCount}, worldTime={ack.WorldTime}"));
        Room.HearOwnReturn(AskForWorld);

        // A host who is back sends the world unasked, unless he was restarted and knows nobody.
        Room.Hear(nameof(RoomHandler.OnRoomResumed), _ =>
        {
            Debug.Log("[NetGameManager] Client 房间会话恢复；若 Host 重发 H2P_WorldInit，将自动清理远程实体并重握手");
            nextQuestion = Clock.Real + ClientIdRetryInterval;
        });
        Debug.Log("[NetGameManager] 以 Client 身份初始化，等待 H2P_ClientID");
        SendLocalPlayerInfo();
    }

    protected internal override void OnFrame()
    {
        // The blocks on which he stood when his line dropped are missing from the copy, and appear where he has fallen to.
        bool isCatchingUp = Clock.Real - arrivedAt < SecondsToCatchUp;
        if (isCatchingUp && Entities.Has<UnitInBlockCpt>(Units.GetLocalPlayer())) StepOutOfRock();

        if (Clock.Real < nextQuestion) return;
        Debug.Log("[NetGameManager] 等待 H2P_ClientID 超时，重发 C2H_PlayerInfo");
        SendLocalPlayerInfo();
    }

    internal void AskForWorld()
    {
        ForgetWorld();
        SendLocalPlayerInfo();
    }

    /// <summary>A copy of the world begins.</summary>
    internal void ExpectWorld()
    {
        ForgetWorld();
        if (Manager.LocalUnitId != 0) nextQuestion = double.PositiveInfinity;
        Session.NotifyHostOnline();
    }

    /// <param name="bodyInCopy">Of one who is new in the room, at his spawn point.</param>
    internal void SetWorldInitDone(Vector2? bodyInCopy)
    {
        Manager.WorldInitDone = true;
        Manager.WorldInitProgress = 1;
        arrivedAt = Clock.Real;
        body ??= bodyInCopy;

        // A host who was restarted may be back at a save from before there was a hollow for his stone.
        if (home is { } stone && !HasRoomBy(stone)) home = homeAtHost;
        Appear();
        body = null;
        StepOutOfRock();
        if (home is var (i, j) && home != homeAtHost) Room.SendToHost(new C2H_SetSpawnPoint(i, j));
        Room.Subject<Dealings>().WithHost.Resend();
        Room.SendToHost(new C2H_WorldInitAck(Manager.LocalUnitId));
        Debug.Log($"[NetGameManager] WorldInitDone，已发送 C2H_WorldInitAck unitId={Manager.LocalUnitId} "
            + $"spawn={home} HasLocalSpawn={Manager.LocalSpawnWorldPosition is not null}");
    }

    void ForgetWorld()
    {
        isMovingHome = false;
        Manager.WorldInitDone = false;
        Manager.WorldInitProgress = 0;
        Units.RemoveRemoteUnits();
        Room.Tell(subject => subject.OnResync());
    }

    void SendLocalPlayerInfo()
    {
        nextQuestion = Clock.Real + ClientIdRetryInterval;
        var self = PlayerBlob.Read(Units.BuildLocalPlayerModelSpawnInfo());
        string name = World.GetSystem<PlayerDataSystem>().PlayerModel?.Name ?? Session.SelectedRoleName;
        Room.SendToHost(new C2H_PlayerInfo(
            Session.LastRelayPlayerUnitId, self.Id, name, self.Hp, self.Mp,
            (byte)self.Look.genderType, (int)self.Look.hairColorType, (int)self.Look.hairstyleType, (int)self.Look.eyeColorType,
            self.Weapon.ItemId, self.Hat.ItemId, self.Cloth.ItemId, self.Shoes.ItemId, self.Accessory.ItemId));
        Debug.Log(
            $"[NetGameManager] 已发送 C2H_PlayerInfo reportUnitId={Session.LastRelayPlayerUnitId} roleId={self.Id} name={name}");
    }

    void TakeId(H2P_ClientID given)
    {
        Debug.Log($"[NetGameManager] 收到 H2P_ClientID: unitId={given.PlayerUnitId}, "
            + $"range=[{given.UnitIdRangeMin},{given.UnitIdRangeMax}], spawn=({given.SpawnI},{given.SpawnJ})");
        if (UnitIds.OwnerOf(given.PlayerUnitId) == 0) return;
        nextQuestion = double.PositiveInfinity;

        // Somebody else came back to a restarted host first, and has his ids.
        if (Manager.LocalUnitId != given.PlayerUnitId)
        {
            if (Units.TryGetEntityByUnitId(Manager.LocalUnitId, out var self)) body = Entities.Get<Position>(self).XY;
            Units.RemoveAtOnce(Manager.LocalUnitId);
        }
        Manager.LocalUnitId = given.PlayerUnitId;
        Session.LastRelayPlayerUnitId = given.PlayerUnitId;
        HearOfHome(given.SpawnI, given.SpawnJ);
    }

    void TakeSpawnPoint(H2P_PlayerInfoAck ack)
    {
        Debug.Log($"[NetGameManager] 收到 H2P_PlayerInfoAck: worldName={ack.WorldName}, allowed={ack.Allowed} "
            + $"spawn=({ack.SpawnI},{ack.SpawnJ}) allowPVP={ack.AllowPvp}");
        NetPvpSettings.AllowPvp = ack.AllowPvp;
        HearOfHome(ack.SpawnI, ack.SpawnJ);
    }

    void HearOfHome(short i, short j)
    {
        homeAtHost = (i, j);
        home ??= homeAtHost;
        Appear();
        if (!isMovingHome || home != homeAtHost) return;
        isMovingHome = false;
        GoHome();
    }

    /// <summary>Not before the world is there: until then not even its size is certain.</summary>
    void Appear()
    {
        uint id = Manager.LocalUnitId;
        if (!Manager.WorldInitDone || id == 0 || home is not var (i, j)) return;

        Manager.SetLocalSpawnPointTiles(i, j, syncWorldCtrlMaps: true);
        if (Units.Units.ContainsKey(id) || Units.IsUnborn(id)) return;

        var place = FreePlaceBy(body ?? Manager.LocalSpawnWorldPosition!.Value);
        Units.CreateLocalPlayerWithExplicitUnitId(id, place, Units.BuildLocalPlayerModelSpawnInfo());
        Debug.Log($"[NetGameManager] 已用 H2P_ClientID 创建本地玩家 unitId={id} worldPos=({place.X},{place.Y}) "
            + $"tile=({i},{j})");
    }

    /// <summary>Where he stood, somebody may have built since: then beside it, or else at home.</summary>
    Vector2 FreePlaceBy(Vector2 feet)
    {
        var aside = PlayerReviveApplyUtil.ResolveSpawnWorldPosition(feet);
        return IsInRock(aside) ? PlayerReviveApplyUtil.ResolveSpawnWorldPosition(Manager.LocalSpawnWorldPosition!.Value) : aside;
    }

    static bool HasRoomBy((short I, short J) tile) =>
        !IsInRock(PlayerReviveApplyUtil.ResolveSpawnWorldPosition(CurrentWorld.FootOf(new(tile.J, tile.I))));

    static bool IsInRock(Vector2 feet)
    {
        var shins = Tiles.Grid.At(feet + Vector2.UnitY / 2);
        return shins.IsFullBlock || shins.Above.IsFullBlock;
    }

    /// <summary>A bed may well stand under a low ceiling.</summary>
    void StepOutOfRock()
    {
        if (!Units.TryGetEntityByUnitId(Manager.LocalUnitId, out var self)) return;
        var feet = Entities.Get<Position>(self).XY;
        if (!Entities.Has<UnitDieComponent>(self) && !Entities.Has<InteractivingComponent>(self) && IsInRock(feet))
            PlayerReviveApplyUtil.ApplyTeleportToResolvedPosition(Entities, self, FreePlaceBy(feet), resetTemperature: false);
    }

    /// <summary>The dead stay where they lie until they are revived.</summary>
    void GoHome()
    {
        if (!Units.TryGetEntityByUnitId(Manager.LocalUnitId, out var self) || Entities.Has<UnitDieComponent>(self)) return;
        var place = FreePlaceBy(Manager.LocalSpawnWorldPosition!.Value);
        PlayerReviveApplyUtil.ApplyTeleportToResolvedPosition(Entities, self, place, resetTemperature: false);
        Debug.Log($"[NetGameManager] 联机客户端落位 spawn world=({place.X:F3},{place.Y:F3}) tile={home}");
    }
}
