using ThornveilCreatureSystem;
using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>A guest's side of a fight: he tells the host of the hits he deals and takes, and shows the outcome.</summary>
public sealed class GuestCombat : RoomSubject
{
    readonly Query copies = Entities.Query().All<UnLocalUnitComponent, UnitIDComponent, UnitBeAttackBufferData>();

    /// <summary>The outcome of every hit in the room.</summary>
    public event Action<H2R_HurtResult>? OnHurtResult;

    protected internal override void Begin()
    {
        OnReport<PlayerReport.Hurt>(hurt => TellHost(hurt.UnitId, hurt.Hit));
        OnReport<PlayerReport.Invincible>(switched => Room.SendToHost(
            new C2H_GameEvent(C2H_GameEvent.GameEvent_InvincibleDebug, Convert.ToByte(switched.IsOn), EventTime: 0)));

        FromHost<H2R_HurtResult>(result =>
        {
            Debug.Log($"[NetCombat] H2R_HurtResult atk={result.AttackerUnitId} vic={result.VictimUnitId} "
                + $"dmg={result.FinalDamage:F2} hpAfter={result.VictimHpAfter:F2} dead={result.IsDead} "
                + $"localResolved={Room.Manager.LocalUnitId} victimEntityFound={Units.Units.ContainsKey(result.VictimUnitId)}");
            Room.WithUnit(result.VictimUnitId, victim => Show(victim, result));
            OnHurtResult?.Invoke(result);
        });
        FromHost<H2R_PVPSwitch>(switched =>
        {
            NetPvpSettings.AllowPvp = switched.IsPvp;
            Debug.Log($"[NetGameManager] PVP 开关同步: allowPVP={switched.IsPvp}");
        });
        FromHost<H2P_KillAchievementAck>(kill =>
        {
            if (kill.CreatureId > 0) Entities.Create(new TaskKillCreatureCpt(kill.CreatureId));
        });
    }

    /// <summary>The hits of the others are told by their own games.</summary>
    internal void ReportHits()
    {
        foreach (var victim in copies)
        {
            var hits = Entities.GetList<UnitBeAttackBufferData>(victim);
            foreach (var hit in hits)
                if (UnitIds.OwnerOf(hit.attackerUnitId) == UnitIds.OwnerOf(Room.Manager.LocalUnitId))
                    TellHost(Entities.Get<UnitIDComponent>(victim).id, hit with { direction = -hit.direction });
            hits.Clear();
        }
    }

    static void Show(Entity victim, H2R_HurtResult result)
    {
        EntityStates.SetHp(Entities, victim, HpAfter(victim, result));
        if (Entities.Has<CreatureUnitComponent>(victim)) HurtRule.ShowDamage(Entities, victim, result.FinalDamage);
        else if (victim == Units.GetLocalPlayer()) Suffer(victim, result);
        else if (result.FinalDamage > 0 && Entities.Has<PlayerSpineComponent>(victim))
            Entities.Get<PlayerSpineComponent>(victim).injured = true;
    }

    /// <summary>The potion that this player drank while the blow was on its way is not in the host's count yet.</summary>
    static float HpAfter(Entity victim, H2R_HurtResult result) => victim != Units.GetLocalPlayer() || result.IsDead
        ? result.VictimHpAfter
        : MathF.Max(result.VictimHpAfter, Entities.Get<PlayerInfomationComponent>(victim).hp - result.FinalDamage);

    static void Suffer(Entity player, H2R_HurtResult result)
    {
        if (Entities.Has<UnitDieComponent>(player)) return;
        var hit = new UnitBeAttackBufferData
        {
            damageType = (DamageType)result.DamageType,
            force = result.Force,
            stunTime = result.StunTime,
            direction = -result.Direction,
        };
        World.GetSystem<PlayerControllerSystem>().Reel(player, hit, isWounded: result.FinalDamage > 0);
    }

    /// <param name="hit">With the direction in which it drives the victim.</param>
    void TellHost(uint victimId, in UnitBeAttackBufferData hit) => Room.SendToHost(new C2H_HurtData(
        hit.attackerUnitId, victimId, (byte)hit.damageType, (byte)hit.deathCause, hit.damage, hit.force, hit.stunTime,
        hit.direction));
}
