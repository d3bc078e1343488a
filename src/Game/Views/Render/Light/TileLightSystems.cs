namespace Thornveil;

[In<PictureGroup>, After<TileLightCreateSystem>]
public sealed class TileLightSWSystem : EntitySystem
{
    [Gate] readonly Query switches = new Query().All<TileLightSWComponent>();

    protected override void OnUpdate()
    {
        foreach (var cell in switches.Snapshot())
        {
            bool isOpen = Entities.Get<TileLightSWComponent>(cell).isOpen;
            Entities.Remove<TileLightSWComponent>(cell);
            if (Entities.TryGet(Entities.GetOrDefault<RenderTileSignComponent>(cell).entity, out TileLightComponent lamp))
                Entities.Get<TileLightMeshComponent>(lamp.lightEntity).strength = isOpen ? lamp.initialStrength : 0;
        }
    }
}

/// <summary>Casts the rays of all lights anew in the two frames after cells or lamps have asked for pictures.</summary>
[In<PictureGroup>, After<TileLightSWSystem>]
public sealed class TileLightMeshUpdateSystem : EntitySystem
{
    readonly Query lights = new Query().All<TileLightMeshComponent, Position>();
    readonly Query activity = new Query().Any<AddRenderTileSignComponent, TileLightCreateComponent>();

    /// <summary>Whether there was activity in the last frame, and in the one before.</summary>
    (bool Last, bool BeforeLast) active;

    internal static LightRays RaysFrom(Vector2 place, float strength)
    {
        var grid = TileManager.Current?.Grid ?? TileGrid.Empty;
        return LightRays.Cast(grid[Round.TowardZero(place.Y), Round.TowardZero(place.X)], strength);
    }

    protected override void OnUpdate()
    {
        if (active.Last || active.BeforeLast)
            foreach (var light in lights)
            {
                ref var mesh = ref Entities.Get<TileLightMeshComponent>(light);
                mesh.Rays = RaysFrom(Entities.Get<Position>(light).XY, mesh.strength);
            }
        active = (!activity.IsEmpty, active.Last);
    }
}

[In<PictureGroup>, After<TileLightMeshUpdateSystem>]
public sealed class TileLightTwinkleUpdateSystem : EntitySystem
{
    [Gate] readonly Query twinkling = new Query().All<TileLightTwinkleComponent>();

    protected override void OnUpdate()
    {
        foreach (var light in twinkling) Entities.Get<TileLightTwinkleComponent>(light).timer += Time.Delta;
    }
}
