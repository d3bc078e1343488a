using Thornveil.Network;
using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>A mount in a stable heals, and stands or paces between the walls. It is free when the stable is gone.</summary>
[In<CreatureControlGroup>]
public sealed class PrisonedCreatureAISystem : EntitySystem
{
    const float HealthASecond = 1;
    const float ShareOfWalkingSpeed = 0.5f, SlowestPace = 0.5f;
    const float TurnsBeforeWall = 0.05f, ChangesOfMindASecond = 0.3f;

    /// <summary>A body at rest may lie a hair below the floor.</summary>
    const float FloorSlack = 0.01f;

    [Gate]
    readonly Query stabled = new Query().All<PrisonedInContainerComponent, CreatureUnitComponent>()
        .None<UnLocalUnitComponent, UnitDisappearComponent>();

    protected override void OnUpdate()
    {
        foreach (var creature in stabled.Snapshot())
        {
            if (World.GetSystem<CreatureScene>().Find(creature) is not { } me) continue;
            if (!Entities.GetOrDefault<MountableCreatureComponent>(creature).riderEntity.IsNone) continue;
            // No controller takes its hits here. Kept, they would all fall at once when it is let out.
            Entities.GetList<UnitBeAttackBufferData>(creature).Clear();
            Entities.Heal(creature, HealthASecond * Time.Delta);

            var (rootI, rootJ) = me.Get<PrisonedInContainerComponent>();
            var stable = CreatureContainerUtil.GetStableLimits(rootI, rootJ);
            bool stands = CreatureContainerUtil.IsStable(me.Scene.Grid[rootI, rootJ]);
            if (stands && me.Box.Bottom >= stable.Bottom - FloorSlack && me.Box.Top <= stable.Top) Pace(me, stable);
            else SetFree(me);
        }
    }

    static void SetFree(Creature me)
    {
        CreatureContainerUtil.ClearPrisoned(me.Entity, me.Entities);
        NetGameManager.Instance?.Report(
            new MountReport.Release(PlayerUnitId: 0, me.Get<UnitIDComponent>().id, me.Get<UnitKindComponent>().kind));
    }

    static void Pace(Creature me, Rect stable)
    {
        if (me.State > CreatureAIStateType.Wander) me.State = CreatureAIStateType.Wander;
        ChooseGait(me, stable);

        float pace = MathF.Max(SlowestPace, me.Row.WalkMaxVelocity * ShareOfWalkingSpeed);
        float speed = me.Figure.faceLeft ? -pace : pace;
        if (me.Figure.loopAnima != AnimationType.Walk) speed = 0;
        me.Velocity = new(speed, MathF.Min(me.Velocity.Y, 0));

        float halfWidth = me.Box.Width / 2;
        ref var place = ref me.Get<Position>().Value;
        place.X = MathF.Min(MathF.Max(place.X, stable.Left + halfWidth), stable.Right - halfWidth);
        place.Z = GameLayers.GetPrisonedPosZ(UnitIds.DepthRank(me.UnitId));
    }

    static void ChooseGait(Creature me, Rect stable)
    {
        if (me.Box.Left <= stable.Left + TurnsBeforeWall) Walk(toTheLeft: false);
        else if (me.Box.Right >= stable.Right - TurnsBeforeWall) Walk(toTheLeft: true);
        else if (me.Scene.Random.NextFloat() >= ChangesOfMindASecond * me.Delta) return;
        else if (me.Figure.loopAnima == AnimationType.Idle) Walk(toTheLeft: me.Scene.Random.NextInt(2) == 0);
        else me.Loop(AnimationType.Idle);

        void Walk(bool toTheLeft)
        {
            me.Figure.faceLeft = toTheLeft;
            me.Loop(AnimationType.Walk);
        }
    }
}
