using static Thornveil.BiomeManager;

namespace ThornveilBuffSystem;

/// <summary>Bodies take on the temperature around them, and burn or freeze beyond what they can bear.</summary>
[In<BuffRootSystemGroup>, After<BuffEventSystem>]
public sealed class TemperatureSystem : EntitySystem
{
    /// <summary>Degrees a second. Across a gap wider than the second number, the gap itself is the rate.</summary>
    const float NormalDrift = 10, FastDriftAbove = 40;

    const float SnapDistance = 0.1f;

    /// <summary>Whole degrees above what the body can bear.</summary>
    const int FierceBurnFrom = 101, BurnUpTo = 1000;

    const uint NoBuff = 0, Burn = (uint)BuffId.Burn, Cold = (uint)BuffId.Cold;

    [Gate]
    readonly Query bodies = new Query().All<Position, TemperatureComponent, TemperatureResistComponent>()
        .None<UnLocalUnitComponent, UnitDisappearComponent, UnitDestroyComponent>();

    /// <summary>The temperature of the biome there, or else of the underground; null when the table has neither.</summary>
    public static float? GetAmbientTemperatureAt(Vector2 place)
    {
        int column = Round.Down(place.X);
        bool isInWorld = column >= 0 && column < TileManager.Instance.Grid.Width;
        var biome = isInWorld ? GetBiomeType(Round.Down(place.Y), column) : BiomeType.Savanna;
        var rows = ConfigManager.Instance.BiomeDataMap;
        return rows.TryGetValue((int)biome, out var row) || rows.TryGetValue((int)BiomeType.UnderGround, out row)
            ? row.Temperature
            : null;
    }

    protected override void OnUpdate()
    {
        foreach (var unit in bodies)
        {
            if (Around(unit) is not { } ambient) continue;
            ref var body = ref Entities.Get<TemperatureComponent>(unit);
            body.temperature = Drift(body.temperature, ambient);
            var (buffId, level) = Affliction(unit, body.temperature);
            Afflict(unit, ref body, buffId, level);
        }
    }

    float? Around(Entity unit)
    {
        if (Entities.Has<UnitOnLavaComponent>(unit) || Entities.Has<UnitInLavaComponent>(unit)
            || Entities.Has<UnitUnderLavaComponent>(unit)) return ConfigManager.LAVA_TEMPERATURE_VALUE;
        if (Entities.Has<UnitOnWaterComponent>(unit) || Entities.Has<UnitInWaterComponent>(unit))
            return ConfigManager.WATER_TEMPERATURE_VALUE;
        return GetAmbientTemperatureAt(Entities.Get<Position>(unit).XY);
    }

    float Drift(float temperature, float ambient)
    {
        float gap = MathF.Abs(ambient - temperature);
        float step = (gap > FastDriftAbove ? gap : NormalDrift) * Time.Delta;
        return gap <= MathF.Max(step, SnapDistance) ? ambient : temperature + MathF.CopySign(step, ambient - temperature);
    }

    (uint BuffId, int Level) Affliction(Entity unit, float temperature)
    {
        var bears = Entities.Get<TemperatureResistComponent>(unit);
        if (Entities.Has<BuffEarthBlessCpt>(unit)) return (NoBuff, 0);
        if (temperature <= bears.resistHeat) return temperature < bears.resistCold ? (Cold, 1) : (NoBuff, 0);
        return (int)(temperature - bears.resistHeat) switch
        {
            < FierceBurnFrom => (Burn, 1),
            <= BurnUpTo => (Burn, 2),
            _ => (NoBuff, 0),
        };
    }

    /// <summary>Only the buff that this system granted is ever ended by it: the fire of a spell burns on.</summary>
    void Afflict(Entity unit, ref TemperatureComponent body, uint buffId, int level)
    {
        if (body.buffId != NoBuff && body.buffId != buffId)
        {
            World.GetSystem<BuffDestroySystem>().AddBuffToUnit(unit, body.buffId);
            body = new(body.temperature, NoBuff, 0);
        }
        if (buffId == NoBuff) return;

        // A fierce burn stays fierce until it is out.
        bool suffers = buffId == Burn ? Entities.Has<BuffBurnCpt>(unit) : Entities.Has<BuffFrostCpt>(unit);
        if (suffers && level <= Math.Max(body.buffLv, 1)) return;
        body = new(body.temperature, buffId, level);
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(unit, buffId, level, BuffGrantSystem.Permanent);
    }
}
