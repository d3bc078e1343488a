using Engine.Physics;
using Thornveil.Network;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>Turns what a bullet touches into a blow, settles the duels of bullets, and ends those that burst.</summary>
[In<ContactGroup>, After<CollectUnitTriggerEventSystem>]
public sealed class BulletUnitTriggerEventSystem : EntitySystem
{
    /// <summary>In tiles a second. What water has slowed to less counts as at rest, though it never stops altogether.</summary>
    const float Crawl = 0.1f;

    /// <param name="Place">Where the blow comes from.</param>
    /// <param name="Lasts">The bullet does not burst, and touched the victim in the frame before too.</param>
    readonly record struct Meeting(Entity Victim, Vector2 Place, bool Lasts);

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
        bool isPlayers = Entities.Has<PlayerUnitComponent>(shot.creatorEntity);

        var met = FirstMet(bullet, info, shot, isPlayers);
        if (met is { } hit) StrikeInTurn(bullet, info, shot, hit, isPlayers);
        if (!info.collideDestroy) return;

        // It ends where it met somebody, though it may have flown on since; else where a stronger bullet or a tile stops it.
        if (met is { } last) Entities.PlaceUnit(bullet, last.Place);
        else
        {
            bool losesDuel = IsLocal(bullet) && LosesDuel(bullet, shot);
            if (!losesDuel && !IsStopped(bullet)) return;
            if (HasArea(info))
                Strike(info, shot, Entities.Get<Position>(bullet).XY, Entity.None, wearsWeapon: isPlayers && !losesDuel);
        }
        Commands.Add<UnitDestroyComponent>(bullet);
    }

    void StrikeInTurn(Entity bullet, in BulletInfomationComponent info, BulletUnitComponent shot, Meeting met, bool isPlayers)
    {
        ref float untilNext = ref Entities.Get<BulletTimerComponent>(bullet).attackTimer;
        if (untilNext > 0) return;
        untilNext += info.attackCD;
        Strike(info, shot, met.Place, met.Victim, wearsWeapon: isPlayers && !(HasArea(info) && met.Lasts));
    }

    /// <summary>The first on its way whom it may hit.</summary>
    Meeting? FirstMet(Entity bullet, in BulletInfomationComponent info, BulletUnitComponent shot, bool isPlayers)
    {
        var flown = Entities.Get<BulletSweepComponent>(bullet);
        var way = flown.Way;
        var body = Entities.UnitBox(bullet);
        var heading = Velocity.Along(Entities.Get<Rotation>(bullet).Degrees, 1).Linear;
        var front = StrikesAllAround(bullet, info) ? default : heading;
        bool bursts = info.collideDestroy, flies = Entities.Get<Velocity>(bullet).Linear.Length() > Crawl;
        float nearest = float.PositiveInfinity;
        Meeting? first = null;

        foreach (var touch in Entities.GetList<UnitTriggerEventBufferData>(bullet))
        {
            var other = touch.otherEntity;
            if (!touch.IsTouching || !IsDecidedHere(other, isPlayers) || !MayHit(bullet, shot, other)) continue;
            if (LineOfFire.IsBeside(shot.creatorEntity, other, way.From, front, Entities)) continue;
            var target = Entities.UnitBox(other);
            float distance = flown.DistanceTo(target, body) ?? flown.DistanceBeside(target.Center, heading);

            // What bursts does so on him or beside him. At the mere edge of its area he might be out of it when the blow falls.
            bool isStillComing = distance > way.Length;
            if (distance >= nearest || (isStillComing && bursts && flies)) continue;

            bool lasts = !bursts && touch.state == UnitTriggerEventBufferData.EventType.Stay;
            first = new(other, lasts || isStillComing ? way.To : way.At(distance), lasts);
            nearest = distance;
        }
        return first;
    }

    /// <summary>Whirlwinds and steered flames do so, and what has come to rest on a tile. Anything else has a front.</summary>
    bool StrikesAllAround(Entity bullet, in BulletInfomationComponent info) =>
        !info.collideDestroy && (HasArea(info) || IsStopped(bullet));

    /// <summary>
    /// Of two that burst when they meet, the stronger flies on weakened; copies take no part. Both pay at once: the loser, who
    /// is still there in the next frame, then has nothing left to weaken anybody with.
    /// </summary>
    bool LosesDuel(Entity bullet, BulletUnitComponent shot)
    {
        ref float strength = ref Entities.Get<BulletInfomationComponent>(bullet).hp;
        foreach (var touch in Entities.GetList<UnitTriggerEventBufferData>(bullet))
        {
            var other = touch.otherEntity;
            bool isDuel = touch.IsTouching && IsLocal(other)
                && Entities.GetOrDefault<BulletInfomationComponent>(other).collideDestroy
                && Entities.Get<BulletUnitComponent>(other).creatorUnitId != shot.creatorUnitId;
            if (!isDuel) continue;

            ref float rival = ref Entities.Get<BulletInfomationComponent>(other).hp;
            float price = MathF.Min(strength, rival);
            strength -= price;
            rival -= price;
        }
        return strength <= 0;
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

    /// <summary>An arrow flies past everybody whom its archer does not mean to hit.</summary>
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

    static bool HasArea(in BulletInfomationComponent info) => info.attackRect.X != 0;
    bool IsStopped(Entity bullet) => Entities.Get<UnitColliderStatusComponent>(bullet).colliderStatus != 0;
    bool IsLocal(Entity unit) => !Entities.Has<UnLocalUnitComponent>(unit);
    bool IsStuck(Entity bullet) => Entities.GetOrDefault<ArrowBulletComponent>(bullet).isStuck == 1;

    /// <summary>A bullet with an area strikes all who are in it; any other only whom it touched.</summary>
    void Strike(in BulletInfomationComponent info, BulletUnitComponent shot, Vector2 place, Entity victim, bool wearsWeapon)
    {
        var blow = new UnitAttackRectComponent
        {
            attackerUnitId = shot.creatorUnitId,
            attackerEntity = shot.creatorEntity,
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
        if (HasArea(info)) Commands.Create(blow);
        else Commands.Create(blow.OnlyOn(victim));
    }
}
