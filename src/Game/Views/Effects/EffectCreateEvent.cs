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

    /// <summary>Each effect gives these its own meaning.</summary>
    public Vector3 arg0, arg1, arg2, arg3, arg4;

    /// <summary>Tables write 0 for "no effect"; that asks for nothing.</summary>
    public static void Post(CommandBuffer commands, int effectId, Vector3 pos, Entity follow = default)
    {
        if (effectId > 0) commands.Create(new EffectCreateEvent { effectId = effectId, pos = pos, followEntity = follow });
    }
}

/// <summary>On an entity that an effect follows: how the effect is turned and tuned.</summary>
public record struct EffectSurfaceComponent(Vector3 rotationAngle, float customParam0, byte customState) : IComponent;
