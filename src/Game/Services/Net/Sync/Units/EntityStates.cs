using Engine.Physics;
using ThornveilBuffSystem;
using ThornveilCreatureSystem;
using static Thornveil.Network.Sanitizer;

namespace Thornveil.Network;

/// <summary>From a unit to its row in a tick, and from a row to the unit's copy in another game.</summary>
public static class EntityStates
{
    public const float MinHpChange = 0.001f;

    const float PlayerCatchedByMonsterSyncTime = 2;
    const uint Stun = (uint)BuffId.Stun;
    const byte NetPointingFlag = 1, NetAimingFlag = 2, NetReloadingFlag = 4;

    /// <summary>
    /// An onion monster's hook travels like an archer's aim, and whoever hangs on it like what a player holds. Other versions
    /// read neither.
    /// </summary>
    const byte HookOutFlag = 1;

    /// <summary>A player's last bite and swing are taken with it, so that they are told once.</summary>
    public static EntityState Take(EntityManager entities, Entity unit)
    {
        var state = new EntityState(
            entities.Get<UnitIDComponent>(unit).id, entities.Get<Position>(unit).XY, entities.GetOrDefault<Velocity>(unit).Linear,
            LoopAnima: 0, ActAnima: 0)
        {
            BodyTemperature = entities.GetOrDefault<TemperatureComponent>(unit).temperature,
            CatchedByMonsterTimer = entities.Has<UnitBeGrabComponent>(unit) ? PlayerCatchedByMonsterSyncTime : 0,
        };
        if (entities.Has<CreatureSpineComponent>(unit)) TakeCreature(entities, unit, ref state);
        else if (entities.Has<PlayerSpineComponent>(unit)) TakePlayer(entities, unit, ref state);
        if (entities.Has<BuffBurnCpt>(unit)) state.Flags |= StateFlags.Burning;
        if (entities.Has<BuffFrostCpt>(unit)) state.Flags |= StateFlags.Freezing;
        if (entities.HasBuff(unit, Stun)) state.Flags |= StateFlags.SeesStars;
        return state;
    }

    public static void Show(EntityManager entities, Entity unit, in EntityState state)
    {
        NetRemoteTransformLerpSystem.Aim(entities, unit, state.Place, state.Velocity);
        if (entities.Has<TemperatureComponent>(unit))
            entities.Get<TemperatureComponent>(unit).temperature = state.BodyTemperature;
        if (entities.Has<CreatureSpineComponent>(unit)) ShowCreature(entities, unit, state);
        else if (entities.Has<PlayerSpineComponent>(unit)) ShowPlayer(ref entities.Get<PlayerSpineComponent>(unit), state);
        entities.Mark<BuffBurnCpt>(unit, state.Is(StateFlags.Burning));
        entities.Mark<BuffFrostCpt>(unit, state.Is(StateFlags.Freezing));
        ShowStars(entities, unit, state.Is(StateFlags.SeesStars));
        if (state.Is(StateFlags.HasHp)) SetHp(entities, unit, state.Hp);
    }

    /// <summary>The host's word on a player or a creature.</summary>
    public static void SetHp(EntityManager entities, Entity unit, float hp)
    {
        if (entities.Has<PlayerInfomationComponent>(unit)) entities.Get<PlayerInfomationComponent>(unit).hp = hp;
        if (!entities.TryGet(unit, out CreatureInfomationComponent life)) return;

        entities.Get<CreatureInfomationComponent>(unit).hp = hp;
        if (hp < life.hp - MinHpChange) entities.Get<CreatureSpineComponent>(unit).injured = true;
        if (hp <= 0 && !entities.Has<UnitDisappearComponent>(unit) && !entities.Has<FortressGuardianComponent>(unit))
            CreatureInfomationSystem.BeginToFade(entities, unit);
        if (Math.Abs(hp - life.hp) > MinHpChange && !entities.Has<UnitHpBarCreateComponent>(unit))
            entities.Add(unit, new UnitHpBarCreateComponent(life.hp));
    }

    /// <summary>They belong to the buff, which lasts here for as long as it does in the game of the unit.</summary>
    static void ShowStars(EntityManager entities, Entity unit, bool isStunned)
    {
        if (isStunned == entities.HasBuff(unit, Stun)) return;
        var world = World.Default!;
        if (isStunned)
            world.GetSystem<BuffCreateSystem>().AddBuffToUnit(unit, Stun, level: 1, BuffGrantSystem.Permanent, local: false);
        else world.GetSystem<BuffDestroySystem>().AddBuffToUnit(unit, Stun, local: false);
    }

    static StateFlags Bearing(bool faceLeft, bool injured) =>
        (faceLeft ? StateFlags.FaceLeft : 0) | (injured ? StateFlags.Injured : 0);

    static void TakeCreature(EntityManager entities, Entity creature, ref EntityState state)
    {
        var figure = entities.Get<CreatureSpineComponent>(creature);
        state.LoopAnima = (byte)figure.loopAnima;
        state.ActAnima = (byte)figure.actAnima;
        state.Flags = Bearing(figure.faceLeft, figure.injured);
        state.Hp = entities.Get<CreatureInfomationComponent>(creature).hp;
        if (entities.TryGet(creature, out OnionMonsterHookAttackComponent hook))
        {
            var victim = OnionHook.VictimOf(entities, creature);
            state.ArmAction = HookOutFlag;
            state.TouchWorld = hook.hookPos;
            state.Hands = new() { ThrowHoldItemId = (int)entities.GetOrDefault<UnitIDComponent>(victim).id };
        }

        if (!entities.TryGet(creature, out SkeletonArcherUnitComponent archer)) return;

        state.ArmAction = (byte)(archer.isPointingAtTarget * NetPointingFlag | archer.isAiming * NetAimingFlag
            | archer.isReloading * NetReloadingFlag);
        state.TouchWorld = new(archer.aimTargetX, archer.aimTargetY);
    }

    static void ShowCreature(EntityManager entities, Entity creature, in EntityState state)
    {
        ref var figure = ref entities.Get<CreatureSpineComponent>(creature);
        figure.loopAnima = Known((CreatureFigure.AnimationType)state.LoopAnima);
        figure.actAnima = Known((CreatureFigure.AnimationType)state.ActAnima);
        figure.faceLeft = state.Is(StateFlags.FaceLeft);
        figure.injured |= state.Is(StateFlags.Injured);
        if (entities.Has<OnionMonsterUnitComponent>(creature)) ShowHook(entities, creature, state);
        if (!entities.Has<SkeletonArcherUnitComponent>(creature)) return;

        ref var archer = ref entities.Get<SkeletonArcherUnitComponent>(creature);
        archer.isPointingAtTarget = Convert.ToByte((state.ArmAction & NetPointingFlag) != 0);
        archer.isAiming = Convert.ToByte((state.ArmAction & NetAimingFlag) != 0);
        archer.isReloading = Convert.ToByte((state.ArmAction & NetReloadingFlag) != 0);
        archer.aimTargetX = state.TouchWorld.X;
        archer.aimTargetY = state.TouchWorld.Y;
    }

    static void ShowHook(EntityManager entities, Entity onion, in EntityState state)
    {
        if ((state.ArmAction & HookOutFlag) == 0) entities.Remove<OnionMonsterHookAttackComponent>(onion);
        else OnionHook.Mirror(
            entities, onion, NearTheWorld(state.TouchWorld), UnitManager.Instance.GetEntity((uint)state.Hands.ThrowHoldItemId));
    }

    static void TakePlayer(EntityManager entities, Entity player, ref EntityState state)
    {
        ref var figure = ref entities.Get<PlayerSpineComponent>(player);
        state.LoopAnima = (byte)figure.loopAnima;
        state.ActAnima = (byte)figure.actAnima;
        state.ArmAction = (byte)(entities.Remove<UntoldSwing>(player) ? ArmAction.attack : figure.curArmAction);
        state.TouchWorld = figure.touchWorldPos ?? EntityState.Nowhere;
        state.Flags = Bearing(figure.faceLeft, figure.injured);
        state.Hp = entities.Get<PlayerInfomationComponent>(player).hp;
        state.Hands = new(
            entities.Get<PlayerTimerComponent>(player).attackTimer > 0, figure.netBackHandAnimation, figure.netEatPulseForRelay,
            figure.netThrowHoldItemId, figure.netDigMode, figure.netDigTileI, figure.netDigTileJ, figure.netDigTileType,
            figure.netDigTileState, figure.netDigProgress01);
        figure.netEatPulseForRelay = 0;

        if (entities.TryGet(player, out PlayerNetMountPersistComponent ride))
        {
            state.Flags |= StateFlags.Riding;
            state.MountCreatureKind = ride.mountKind;
            state.MountSaddleId = ride.saddleId;
        }
        else if (!figure.mountEntity.IsNone)
        {
            var mount = entities.GetOrDefault<MountableCreatureComponent>(figure.mountEntity);
            state.Flags |= StateFlags.Riding;
            state.MountCreatureKind = entities.GetOrDefault<UnitKindComponent>(figure.mountEntity).kind;
            state.MountSaddleId = mount.isSaddled != 0 ? mount.saddleId : 0;
        }
    }

    /// <summary>Except for a wound: the outcome of the hit has told of it, and the player's own word of it comes late.</summary>
    static void ShowPlayer(ref PlayerSpineComponent figure, in EntityState state)
    {
        figure.loopAnima = Known((PlayerFigure.AnimationType)state.LoopAnima);
        figure.actAnima = Known((PlayerFigure.AnimationType)state.ActAnima);
        figure.preArmAction = figure.curArmAction;
        figure.curArmAction = Known((ArmAction)state.ArmAction);
        figure.touchWorldPos = state.TouchWorld == EntityState.Nowhere ? null : state.TouchWorld;
        figure.faceLeft = state.Is(StateFlags.FaceLeft);

        var hands = state.Hands;
        figure.netBackHandAnimation = (byte)Known((PlayerFigure.AnimationType)hands.BackHandAnimation);
        figure.netThrowHoldItemId = hands.ThrowHoldItemId;
        figure.netDigMode = hands.DigNetMode;
        figure.netDigTileI = hands.DigTileI;
        figure.netDigTileJ = hands.DigTileJ;
        figure.netDigTileType = hands.DigTileType;
        figure.netDigTileState = hands.DigTileState;
        figure.netDigProgress01 = Math.Clamp(hands.DigProgress01, 0, 1);
        if (hands.EatPulseItemId != 0) figure.netEatPulseForRelay = hands.EatPulseItemId;
    }
}
