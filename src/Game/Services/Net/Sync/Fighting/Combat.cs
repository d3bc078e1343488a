using ThornveilPlayerSystem;
using ThornveilUnitSystem;

namespace Thornveil.Network;

/// <summary>Between the check of the attacks and their victims: hits that another game must decide are taken out.</summary>
[In<PlayerActionGroup>, After<UnitAttackCheckSystem>, Before<BreakInteractivingSystem>]
public sealed class NetHitRelaySystem : EntitySystem
{
    readonly Query creatures = new Query().All<UnLocalUnitComponent, CreatureSpineComponent>();
    readonly Query players = new Query().All<UnLocalUnitComponent, PlayerSpineComponent>();

    protected override void OnUpdate()
    {
        if (NetGameBootstrap.Room is not { Manager.HasWorld: true } room) return;

        // A wound shows in one frame, as in the unit's own game. Ended by the next tick, it would mostly go unseen.
        foreach (var creature in creatures) Entities.Get<CreatureSpineComponent>(creature).injured = false;
        foreach (var player in players) Entities.Get<PlayerSpineComponent>(player).injured = false;
        if (room.Manager.IsHost) room.Subject<Combat>().SortHits();
        else room.Subject<GuestCombat>().ReportHits();
    }
}

/// <summary>
/// The host's side of a fight. A guest's hit joins the victim's own list, so that every species takes it as it would alone;
/// the room is told what came of it. Only the guests' players have no rules of their own here.
/// </summary>
public sealed class Combat : RoomSubject
{
    /// <summary>It goes out later in the frame, when nobody knows any more who told of the hit.</summary>
    const int BytesOfAnOutcome = 42;

    readonly Query victims = Entities.Query().All<UnitIDComponent, UnitBeAttackBufferData>();

    readonly List<(Entity Victim, UnitBeAttackBufferData Hit)> accepted = [];

    /// <summary>On the host: whether the players may hurt each other.</summary>
    public void RequestSetAllowPvp(bool allow)
    {
        if (!IsHost) return;
        NetPvpSettings.AllowPvp = allow;
        Room.SendToRoom(new H2R_PVPSwitch(allow));
    }

    protected internal override void Begin()
    {
        if (IsHost) OnReport<UnitReport.Struck>(Publish);
        Room.Router.Add<C2H_HurtData>((uid, told) =>
        {
            if (Room.Guests.TryGetValue(uid, out var guest)) Hear(guest, told);
            else Log.WarningOnce($"[NetGameManager] C2H_HurtData 拒绝：未知 senderUid={uid}");
        });
        FromGuest<C2H_GameEvent>((guest, switched) =>
        {
            if (switched.EventType == C2H_GameEvent.GameEvent_InvincibleDebug && !guest.Player.IsNone)
                Entities.Mark<UnitInvincibleComponent>(guest.Player, switched.EventState != 0 && Developer.IsOn);
        });
    }

    protected internal override void OnEnd() => NetPvpSettings.AllowPvp = false;

    internal void SortHits()
    {
        foreach (var victim in victims)
        {
            var hits = Entities.GetList<UnitBeAttackBufferData>(victim);
            for (int index = hits.Count - 1; index >= 0; index--)
                if (IsToldByGuest(hits[index], victim)) hits.RemoveAt(index);
        }

        foreach (var (victim, hit) in accepted)
            if (Entities.TryGetList<UnitBeAttackBufferData>(victim, out var hits)) hits.Add(hit);
        accepted.Clear();

        foreach (var victim in victims)
        {
            var hits = Entities.GetList<UnitBeAttackBufferData>(victim);
            if (hits.Count > 0 && Entities.Has<UnLocalUnitComponent>(victim)) HurtGuest(victim, hits);
        }
    }

    /// <summary>His own blows and shots, and what the land does to him. Counted here too, they would hurt twice.</summary>
    static bool IsToldByGuest(in UnitBeAttackBufferData hit, Entity victim) =>
        Entities.Has<UnLocalUnitComponent>(hit.attackerUnitId == 0 ? victim : hit.attackerEntity);

    static float HpOf(Entity unit) => Entities.TryGet(unit, out PlayerInfomationComponent player)
        ? player.hp
        : Entities.GetOrDefault<CreatureInfomationComponent>(unit).hp;

    static bool IsSpared(Entity unit) => Entities.Has<ReviveGraceComponent>(unit) || Entities.Has<UnitInvincibleComponent>(unit);

    void Hear(Guest guest, C2H_HurtData told)
    {
        bool isOwnWound = told.VictimUnitId == guest.UnitId;
        if (!isOwnWound && !guest.Owns(told.AttackerUnitId))
        {
            Log.WarningOnce(
                $"[NetGameManager] C2H_HurtData 拒绝：伪造或越权 attacker={told.AttackerUnitId} victim={told.VictimUnitId} "
                + $"uid={guest.Uid} 允许攻击者须为 UnitId={guest.UnitId} 或区间 [{guest.UnitId},{guest.UnitIdRangeMax}]，"
                + $"或受害者须为本玩家 UnitId={guest.UnitId}",
                topic: $"forged hit of {guest.Uid}");
            return;
        }
        if (told.Damage < 0 || told.VictimUnitId == 0) return;

        if (!Units.TryGetEntityByUnitId(told.VictimUnitId, out var victim))
        {
            if (!Units.IsUnborn(told.VictimUnitId)) EndGhost(guest, told);
            return;
        }

        var attacker = Units.GetEntity(told.AttackerUnitId);
        bool isDuel = Entities.Has<PlayerUnitComponent>(victim) && (!isOwnWound || Entities.Has<PlayerUnitComponent>(attacker));
        if (isDuel && !NetPvpSettings.IsOnlinePlayerVsPlayerCombatAllowed()) return;
        if (IsSpared(victim) || Entities.Has<UnitDisappearComponent>(victim)) return;

        if (Entities.Has<OwnerCombatIntent>(attacker)) Entities.Get<OwnerCombatIntent>(attacker).lastCombatTarget = victim;
        Room.Accounts.CountSent(BytesOfAnOutcome);
        accepted.Add((victim, new()
        {
            attackerUnitId = told.AttackerUnitId,
            attackerEntity = attacker,
            damageType = (DamageType)told.DamageType,
            deathCause = (PlayerDeathCause)told.DeathCause,
            damage = told.Damage,
            force = told.Force,
            stunTime = told.StunTime,
            direction = -told.Direction,
        }));
    }

    /// <summary>He strikes at a unit that only he still sees.</summary>
    void EndGhost(Guest guest, C2H_HurtData told)
    {
        Log.WarningOnce(
            $"[NetCombat] Hurt 找不到 victim unitId={told.VictimUnitId} atk={told.AttackerUnitId}，补发 H2R_EntityDespawn",
            topic: "ghost");
        Room.SendTo(guest, new H2R_EntityDespawn([told.VictimUnitId]));
    }

    /// <summary>Nothing touches one who is away: he would never hear of it.</summary>
    void HurtGuest(Entity player, EntityList<UnitBeAttackBufferData> hits)
    {
        uint id = Entities.Get<UnitIDComponent>(player).id;
        bool isThere = Room.OwnerOf(id) is { IsOnline: true, HasWorld: true };
        foreach (var hit in hits)
        {
            float hpBefore = HpOf(player);
            if (!isThere || IsSpared(player) || hpBefore <= 0) break;

            float damage = MathF.Max(0, PlayerControllerSystem.DamageThroughArmor(Entities, player, hit));
            float hp = MathF.Max(0, hpBefore - damage);
            Entities.Get<PlayerInfomationComponent>(player).hp = hp;
            if (hp < hpBefore) Entities.Get<PlayerSpineComponent>(player).injured = true;
            Publish(new(player, hit, damage, hpBefore));
            if (hp > 0) continue;

            var blow = new PlayerLastDamageSourceComponent(hit.attackerUnitId, attackerKind: -1, hit.deathCause);
            Room.Subject<Deaths>().BroadcastDeathAnnouncement(id, Entities.Get<Position>(player).XY, blow);
        }
        hits.Clear();
    }

    /// <summary>The host's own kills are credited by the creature, as they are alone.</summary>
    void Publish(UnitReport.Struck blow)
    {
        var (victim, hit, damage, hpBefore) = blow;
        float hp = HpOf(victim);
        Room.SendToRoom(new H2R_HurtResult(
            hit.attackerUnitId, Entities.Get<UnitIDComponent>(victim).id, (byte)hit.damageType, damage, hp,
            hit.force, hit.stunTime, -hit.direction, IsDead: hp <= 0));

        bool isKill = hpBefore > 0 && hp <= 0 && Entities.Has<CreatureUnitComponent>(victim);
        if (isKill && Room.OwnerOf(KillerOf(victim, hit)) is { } killer)
            Room.SendTo(killer, new H2P_KillAchievementAck(Entities.UnitIndex(victim)));
    }

    /// <summary>If a summoned creature ends the guardian, the kill is its master's, as when he plays alone.</summary>
    static uint KillerOf(Entity victim, in UnitBeAttackBufferData hit)
    {
        var master = UnitAllegiance.GetOwnerEntity(hit.attackerEntity, Entities);
        bool countsForMaster = Entities.Has<FortressGuardianComponent>(victim) && Entities.Exists(master);
        return countsForMaster ? Entities.Get<UnitIDComponent>(master).id : hit.attackerUnitId;
    }
}
