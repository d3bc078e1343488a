using Thornveil.Network;

namespace ThornveilCreatureSystem;

/// <summary>A dying fire or ice slime heats or chills everybody near it, most where it lies.</summary>
public static class SlimeExplosion
{
    public const float ExplosionRadius = 3;

    /// <summary>The change at the centre, and also the temperature beyond which it takes nobody.</summary>
    public const float BaseTemperatureDelta = 40;

    const float ShareAtTheRim = 0.2f;

    public static void Heat(Creature me) => Explode(me, sign: 1);
    public static void Chill(Creature me) => Explode(me, sign: -1);

    static void Explode(Creature me, int sign)
    {
        if (!NetGameManager.HasAuthority) return;
        var units = me.Entities.Query().All<TemperatureComponent, Position>()
            .None<UnitDisappearComponent, UnitDestroyComponent>();
        foreach (var unit in units)
        {
            float distance = me.DistanceTo(unit);
            if (distance > ExplosionRadius) continue;
            float change = BaseTemperatureDelta * float.Lerp(1, ShareAtTheRim, distance / ExplosionRadius);
            ref var body = ref me.Entities.Get<TemperatureComponent>(unit);

            // Whoever is hotter than that already is not cooled by fire, nor is the frozen warmed by ice.
            float leftToGo = MathF.Max(0, BaseTemperatureDelta - sign * body.temperature);
            body.temperature += sign * MathF.Min(change, leftToGo);
        }
    }
}
