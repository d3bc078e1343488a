using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

// Parts for effects that are put together from several objects. The game has none: each of its effects is one file.

/// <summary>Takes its object away after a set time, or else when its effects are over; and may mirror it at random.</summary>
public sealed class FXUtils : Behaviour
{
    public bool flipX, flipY;

    /// <summary>Seconds. The fallback is for an object without effects; the delay comes on top of any life.</summary>
    public float lifeTimeOverride = -1, fallbackLifeTime = 2, autoDestroyDelay;

    float age, overdue;

    protected override void OnStart() => Object.LocalScale *= new Vector2(Sign(flipX), Sign(flipY));

    protected override void OnEnable() => age = overdue = 0;

    protected override void OnUpdate()
    {
        age += Clock.Delta;
        if (!IsOver()) return;
        overdue += Clock.Delta;
        if (overdue >= autoDestroyDelay) Object.Destroy();
    }

    bool IsOver()
    {
        if (lifeTimeOverride > 0) return age >= lifeTimeOverride;
        var effects = Object.AllInChildren<EffectRenderer>();
        return effects.Any() ? effects.All(effect => effect.Playing.IsOver) : age >= fallbackLifeTime;
    }

    static float Sign(bool mayFlip) => mayFlip && Chance.Shared.NextInt(2) == 0 ? -1 : 1;
}

/// <summary>The pictures below its object fly apart, spinning, and fade when their time is up.</summary>
public sealed class FXDebris : Behaviour
{
    const float FadingTime = 1;

    public float lifeTime = 5, speedMin = 50, speedMax = 100;

    /// <summary>Degrees a second, either way; and degrees by which a piece strays from flying straight out.</summary>
    public float angularSpeedMin = 5, angularSpeedMax = 10, angleShiftingMax = 20;

    readonly List<(SpriteRenderer Picture, Vector2 Speed, float Spin)> pieces = [];
    float lifeTimer;

    protected override void OnStart()
    {
        ref var random = ref Chance.Shared;
        foreach (var picture in Object.AllInChildren<SpriteRenderer>())
        {
            var place = picture.Object.LocalPosition;
            float stray = float.DegreesToRadians(random.NextFloat(-angleShiftingMax, angleShiftingMax));
            var (sin, cos) = MathF.SinCos(MathF.Atan2(place.Y, place.X) + stray);
            float spin = random.NextFloat(angularSpeedMin, angularSpeedMax) * (random.NextInt(2) == 0 ? -1 : 1);
            pieces.Add((picture, new Vector2(cos, sin) * random.NextFloat(speedMin, speedMax), spin));
        }
    }

    protected override void OnUpdate()
    {
        lifeTimer += Clock.Delta;
        float opacity = Scalar.InverseLerp(lifeTime + FadingTime, lifeTime, lifeTimer);
        foreach (var (picture, speed, spin) in pieces)
        {
            picture.Object.LocalPosition += new Vector3(speed * Clock.Delta, 0);
            picture.Object.LocalRotation += spin * Clock.Delta;
            picture.Color = picture.Color.WithAlpha(opacity);
        }
        if (opacity == 0) Object.Destroy();
    }
}

/// <summary>A glowing layer and flying chips, switched together.</summary>
public sealed class VFXPlayerDigging(Material layer, EffectRenderer chips) : Behaviour
{
    public void OnDig(bool isDig)
    {
        layer.Values.Set("_Strength", isDig ? 1 : 0);
        if (isDig) chips.Play();
        else chips.Stop();
    }
}

public static class VfxTweenExtension
{
    /// <summary>Moves a named value of the effect over time. Null when it has none of that name.</summary>
    public static Tween? DOFloat(this EffectRenderer target, float endValue, string property, float duration)
    {
        if (target.Playing.NumberOf(property) is { } start)
            return Tween.To(start, endValue, duration, value => target.Playing.Set(property, value)).BoundTo(target);
        Log.WarningOnce($"The effect {target.Effect.Name} has no value {property}.");
        return null;
    }
}
