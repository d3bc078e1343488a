namespace Thornveil;

/// <summary>The points that the maps mark.</summary>
public sealed class MapMarkerManager
{
    public static MapMarkerManager Instance { get; private set; } = new();

    /// <summary>Where the local player last died.</summary>
    public Vector2? DeathPosition { get; private set; }

    public void RecordDeath(float x, float y) => DeathPosition = new(x, y);

    internal static void Forget() => Instance = new();
}
