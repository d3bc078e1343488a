using Engine.Physics;
using Thornveil.Network;
using ThornveilUnitSystem;
using static Thornveil.PlayerFigure;

namespace ThornveilPlayerSystem;

/// <summary>
/// The local player's frame: he takes his hits, regains mana and strikes. His legs are <see cref="PlayerMovementSystem"/>;
/// the handlers that come after this system work his hands. This file: hits and mana.
/// </summary>
[In<PlayerActionGroup>, After<UnitAttackCheckSystem>]
public sealed partial class PlayerControllerSystem : EntitySystem
{
    const int HurtAudioId = 118;
    const float FastestKnockBack = ConfigManager.UNIT_MAX_VELOCITY;
    const float SecondsPerManaTick = 1;

    [Gate] readonly Query players = LocalPlayer.Living();

    bool preAttackPointerDown;

    internal static bool IsStunned(EntityManager entities, Entity player) =>
        entities.Get<UnitStunCounterCpt>(player).count > 0 || entities.Get<PlayerTimerComponent>(player).beStunTimer != 0;

    internal PlayerIntent IntentOf(InputManager hub, bool faceLeft) => PlayerIntent.Of(hub, preAttackPointerDown, faceLeft);

    internal static float DamageThroughArmor(EntityManager entities, Entity player, in UnitBeAttackBufferData hit)
    {
        float defence = entities.Get<UnitDefendFactorCpt>(player).value * entities.Get<PlayerInfomationComponent>(player).def;
        return hit.damageType == DamageType.Fixed ? hit.damage : hit.damage * (1 - defence);
    }

    /// <summary>All that a hit does besides costing health. For a guest that comes with the host's word.</summary>
    internal void Reel(Entity player, in UnitBeAttackBufferData hit, bool isWounded)
    {
        ref var timers = ref Entities.Get<PlayerTimerComponent>(player);
        timers.beStunTimer = MathF.Max(timers.beStunTimer, hit.stunTime);
        ref var velocity = ref Entities.Get<Velocity>(player).Linear;
        velocity = Vector2.Clamp(velocity - hit.force * hit.direction, new(-FastestKnockBack), new(FastestKnockBack));

        if (hit.damageType != DamageType.Fixed) Commands.Create(new UseDefendEuqipmentCpt());
        if (Entities.TryGet(player, out InteractivingComponent seat)) Commands.Add<TileInteractiveEndComponent>(seat.tileEntity);
        if (!isWounded) return;

        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        var cry = Sound3DCreateEvent.Of(ConfigManager.Instance.AudioDataMap[HurtAudioId], Entities.Get<Position>(player).XY);
        if (!figure.injured) Commands.Create(cry with { playAs2D = true });
        bool isFromBehind = hit.direction.X * (figure.faceLeft ? -1 : 1) < 0;
        figure.injured = true;
        figure.actAnima = isFromBehind ? AnimationType.Injure_Back : AnimationType.Injure_Front;
    }

    protected override void OnUpdate()
    {
        if (WorldEntryWarmupGate.Active || InputManager.Instance is not { } hub) return;
        StaffLacksMana = false;
        foreach (var player in players.Snapshot())
        {
            Relax(ref Entities.Get<PlayerSpineComponent>(player));
            TakeHits(player);
            RegainMana(player);
            if (!IsStunned(Entities, player) && !Entities.Has<InteractivingComponent>(player)) Attack(player, hub);
        }
        preAttackPointerDown = hub.AttackPointerDown;
        TileBedInteractiveEvent.MaintainLocalBedHpRegen(Entities);
    }

    /// <summary>Whatever the figure shows besides its gait must be asked for anew in every frame.</summary>
    static void Relax(ref PlayerSpineComponent figure)
    {
        figure.injured = false;
        figure.actAnima = AnimationType.None;
        figure.consumeItemId = 0;
        figure.preArmAction = figure.curArmAction;
        figure.curArmAction = ArmAction.none;
        figure.touchWorldPos = null;
    }

    void TakeHits(Entity player)
    {
        var hits = Entities.GetList<UnitBeAttackBufferData>(player);
        if (hits.Count > 0 && !Entities.Has<ReviveGraceComponent>(player))
        {
            if (!NetGameManager.HasAuthority && NetGameManager.Instance is { HasWorld: true } room)
                ForwardToHost(player, hits, room);
            else if (!Entities.Has<UnitInvincibleComponent>(player)) Suffer(player, hits);
        }
        hits.Clear();
    }

    /// <summary>A guest loses no health until the host says so.</summary>
    void ForwardToHost(Entity player, EntityList<UnitBeAttackBufferData> hits, NetGameManager room)
    {
        foreach (var hit in hits)
        {
            if (hit.damage > 0) Blame(player, hit);
            room.Report(new PlayerReport.Hurt(Entities.Get<UnitIDComponent>(player).id, hit with { direction = -hit.direction }));
        }
    }

    void Suffer(Entity player, EntityList<UnitBeAttackBufferData> hits)
    {
        foreach (var hit in hits)
        {
            float damage = DamageThroughArmor(Entities, player, hit);
            ref var vitals = ref Entities.Get<PlayerInfomationComponent>(player);
            float hpBefore = vitals.hp;
            if (damage > 0 && hpBefore > 0) Blame(player, hit);
            if (damage > 0) vitals.hp = MathF.Max(0, hpBefore - damage);
            NetGameManager.Instance?.Report(new UnitReport.Struck(player, hit, damage, hpBefore));
            Reel(player, hit, isWounded: damage > 0);
        }
    }

    void Blame(Entity player, UnitBeAttackBufferData hit)
    {
        // An archer may be gone before his arrow strikes.
        short kind = Entities.TryGet(hit.attackerEntity, out UnitKindComponent attacker) ? attacker.kind : (short)-1;
        Entities.Get<PlayerLastDamageSourceComponent>(player) = new(hit.attackerUnitId, kind, hit.deathCause);
    }

    void RegainMana(Entity player)
    {
        ref var timer = ref Entities.Get<PlayerMpregenTimerCpt>(player);
        timer.mpregenTimer -= Time.Delta;
        if (timer.mpregenTimer > 0 || Entities.GetOrDefault<FlyingAlpacaRideStateCpt>(player).isFlying) return;

        ref var vitals = ref Entities.Get<PlayerInfomationComponent>(player);
        timer.mpregenTimer += SecondsPerManaTick;
        if (vitals.mp < vitals.mpMax) vitals.mp = MathF.Min(vitals.mp + ConfigManager.Instance.PlayerData.Mpregen, vitals.mpMax);
    }
}
