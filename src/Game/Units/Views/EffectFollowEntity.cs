using Engine.Animation;

namespace Thornveil;

/// <summary>Carries an effect along with an entity, and stops it when the entity is gone.</summary>
public sealed class EffectFollowEntity : ComponentFollowEntity
{
    /// <summary>The numbers are those of the effect table.</summary>
    public enum Turning : byte { Keep, WithEntity, ByEffectAngle }

    public Turning rotation;

    protected override void Show()
    {
        Object.LocalPosition = Object.LocalPosition with { Z = GameLayers.FX_FRONT_LAYER };
        if (rotation == Turning.WithEntity && Entities.TryGet(Entity, out Rotation turn)) Object.LocalRotation = turn.Degrees;
        if (rotation == Turning.ByEffectAngle && Entities.TryGet(Entity, out EffectSurfaceComponent surface))
            Object.LocalRotation = surface.rotationAngle.Z;
    }

    protected override void OnMissing() => Object.Get<EffectRenderer>()!.Stop();
}
