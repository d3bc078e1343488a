using Engine.Animation;
using Engine.Graphics;
using Engine.Physics;
using Engine.Resources;
using Engine.Scene;

namespace ThornveilEffectSystem;

/// <summary>
/// The scene objects that play the effects of the table. Nearly all effects can use any of them, so few are needed, and they
/// can be made before anybody knows which effect will come.
/// </summary>
sealed class EffectViews
{
    /// <summary>In tiles: what an effect takes for the size of a figure when it follows none.</summary>
    static readonly Vector2 UsualFigure = new(1, 1.75f);

    readonly Pool<EffectRenderer> plain, arrows, pills;
    readonly Action<EffectRenderer> destroy = renderer => renderer.Object.Destroy();

    public EffectViews()
    {
        plain = new(() => Create(new EffectFollowEntity()));
        arrows = new(() => Create(new ArrowEffectFollowEntity()));
        pills = new(() => Create(new EffectFollowEntity(), new WindRotatePillEffectDriver()));
    }

    Effect[] OfTheTable => field ??=
        [.. ConfigManager.Instance.EffectDataMap.Values.Select(row => Effects.Content.Find(row.PrefabUrl)).OfType<Effect>()];

    public void ReserveMore(int count) => plain.ReserveMore(count);

    public EffectRenderer Start(EffectData row, Effect effect, in EffectCreateEvent request)
    {
        var renderer = PoolOf(row).Take();
        while (!renderer.Alive()) renderer = PoolOf(row).Take();
        renderer.SwitchTo(effect);

        var view = renderer.Object;
        view.Name = effect.Name;
        view.LocalPosition = request.pos with { Z = GameLayers.FX_FRONT_LAYER };
        view.LocalRotation = request.angle;

        var follower = view.Get<EffectFollowEntity>()!;
        follower.Entity = request.followEntity;
        follower.rotation = (EffectFollowEntity.Turning)row.Rotation;
        follower.destroyWhenMiss = !request.followEntity.IsNone;
        follower.UpdatePos();

        renderer.Playing.Target = new Vector2(request.arg1.X, request.arg1.Y) * Sprite.PixelsPerUnit;
        renderer.Playing.Set(PlayingEffect.SizeValue, SizeOf(request.followEntity) * Sprite.PixelsPerUnit);
        view.Active = true;
        return renderer;
    }

    public void Return(EffectData row, EffectRenderer renderer)
    {
        if (!renderer.Alive()) return;
        renderer.Object.Active = false;
        PoolOf(row).Return(renderer);
    }

    /// <summary>Destroys the idle ones, except this many of the plain ones.</summary>
    public void Trim(int kept)
    {
        plain.Trim(kept, destroy);
        arrows.Trim(0, destroy);
        pills.Trim(0, destroy);
    }

    Pool<EffectRenderer> PoolOf(EffectData row) => row.Id switch
    {
        ArrowEffectFollowEntity.EffectId => arrows,
        WindRotatePillEffectDriver.EffectId => pills,
        _ => plain,
    };

    EffectRenderer Create(params ReadOnlySpan<Behaviour> helpers)
    {
        var view = new SceneObject("effect") { Active = false };
        var renderer = view.Add(new EffectRenderer { Effect = OfTheTable[0] });
        foreach (var effect in OfTheTable) renderer.Playing.MakeSpaceFor(effect);
        foreach (var helper in helpers) view.Add(helper);
        DistortionFeatureUsage.Ensure(view);
        return renderer;
    }

    static Vector2 SizeOf(Entity followed)
    {
        var entities = World.Default!.Entities;
        var unit = entities.TryGet(followed, out BuffEffectFollowEntityComponent carrier) ? carrier.unitEntity : followed;
        return entities.Has<Collider>(unit) ? entities.FigureSize(unit) : UsualFigure;
    }
}
