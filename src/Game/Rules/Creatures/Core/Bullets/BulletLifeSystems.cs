using Engine.Physics;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>Turns each bullet the way it flies, and ends it when its time is up.</summary>
[In<ContactGroup>, After<BulletUnitTriggerEventSystem>]
public sealed class BulletUpdateSystem : EntitySystem
{
    const float PersistentTopazBulletMaxLifetime = 60;
    const float AtRestSq = 1e-8f;

    [Gate] readonly Query bullets = new Query().All<BulletTimerComponent, Velocity, Rotation>().None<UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        foreach (var bullet in bullets)
        {
            var velocity = Entities.Get<Velocity>(bullet).Linear;
            if (velocity.LengthSquared() > AtRestSq)
                Entities.Get<Rotation>(bullet) = new(float.RadiansToDegrees(MathF.Atan2(velocity.Y, velocity.X)));
            if (Entities.GetOrDefault<ArrowBulletComponent>(bullet).isStuck == 1) continue;
            if (Entities.Get<BulletTimerComponent>(bullet).updateTimer >= LifetimeOf(Entities.UnitIndex(bullet)))
                Commands.Add<UnitDestroyComponent>(bullet);
        }
    }

    static float LifetimeOf(int bulletId)
    {
        float seconds = ConfigManager.Instance.BulletDataMap[bulletId].LifeTime;
        if (seconds < 0) seconds = float.MaxValue;
        bool stays = bulletId == UnitPhysicSystem.PersistentTopazBulletId;
        return stays ? MathF.Min(seconds, PersistentTopazBulletMaxLifetime) : seconds;
    }
}

/// <summary>The last sound and the last sparks of a bullet.</summary>
[In<UnitLifeGroup>, After<UnitCreateSystem>, Before<UnitDestroySystem>]
public sealed class BulletDestroySystem : EntitySystem
{
    [Gate] readonly Query ending = new Query().All<BulletUnitComponent, UnitDestroyComponent, Position, Rotation>();

    protected override void OnUpdate()
    {
        foreach (var bullet in ending)
        {
            var row = ConfigManager.Instance.BulletDataMap[Entities.UnitIndex(bullet)];
            var place = Entities.Get<Position>(bullet);
            Sound3DCreateEvent.Post(Commands, row.DestroyAudio, place.XY, ref World.GetSystem<RandomSystem>().Stream);
            if (row.DestroyEffectId > 0)
                Commands.Create(new EffectCreateEvent
                {
                    effectId = row.DestroyEffectId,
                    pos = place.Value,
                    angle = Entities.Get<Rotation>(bullet).Degrees,
                });
        }
    }
}
