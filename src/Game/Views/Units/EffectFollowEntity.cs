using Engine.Animation;
using Engine.Graphics;

namespace Thornveil;

/// <summary>Carries an effect along with an entity, and stops it when the entity is gone.</summary>
public class EffectFollowEntity : ComponentFollowEntity
{
    /// <summary>The numbers are those of the effect table.</summary>
    public enum Turning : byte { Keep, WithEntity, ByEffectAngle }

    public Turning rotation;

    /// <summary>Without it the effect plays on where its entity was last seen.</summary>
    public bool destroyWhenMiss = true;

    public void ForceStopAndDetach()
    {
        Object.Get<EffectRenderer>()?.Stop();
        Entity = Entity.None;
        destroyWhenMiss = false;
    }

    protected override void Show()
    {
        Object.LocalPosition = Object.LocalPosition with { Z = GameLayers.FX_FRONT_LAYER };
        float? degrees = rotation switch
        {
            Turning.WithEntity when Entities.TryGet(Entity, out Rotation turn) => turn.Degrees,
            Turning.ByEffectAngle when Entities.TryGet(Entity, out EffectSurfaceComponent surface) => surface.rotationAngle.Z,
            _ => null,
        };
        if (degrees is { } angle && float.IsFinite(angle)) Object.LocalRotation = angle;
    }

    protected override void OnMissing()
    {
        if (destroyWhenMiss) ForceStopAndDetach();
    }
}

/// <summary>An arrow's effect flies among the creatures, not in front of everything; of two the lower is drawn later.</summary>
public sealed class ArrowEffectFollowEntity : EffectFollowEntity
{
    public const int EffectId = 59;

    const int OrdersPerTile = 100;

    protected override void Show()
    {
        base.Show();
        var place = Object.LocalPosition;
        Object.LocalPosition = place with { Z = GameLayers.GetPosZ(place.X, GameLayers.CREATURE_LAYER) };
        Object.Get<Renderer>()?.SortingOrder = Round.HalfToEven(-OrdersPerTile * place.Y);
    }
}
