namespace ThornveilEffectComponent;

/// <summary>On an entity of its own: play the effect of this table row, at a point or following an entity.</summary>
public struct EffectCreateEvent : IComponent
{
    public Vector3 pos;
    public float angle;
    public int effectId;

    /// <summary>Above 0 it replaces the row's time until the effect stops.</summary>
    public float stopTimeOverride;

    public Entity followEntity;

    /// <summary>Each effect gives these its own meaning. A beam runs from the first to the second.</summary>
    public Vector3 arg0, arg1, arg2, arg3, arg4;

    /// <summary>Given when the effect starts.</summary>
    public EffectHandle Handle { get; internal set; }

    public static EffectCreateEvent At(int effectId, Vector2 place, float angle = 0) =>
        new() { effectId = effectId, pos = new(place, 0), angle = angle };

    public static EffectCreateEvent Following(int effectId, Entity entity) =>
        new() { effectId = effectId, followEntity = entity };

    public static EffectCreateEvent Beam(int effectId, Vector2 from, Vector2 to, float angle) =>
        At(effectId, from, angle) with { arg0 = new(from, 0), arg1 = new(to, 0) };

    /// <summary>Tables write 0 or -1 for "no effect"; that asks for nothing.</summary>
    public readonly void Post(EntityManager entities)
    {
        if (effectId > 0) entities.Create(this);
    }

    /// <summary>The same for the next frame.</summary>
    public static void Post(CommandBuffer commands, int effectId, Vector3 pos, Entity follow = default)
    {
        if (effectId > 0) commands.Create(new EffectCreateEvent { effectId = effectId, pos = pos, followEntity = follow });
    }
}

/// <summary>Names a started effect. The default names none, and one that has gone may still be moved or stopped.</summary>
public readonly record struct EffectHandle(int Key);

/// <summary>On an entity that an effect follows: how the effect is turned and tuned.</summary>
public record struct EffectSurfaceComponent(Vector3 rotationAngle, float customParam0, byte customState) : IComponent;
