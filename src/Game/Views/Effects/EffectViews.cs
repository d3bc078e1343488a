using Engine.Animation;
using Engine.Graphics;
using Engine.Physics;
using Engine.Scene;

namespace ThornveilEffectSystem;

/// <summary>Builds the scene object of an effect of the table, and sets one up, new or used, for a request.</summary>
static class EffectViews
{
    /// <summary>In tiles: what an effect takes for the size of a figure when it follows none.</summary>
    static readonly Vector2 UsualFigure = new(1, 1.75f);

    public static SceneObject Create(EffectData row, Effect effect)
    {
        var view = new SceneObject(effect.Name) { Active = false };
        view.Add(new EffectRenderer { Effect = effect });
        view.Add(row.Id == ArrowEffectFollowEntity.EffectId ? new ArrowEffectFollowEntity() : new EffectFollowEntity());
        if (row.Id == WindRotatePillEffectDriver.EffectId) view.Add(new WindRotatePillEffectDriver());
        return view;
    }

    public static EffectRenderer Start(SceneObject view, EffectData row, in EffectCreateEvent request)
    {
        view.LocalPosition = request.pos with { Z = GameLayers.FX_FRONT_LAYER };
        view.LocalRotation = request.angle;

        var follower = view.Get<EffectFollowEntity>()!;
        follower.Entity = request.followEntity;
        follower.rotation = (EffectFollowEntity.Turning)row.Rotation;
        follower.destroyWhenMiss = !request.followEntity.IsNone;
        follower.UpdatePos();

        var renderer = view.Get<EffectRenderer>()!;
        renderer.Playing.Target = new Vector2(request.arg1.X, request.arg1.Y) * Sprite.PixelsPerUnit;
        renderer.Playing.Set(PlayingEffect.SizeValue, SizeOf(request.followEntity) * Sprite.PixelsPerUnit);
        view.Active = true;
        return renderer;
    }

    static Vector2 SizeOf(Entity followed)
    {
        var entities = World.Default!.Entities;
        var unit = entities.TryGet(followed, out BuffEffectFollowEntityComponent carrier) ? carrier.unitEntity : followed;
        return entities.TryGet(unit, out Collider collider) ? collider.Bounds.Size : UsualFigure;
    }
}
