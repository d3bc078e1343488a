using Engine.Physics;

namespace ThornveilCreatureSystem;

/// <summary>Keep one in a static field: those are made while a world loads, a lambda in a call at its first use.</summary>
public delegate bool UnitPredicate(Creature me, Entity unit);

// Whom a creature minds, and how it hurts them.
public readonly partial record struct Creature
{
    /// <summary>What a first blow, or the sight of prey, is worth.</summary>
    public const float FreshThreat = 1000;

    public EntityList<CreatureThreatData> Threats => Entities.GetList<CreatureThreatData>(Entity);
    public Entity Target => Get<CreatureTargetComponent>().entity;
    public Vector2? TargetPlace => PlaceOf(Target);

    /// <summary>Null without a target or when it is gone; then nothing touches it, and nothing is aimed at it.</summary>
    public Rect? TargetBox => BoxOf(Target);

    public bool TouchesTarget => TargetBox is { } target && Box.Touches(target);

    /// <summary>The box of a target that it wants to fight at close quarters.</summary>
    public Rect? Prey =>
        State == CreatureAIStateType.PositiveAttack && Species.Attack is { ClosesIn: true } ? TargetBox : null;

    /// <summary>Another step would only take it past him, and back.</summary>
    public bool IsAtItsPrey => Prey is { } prey && Species.Attack!.ContactBox(this).Touches(prey);

    public float Damage => Row.Damage * (Species.Attack is { FeelsAttackFactor: false } ? 1 : Get<UnitAttackFactorCpt>().value);

    public Vector2? PlaceOf(Entity unit) => Entities.TryGet(unit, out Position position) ? position.XY : null;
    public Rect? BoxOf(Entity unit) =>
        Entities.Has<Position>(unit) && Entities.Has<Collider>(unit) ? Entities.UnitBox(unit) : null;

    /// <summary>From the middle of its body onwards, the way it faces.</summary>
    public Rect AreaAhead(Vector2 size) =>
        Rect.FromCenter(Box.Center + new Vector2(Figure.faceLeft ? -size.X / 2 : size.X / 2, 0), size);

    /// <summary>Infinite for a unit that is gone.</summary>
    public float DistanceTo(Entity unit) => PlaceOf(unit) is { } place ? Vector2.Distance(Place, place) : float.PositiveInfinity;

    /// <summary>The first of the nearest; none when nobody qualifies.</summary>
    public Entity Nearest(ReadOnlySpan<Entity> units, UnitPredicate? qualifies = null)
    {
        var nearest = Entity.None;
        float least = float.PositiveInfinity;
        foreach (var unit in units)
        {
            float distance = DistanceTo(unit);
            if (distance >= least || qualifies?.Invoke(this, unit) == false) continue;
            nearest = unit;
            least = distance;
        }

        return nearest;
    }

    public Entity NearestSeen(int creatureId) => Nearest(Scene.All(creatureId), IsInSight);

    /// <summary>A statue is neither prey nor a fright: a hunter would hover before it for ever.</summary>
    public static readonly UnitPredicate IsInSight = (me, other) =>
        me.Entities.Has<UnitInAnyPlayerPauseView>(other) && !CreatureThreatUtil.IsSpared(me.Entities, other);

    /// <summary>The unit wears the suit that this species takes for one of its own.</summary>
    public bool IsBlindTo(Entity unit) => Species.Threat.BlindTo is { } suit && Entities.HasLocalBuff(unit, suit);

    /// <summary>Its place among the threats, or -1.</summary>
    public int IndexOfThreat(Entity unit)
    {
        var threats = Threats;
        for (int index = 0; index < threats.Count; index++)
            if (threats[index].entity == unit) return index;
        return -1;
    }

    /// <summary>Makes it angrier at the unit, or with the sign -1 more afraid of it.</summary>
    public void AddThreat(Entity unit, int sign = 1)
    {
        if (IsBlindTo(unit)) return;
        int index = IndexOfThreat(unit);
        if (index >= 0) Threats[index].value += sign * Row.ThreatAdd;
        else Threats.Add(new(unit, sign * FreshThreat));
    }

    /// <summary>Forgets everybody else.</summary>
    public void MindOnly(Entity unit, float threat)
    {
        Threats.Clear();
        Threats.Add(new(unit, threat));
    }

    /// <summary>Goes for the prey alone, unless it is after it already. False while none is near enough to attack.</summary>
    public bool Hunt(Entity prey)
    {
        if (prey.IsNone || (Timers.truceTimer > 0 && !Entities.Has<PlayerUnitComponent>(prey))) return false;
        if (IndexOfThreat(prey) != 0) MindOnly(prey, FreshThreat);
        return DistanceTo(prey) <= Row.AlarmRange;
    }

    /// <summary>A blow on the target, wherever it is; it is felt in the next frame.</summary>
    /// <param name="lift">1 throws the victim up with full force.</param>
    public void StrikeTarget(float lift = 0)
    {
        if (TargetPlace is not { } victim || !Entities.Has<UnitBeAttackBufferData>(Target)) return;
        Scene.NextFrame.Append(Target, new UnitBeAttackBufferData
        {
            attackerUnitId = UnitId,
            attackerEntity = Entity,
            damage = Damage,
            force = Row.AttackForce,
            stunTime = Row.StunTime,
            direction = UnitBeAttackBufferData.Direction(victim, Place) - lift * Vector2.UnitY,
        });
    }

    /// <summary>A blow on all its targets in an area. It is felt in the next frame, and pushes them away.</summary>
    public void StrikeArea(Rect area, TargetType targets) => Add(new UnitAttackRectComponent
    {
        attackerUnitId = UnitId,
        attackerEntity = Entity,
        targetType = targets,
        damage = Damage,
        force = Row.AttackForce,
        stunTime = Row.StunTime,
        attackRect = area,
        attackRectPivot = Box.Center,
    });

    /// <summary>Fires a bullet of the table at a point. Aimed at its own muzzle it flies to the right.</summary>
    public void Shoot(BulletData bullet, Vector2 from, Vector2 at, float damage, DamageType type, TargetType targets)
    {
        float angle = float.RadiansToDegrees(MathF.Atan2(at.Y - from.Y, at.X - from.X));
        var info = BulletBlob.Of(bullet, damage, type, targets).Write();
        UnitManager.Instance.CreateLocalBullet(
            (short)UnitManager.GetUnitKind(bullet.Id), from, angle, info, Entity, UnitId, bullet.Velocity);
    }
}
