namespace ThornveilCreatureSystem;

/// <summary>Where the world is watched from: the players, or the camera if there are none.</summary>
sealed class Viewers(EntityManager entities)
{
    /// <summary>The drawn cells reach further than the screen, by more than this.</summary>
    const float OffScreenRim = 2;

    static readonly Vector2 UsualViewSize = new(72, 40);

    readonly Query players = entities.Query().All<PlayerUnitComponent, Position>().None<UnitDisappearComponent>();
    readonly Query cameras = entities.Query().All<Position, RenderCameraSizeComponent, RenderCameraMoveSpeedComponent>();
    Vector2? camera;

    public List<Vector2> Places { get; } = [];

    /// <summary>This peer's camera stands for everybody's.</summary>
    public Vector2 ViewSize { get; private set; }

    /// <summary>Brings it up to date. False when nobody is watching.</summary>
    public bool Look()
    {
        camera = cameras.TrySingle(out var entity) ? entities.Get<Position>(entity).XY : null;
        ViewSize = entities.TryGet(entity, out RenderCameraSizeComponent size) ? new(size.width, size.height) : UsualViewSize;
        Places.Clear();
        foreach (var player in players) Places.Add(entities.Get<Position>(player).XY);
        if (Places.Count == 0 && camera is { } place) Places.Add(place);
        return Places.Count > 0;
    }

    /// <summary>In somebody's view, widened by the margin on every side.</summary>
    public bool Covers(Vector2 place, float margin)
    {
        foreach (var viewer in Places)
            if (IsInView(place, viewer, margin)) return true;
        return false;
    }

    /// <summary>What is beside one player's view may be in another's, or on a screen not centred on its player.</summary>
    public bool CouldWatch(Vector2 place) =>
        Covers(place, -OffScreenRim) || (camera is { } center && IsInView(place, center, -OffScreenRim));

    bool IsInView(Vector2 place, Vector2 center, float margin)
    {
        var beyond = Vector2.Abs(place - center) - ViewSize / 2;
        return beyond.X <= margin && beyond.Y <= margin;
    }
}
