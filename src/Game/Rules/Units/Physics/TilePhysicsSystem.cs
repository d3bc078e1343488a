using Engine.Physics;
using ThornveilTileSystem;

namespace ThornveilUnitSystem;

/// <summary>What the physics of items has in common with that of the other units: liquids, ground and landings.</summary>
public abstract class TilePhysicsSystem : TileSystem
{
    private protected readonly record struct Splash(int EffectId, int SoundId);

    private protected sealed record Liquid(float Damping, Splash Small, Splash Middle, Splash Large);

    private protected static readonly Liquid Water = new(Damping: 20, new(300, 189), new(301, 188), new(302, 187));
    private protected static readonly Liquid Lava = new(Damping: 40, new(303, 185), new(304, 184), new(305, 183));

    float Now => (float)Time.Elapsed;

    /// <summary>The units that this peer moves, and that nothing holds.</summary>
    protected static Query FreeUnits() => new Query()
        .All<UnitIDComponent, UnitColliderStatusComponent, UnitLastPosCpt>()
        .All<Position, Velocity, Damping, Collider>()
        .None<UnLocalUnitComponent, UnitBeGrabComponent>();

    /// <summary>
    /// Tiles push a unit out of themselves, but never into the next rock: from there it would be pushed on, a tile a step,
    /// through the whole mountain. Nor over the edge of the world. Such a step is taken back, but not a walk to where it already
    /// sticks out: that is the way out of fallen sand.
    /// </summary>
    private protected void StayIfPushedIntoRock(Entity unit, ref TileBody body)
    {
        if (body.Blocked == Sides.None || !(body.IsBuried || body.IsBesideTheWorld)) return;

        ref var velocity = ref Entities.Get<Velocity>(unit).Linear;
        var undone = body.IsBlocked(Sides.Left | Sides.Right) ? velocity : velocity with { X = 0 };
        var stay = Entities.Get<Position>(unit).XY - undone * Time.Delta;
        body = new(body.Grid, stay, Entities.Get<Collider>(unit).Bounds) { Blocked = body.Blocked };
        velocity -= undone;
    }

    /// <summary>A side that runs into a wall keeps its speed; floor and ceiling take it away.</summary>
    private protected static void StopAtFloorAndCeiling(in TileBody body, ref Vector2 velocity)
    {
        if (body.IsBlocked(velocity.Y < 0 ? Sides.Bottom : Sides.Top)) velocity.Y = 0;
    }

    /// <summary>Keeps the liquid components in step with the box. They change with the next frame.</summary>
    private protected void Wet(Entity unit, Immersion water, Immersion lava, bool canFloat)
    {
        Follow<CanFloatCpt>(unit, canFloat || water.CanFloat || lava.CanFloat);
        Wet<UnitOnWaterComponent, UnitInWaterComponent, UnitUnderWaterComponent, UnitExitUnderWaterComponent>(
            unit, Water, water, new(Now), new(Now), new(Now));
        Wet<UnitOnLavaComponent, UnitInLavaComponent, UnitUnderLavaComponent, UnitExitUnderLavaComponent>(
            unit, Lava, lava, new(Now), new(Now), new(Now));
    }

    /// <summary>Writes the outcome of the step to the unit; true when it has just landed.</summary>
    private protected bool Settle(Entity unit, in TileBody body)
    {
        ref var position = ref Entities.Get<Position>(unit);
        Entities.Get<UnitLastPosCpt>(unit).value = position.XY;
        position.XY = body.Position;
        if (!body.Cactus.IsNone) Commands.Add(unit, new UnitEnterCactusBlock(body.Cactus, Now));

        ref var status = ref Entities.Get<UnitColliderStatusComponent>(unit);
        status.SetStatus(
            body.IsBlocked(Sides.Top), body.IsBlocked(Sides.Bottom), body.IsBlocked(Sides.Left), body.IsBlocked(Sides.Right));
        return status.JustLanded;
    }

    private protected void BrakeOnGround(in TileBody body, ref Vector2 velocity)
    {
        if (body.IsBlocked(Sides.Bottom) && velocity.Y == 0)
            velocity.X = Scalar.MoveTowards(velocity.X, 0, ConfigManager.UNIT_DRAG_ON_GROUND * Time.Delta);
    }

    protected void ReportHardLanding(Entity unit, float impact)
    {
        if (impact < ConfigManager.FALL_THRESHOLD_VALUE && !Entities.Has<UnitFallResultComponent>(unit))
            Commands.Add(unit, new UnitFallResultComponent(impact));
    }

    void Wet<TOn, TIn, TUnder, TSurfaced>(Entity unit, Liquid liquid, Immersion immersion, TOn on, TIn @in, TUnder under)
        where TOn : struct, IComponent
        where TIn : struct, IComponent
        where TUnder : struct, IComponent
        where TSurfaced : struct, IComponent
    {
        if (Follow(unit, immersion.Touches, on) && immersion.Touches)
            MakeSplash(Entities.Get<Position>(unit).Value, Entities.Get<Velocity>(unit).Linear.Y, liquid);
        if (Follow(unit, immersion.IsIn, @in)) Entities.Get<Damping>(unit).Linear = immersion.IsIn ? liquid.Damping : 0;
        bool hasDivedOrSurfaced = Follow(unit, immersion.IsUnder, under);
        Follow<TSurfaced>(unit, hasDivedOrSurfaced && !immersion.IsUnder);
    }

    /// <summary>Asks for the component to come or go as the condition says; true when that is a change.</summary>
    bool Follow<T>(Entity unit, bool condition, in T component = default) where T : struct, IComponent
    {
        if (condition == Entities.Has<T>(unit)) return false;
        if (condition) Commands.Add(unit, component);
        else Commands.Remove<T>(unit);
        return true;
    }

    private protected void MakeSplash(Vector3 place, float velocityY, Liquid liquid)
    {
        var (effectId, soundId) = velocityY switch
        {
            < ConfigManager.UNIT_CREATE_LIQUID_SPLASH_LARGE => liquid.Large,
            < ConfigManager.UNIT_CREATE_LIQUID_SPLASH_MIDDLE => liquid.Middle,
            < ConfigManager.UNIT_CREATE_LIQUID_SPLASH_SMALL => liquid.Small,
            _ => default,
        };
        EffectCreateEvent.Post(Commands, effectId, place);
        Sound3DCreateEvent.PostUnvaried(Commands, soundId, new(place.X, place.Y));
    }
}
