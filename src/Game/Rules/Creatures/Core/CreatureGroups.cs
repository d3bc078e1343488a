namespace ThornveilCreatureSystem;

/// <summary>
/// Creatures weigh their threats and choose their goals, at the pace of <see cref="CreatureAIAdaptiveRateManager"/>.
/// </summary>
[In<CreatureGroup>, After<CreatureScene>]
public sealed class CreatureAIGroup : SystemGroup
{
    protected override void OnCreate() => Rate = new CreatureAIAdaptiveRateManager(Entities);
}

/// <summary>Goals become paths, at the same pace.</summary>
[In<CreatureGroup>, After<CreatureAIGroup>]
public sealed class CreaturePathSearchGroup : SystemGroup
{
    protected override void OnCreate() => Rate = new CreatureAIAdaptiveRateManager(Entities);
}

/// <summary>Creatures take their hits, strike and move: in every frame, once the world is entered.</summary>
[In<CreatureGroup>, After<CreaturePathSearchGroup>]
public sealed class CreatureControlGroup : SystemGroup
{
    protected override void OnUpdate()
    {
        if (!WorldEntryWarmupGate.Active) base.OnUpdate();
    }
}

/// <summary>Thirty passes a second while a creature is near a player, otherwise ten; never two in a frame.</summary>
public sealed class CreatureAIAdaptiveRateManager(EntityManager entities) : IGroupRate
{
    public const float NearTimestep = 1f / 30, FarTimestep = 0.1f, FarDistance = 30;
    const double Tolerance = 0.000001, ShortestStep = 0.0001;

    readonly Query players = entities.Query().All<PlayerUnitComponent, Position>().None<UnitDisappearComponent>();
    readonly Query creatures = entities.Query().All<CreatureUnitComponent, UnitInitedComponent, Position>()
        .None<UnLocalUnitComponent, UnitDisappearComponent>();

    double? lastUpdateTime;
    double nextUpdateTime;

    /// <summary>Chosen anew at each pass.</summary>
    public float Timestep { get; private set; } = NearTimestep;

    public bool TryStep(WorldTime frame, int taken, out WorldTime step)
    {
        step = default;
        if (taken > 0) return false;
        if (WorldEntryWarmupGate.Active)
        {
            Schedule(frame);
            return false;
        }

        if (frame.Elapsed + Tolerance < nextUpdateTime) return false;
        Timestep = HasNearbyCreature() ? NearTimestep : FarTimestep;
        step = new(frame.Elapsed, (float)Math.Clamp((frame.Elapsed - lastUpdateTime) ?? frame.Delta, ShortestStep, Timestep));
        Schedule(frame);
        return true;
    }

    void Schedule(WorldTime frame)
    {
        lastUpdateTime = frame.Elapsed;
        nextUpdateTime = frame.Elapsed + Timestep;
    }

    bool HasNearbyCreature()
    {
        foreach (var player in players)
        {
            var place = entities.Get<Position>(player).XY;
            foreach (var creature in creatures)
                if (Vector2.DistanceSquared(place, entities.Get<Position>(creature).XY) <= FarDistance * FarDistance) return true;
        }

        return players.IsEmpty;
    }
}
