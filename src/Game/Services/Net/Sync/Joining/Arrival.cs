using Engine.Time;
using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>A guest's side of joining: he introduces himself until the host answers, and steps into the world he gets.</summary>
public sealed class Arrival : RoomSubject
{
    public const float ClientIdRetryInterval = 2;

    /// <summary>When he asks again, in real time.</summary>
    double nextQuestion = double.PositiveInfinity;

    (short I, short J) spawnTile;

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    NetGameManager Door => Room.Door;

    protected internal override void Begin()
    {
        if (IsHost) return;
        FromHost<H2P_ClientID>(TakeId);
        FromHost<H2P_PlayerInfoAck>(TakeSpawnPoint);
        Room.HearOwnReturn(AskForWorld);

        // A host who is back sends the world unasked, unless he was restarted and knows nobody.
        Room.Hear(nameof(RoomHandler.OnRoomResumed), _ => nextQuestion = Clock.Real + ClientIdRetryInterval);
        SendLocalPlayerInfo();
    }

    protected internal override void OnFrame()
    {
        if (Clock.Real >= nextQuestion) SendLocalPlayerInfo();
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
        if (Door.LocalUnitId != 0) nextQuestion = double.PositiveInfinity;
        Session.NotifyHostOnline();
    }

    internal void SetWorldInitDone()
    {
        Door.WorldInitDone = true;
        Door.WorldInitProgress = 1;
        PlaceAtSpawn();
        Room.Subject<Dealings>().WithHost.Repeat();
        Room.SendToHost(new C2H_WorldInitAck(Door.LocalUnitId));
    }

    void ForgetWorld()
    {
        Door.WorldInitDone = false;
        Door.WorldInitProgress = 0;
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
    }

    void TakeId(H2P_ClientID given)
    {
        if (UnitIds.OwnerOf(given.PlayerUnitId) == 0) return;
        nextQuestion = double.PositiveInfinity;

        // A host who was restarted deals the ids anew.
        if (Door.LocalUnitId != given.PlayerUnitId) Units.RemoveAtOnce(Door.LocalUnitId);
        Door.LocalUnitId = given.PlayerUnitId;
        Session.LastRelayPlayerUnitId = given.PlayerUnitId;
        MoveSpawnPoint(given.SpawnI, given.SpawnJ);
    }

    void TakeSpawnPoint(H2P_PlayerInfoAck ack)
    {
        NetPvpSettings.AllowPvp = ack.AllowPvp;
        MoveSpawnPoint(ack.SpawnI, ack.SpawnJ);
    }

    void MoveSpawnPoint(short i, short j)
    {
        spawnTile = (i, j);
        PlaceAtSpawn();
    }

    /// <summary>Not before the world is there: until then not even its size is certain.</summary>
    void PlaceAtSpawn()
    {
        uint id = Door.LocalUnitId;
        if (!Door.WorldInitDone || id == 0) return;

        Door.SetLocalSpawnPointTiles(spawnTile.I, spawnTile.J, syncWorldCtrlMaps: true);
        var place = PlayerReviveApplyUtil.ResolveSpawnWorldPosition(Door.LocalSpawnWorldPosition!.Value);
        if (Units.TryGetEntityByUnitId(id, out var player))
        {
            // The dead stay where they lie until they are revived.
            if (!Entities.Has<UnitDieComponent>(player))
                PlayerReviveApplyUtil.ApplyTeleportToResolvedPosition(Entities, player, place, resetTemperature: false);
        }
        else if (!Units.IsUnborn(id))
            Units.CreateLocalPlayerWithExplicitUnitId(id, place, Units.BuildLocalPlayerModelSpawnInfo());
    }
}
