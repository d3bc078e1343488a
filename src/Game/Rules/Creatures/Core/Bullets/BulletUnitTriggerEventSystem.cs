using Thornveil.Network;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>Turns what a bullet touches into a blow, settles the duels of bullets, and ends those that burst.</summary>
[In<ContactGroup>, After<CollectUnitTriggerEventSystem>]
public sealed class BulletUnitTriggerEventSystem : EntitySystem
{
    [Gate]
    readonly Query bullets = new Query()
        .All<BulletInfomationComponent, UnitInitedComponent, UnitTriggerEventBufferData, UnitColliderStatusComponent>()
        .None<UnitDestroyComponent>();

    /// <summary>A host settles the bullets of his guests too.</summary>
    protected override void OnUpdate()
    {
        foreach (var bullet in bullets)
            if ((IsLocal(bullet) || NetGameManager.HasAuthority) && !IsStuck(bullet)) Settle(bullet);
    }

    void Settle(Entity bullet)
    {
        var info = Entities.Get<BulletInfomationComponent>(bullet);
        var shot = Entities.Get<BulletUnitComponent>(bullet);
        bool hasArea = info.attackRect.X != 0, isPlayers = Entities.Has<PlayerUnitComponent>(shot.creatorEntity);
        bool hasStruck = false, ends = false;

        foreach (var touch in Entities.GetList<UnitTriggerEventBufferData>(bullet))
        {
            var other = touch.otherEntity;
            if (!touch.IsTouching || !IsDecidedHere(other, isPlayers)) continue;
            if (Entities.TryGet(other, out BulletInfomationComponent rival))
            {
                bool isDuel = info.collideDestroy && rival.collideDestroy
                    && Entities.Get<BulletUnitComponent>(other).creatorUnitId != shot.creatorUnitId;
                if (!isDuel) continue;

                // Written later, so that the rival still meets its full strength.
                if (info.hp > rival.hp)
                {
                    Commands.Set(bullet, info with { hp = info.hp - rival.hp });
                    continue;
                }

                if (hasArea && !hasStruck) Strike(bullet, info, Entity.None, wearsWeapon: false);
                hasStruck = true;
                ends = true;
                continue;
            }

            if (!MayHit(bullet, shot, other)) continue;
            ends |= info.collideDestroy;
            ref var timers = ref Entities.Get<BulletTimerComponent>(bullet);
            if (hasStruck || timers.attackTimer > 0) continue;

            bool lingers = hasArea && touch.state == UnitTriggerEventBufferData.EventType.Stay;
            Strike(bullet, info, other, wearsWeapon: isPlayers && !lingers);
            timers.attackTimer += info.attackCD;
            hasStruck = true;
        }

        bool burstsOnTile = !ends && info.collideDestroy && Entities.Get<UnitColliderStatusComponent>(bullet).colliderStatus != 0;
        if (burstsOnTile && hasArea) Strike(bullet, info, Entity.None, wearsWeapon: isPlayers);
        if (ends || burstsOnTile) Commands.Add<UnitDestroyComponent>(bullet);
    }

    /// <summary>A guest's own bullets also hit the host's creatures.</summary>
    bool IsDecidedHere(Entity other, bool byPlayer) => Entities.Has<PlayerUnitComponent>(other)
        ? !byPlayer || !NetGameManager.IsInOnlineRoom() || NetPvpSettings.AllowPvp
        : IsLocal(other) || (!NetGameManager.HasAuthority && Entities.Has<CreatureUnitComponent>(other));

    bool MayHit(Entity bullet, BulletUnitComponent shot, Entity other) =>
        Entities.Has<UnitBeAttackBufferData>(other) && !Entities.Has<UnitDisappearComponent>(other)
        && Entities.Get<UnitIDComponent>(other).id != shot.creatorUnitId
        && !UnitAllegiance.IsAllied(shot.creatorEntity, other, Entities)
        && (!Entities.Has<ArrowBulletComponent>(bullet) || IsMeant(bullet, shot.creatorEntity, other));

    /// <summary>An arrow flies past all whom its archer does not mean.</summary>
    bool IsMeant(Entity arrow, Entity archer, Entity other)
    {
        bool isPlayer = Entities.Has<PlayerUnitComponent>(other);
        bool isFoe = World.GetSystem<CreatureScene>().Find(archer) is { } me
            && (me.Target == other || me.IndexOfThreat(other) >= 0);
        return Entities.Get<BulletInfomationComponent>(arrow).targetType switch
        {
            TargetType.HaveThreat => isFoe,
            TargetType.PlayerTeam => isPlayer,
            TargetType.PlayerTeamAndHaveThreat => isPlayer || isFoe,
            TargetType.WithOutPlayer => !isPlayer,
            _ => true,
        };
    }

    bool IsLocal(Entity unit) => !Entities.Has<UnLocalUnitComponent>(unit);
    bool IsStuck(Entity bullet) => Entities.GetOrDefault<ArrowBulletComponent>(bullet).isStuck == 1;

    /// <summary>A bullet with an area strikes all who are in it; any other only whom it touched.</summary>
    void Strike(Entity bullet, BulletInfomationComponent info, Entity victim, bool wearsWeapon)
    {
        var (shooter, shooterId) = Entities.Get<BulletUnitComponent>(bullet);
        var place = Entities.Get<Position>(bullet).XY;
        var blow = new UnitAttackRectComponent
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
        };
        if (info.attackRect.X != 0) Commands.Create(blow);
        else Commands.Create(blow.OnlyOn(victim));
    }
}
