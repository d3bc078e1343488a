using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>Turns what a bullet touches into a blow, and ends the bullets that burst.</summary>
[In<ContactGroup>, After<CollectUnitTriggerEventSystem>]
public sealed class BulletUnitTriggerEventSystem : EntitySystem
{
    [Gate]
    readonly Query bullets = new Query()
        .All<BulletInfomationComponent, UnitInitedComponent, UnitTriggerEventBufferData, UnitColliderStatusComponent>()
        .None<UnitDestroyComponent, UnLocalUnitComponent>();

    protected override void OnUpdate()
    {
        foreach (var bullet in bullets)
        {
            var info = Entities.Get<BulletInfomationComponent>(bullet);
            var victim = FirstVictim(bullet);
            bool hitsTile = info.collideDestroy && Entities.Get<UnitColliderStatusComponent>(bullet).colliderStatus != 0;

            ref var timers = ref Entities.Get<BulletTimerComponent>(bullet);
            if (!victim.IsNone && timers.attackTimer <= 0)
            {
                timers.attackTimer += info.attackCD;
                Strike(bullet, info, victim);
            }
            else if (victim.IsNone && hitsTile && info.attackRect.X != 0) Strike(bullet, info, Entity.None);

            if (hitsTile || (info.collideDestroy && !victim.IsNone)) Commands.Add<UnitDestroyComponent>(bullet);
        }
    }

    Entity FirstVictim(Entity bullet)
    {
        var shooter = Entities.Get<BulletUnitComponent>(bullet).creatorEntity;
        foreach (var touch in Entities.GetList<UnitTriggerEventBufferData>(bullet))
            if (touch is { IsTouching: true, otherEntity: var other } && other != shooter
                && Entities.Has<UnitBeAttackBufferData>(other) && !Entities.Has<UnitDisappearComponent>(other)
                && !UnitAllegiance.IsFriendly(shooter, other, Entities))
                return other;
        return Entity.None;
    }

    /// <summary>A bullet with an area strikes all who are in it; any other only whom it touched.</summary>
    void Strike(Entity bullet, BulletInfomationComponent info, Entity victim)
    {
        var (shooter, shooterId) = Entities.Get<BulletUnitComponent>(bullet);
        var place = Entities.Get<Position>(bullet).XY;
        var wearsWeapon = Entities.Has<PlayerUnitComponent>(shooter);
        if (info.attackRect.X != 0)
            Commands.Create(new UnitAttackRectComponent
            {
                attackerUnitId = shooterId,
                attackerEntity = shooter,
                damageType = info.damageType,
                damage = info.damage,
                force = info.force,
                stunTime = info.stunTime,
                destoryEntityAfterAttack = true,
                useWeapon = wearsWeapon,
                targetType = info.targetType,
                attackRect = Rect.FromCenter(place, info.attackRect),
                attackRectPivot = place,
            });
        else
            Commands.Create(new UnitAttackTargetArrayComponent
            {
                attackerUnitId = shooterId,
                attackerEntity = shooter,
                damageType = info.damageType,
                damage = info.damage,
                force = info.force,
                stunTime = info.stunTime,
                destoryEntityAfterAttack = true,
                useWeapon = wearsWeapon,
                position = place,
                targetArray = [victim],
            });
    }
}
