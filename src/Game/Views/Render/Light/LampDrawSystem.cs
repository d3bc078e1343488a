using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Shows the lights: their fans in the light that falls on matter, a halo around each, and the flames of lamps that have one.
/// </summary>
[In<PresentationGroup>]
public sealed class LampDrawSystem : EntitySystem, IDrawable
{
    /// <summary>With this the reddest channel of a plain torch reaches 1.</summary>
    const float Brightness = 1.42f;

    const float HaloRadius = 2, HeartRadius = 0.6f, HaloAtNight = 0.43f, HaloByDay = 0.2f, HeartBoost = 0.2f;
    const string FlameEffect = "Torch";

    internal static readonly Material FanMaterial = new("light/lamp", Blend.Screen);
    static readonly Material HaloMaterial = new("light/halo");

    [Gate] readonly Query lights = new Query().All<TileLightMeshComponent, TileLightColorComponent, Position>();
    [Gate] readonly Query lamps = new Query().All<TileLightComponent, CellPictureComponent>();
    readonly Mesh<LightFan> fans = new(MeshKind.Instances);
    readonly Dictionary<Entity, SceneObject> flames = [];

    int IDrawable.Layer => RenderLayers.Default;
    DrawStage IDrawable.Stages => DrawStage.Light | (SettingProxy.Instance.settingModel.OpenGlow ? DrawStage.Glow : default);
    SortKey IDrawable.SortKey => new(GameLayers.TILE_BACK_LAYER);

    void IDrawable.Draw(Batch batch)
    {
        if (batch.Stage == DrawStage.Glow) DrawHalos(batch);
        else
        {
            batch.Use(FanMaterial);
            batch.Draw(fans);
        }
    }

    /// <summary>For a lamp without a light entity; it does not twinkle.</summary>
    internal static LightFan FanOf(Cell cell, in TileLightCreateComponent light)
    {
        var place = cell.Corner + light.offset;
        var rays = TileLightMeshUpdateSystem.RaysFrom(place, TileLightCreateSystem.ApplyWarmLightStrength(light.strength));
        return LightFan.Of(place, rays, TileLightCreateSystem.ApplyWarmLightColor(light.color) * Brightness);
    }

    protected override void OnStartRunning() => DrawList.Add(this);

    protected override void OnUpdate()
    {
        fans.Clear();
        foreach (var light in lights)
        {
            ref var mesh = ref Entities.Get<TileLightMeshComponent>(light);
            if (mesh.strength == 0) continue;
            var color = Entities.Get<TileLightColorComponent>(light).color * Brightness;
            float scale = Entities.GetOrDefault<TileLightTwinkleComponent>(light).Scale;
            fans.Add(LightFan.Of(Entities.Get<Position>(light).XY, mesh.Rays, color, scale));
        }
        TendFlames();
    }

    protected override void OnStopRunning()
    {
        DrawList.Remove(this);
        fans.Dispose();
        TendFlames();
    }

    void DrawHalos(Batch batch)
    {
        float night = ShaderValues.Global.GetColor(LightUpdateSystem.SkyColorName).A / DayPalette.SkyLight.At(0).Color.A;
        batch.Use(HaloMaterial);
        foreach (ref readonly var fan in fans.Vertices)
        {
            bool isIndoors = TileManager.Current?.Grid.At(fan.Center).HasWall == true;
            float strength = Scalar.Lerp(HaloByDay, HaloAtNight, isIndoors ? 1 : night);
            AddHalo(batch, fan.Center, HaloRadius * fan.Scale, new(fan.Color * fan.Color, strength));
            AddHalo(batch, fan.Center, HeartRadius, new(Vector3.SquareRoot(fan.Color), strength + HeartBoost));
        }
    }

    static void AddHalo(Batch batch, Vector2 center, float radius, Vector4 color) => batch.Add(null,
        new Quad(Rect.FromCenter(center, new(2 * radius)), Sprite.Whole, PackedColor.Additive(Color.FromVector(color))));

    void TendFlames()
    {
        foreach (var (light, flame) in flames)
        {
            if (Burns(light)) continue;
            flame.Destroy();
            flames.Remove(light);
        }
        foreach (var lamp in lamps)
        {
            var light = Entities.Get<TileLightComponent>(lamp).lightEntity;
            if (Entities.Get<CellPictureComponent>(lamp).look is not LampLook { FlameSize: > 0 } look || !Burns(light)
                || flames.ContainsKey(light)) continue;
            var flame = EffectRenderer.PlayAt(Effects.Content[FlameEffect],
                new(Entities.Get<Position>(light).XY, GameLayers.TILE_BACK_LAYER));
            flame.Object.LocalScale = new(look.FlameSize);
            flames[light] = flame.Object;
        }
    }

    bool Burns(Entity light) => IsRunning && Entities.GetOrDefault<TileLightMeshComponent>(light).strength > 0;
}
