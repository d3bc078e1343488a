using Engine.Time;

namespace Thornveil.Network;

/// <summary>Who decides about the world: this device alone, this device for a room, or the host of a room it joined.</summary>
public enum NetRole { Alone, Hosting, Joined }

/// <summary>Something that happened here, which the others in a room must hear of. Some are declared with their rules.</summary>
public abstract record RoomReport;

/// <summary>
/// The game layer of a room. It exists only in one, so <c>NetGameManager.Instance?.Report(…)</c> is how a rule reports
/// to the other players; its static questions have an answer for the player who is alone as well.
/// </summary>
public sealed partial class NetGameManager
{
    const float LongestSaveDelay = 180;

    /// <summary>When the save that is due was first put off for somebody who joins.</summary>
    double? savePutOffAt;

    /// <summary>Null outside a room.</summary>
    [ResetWithGame]
    public static NetGameManager? Instance { get; internal set; }

    /// <summary>Set by the session; every question of authority ends here.</summary>
    [ResetWithGame]
    public static NetRole Role { get; internal set; }

    /// <summary>This device decides what happens in the world: the player is alone, or hosts.</summary>
    public static bool HasAuthority => Role != NetRole.Joined;

    public bool IsHost => Role == NetRole.Hosting;

    /// <summary>A guest has received the host's world.</summary>
    public bool WorldInitDone { get; internal set; }

    /// <summary>A host has the world from the start. A guest keeps quiet, and keeps running, until he has.</summary>
    public bool HasWorld => IsHost || WorldInitDone;

    /// <summary>How much of the host's world has arrived, 0 to 1.</summary>
    public float WorldInitProgress { get; internal set; }

    /// <summary>The guests who have not yet confirmed that they have the host's world.</summary>
    public int PendingJoiners { get; internal set; }

    /// <summary>Where the room wants the local player to appear, once it has said so.</summary>
    public Vector2? LocalSpawnWorldPosition { get; internal set; }

    /// <summary>For the connection: a host sends these to the room, a guest to the host.</summary>
    public event Action<RoomReport>? Reported;

    public void Report(RoomReport report) => Reported?.Invoke(report);

    /// <summary>
    /// For a save that is due: it waits for those who join, but for three minutes at most, however many come and go.
    /// </summary>
    public bool ShouldDeferHostWorldSave()
    {
        if (!IsHost || PendingJoiners == 0) return false;
        savePutOffAt ??= Clock.Real;
        return Clock.Real - savePutOffAt < LongestSaveDelay;
    }

    public void NoteSaveHasBegun() => savePutOffAt = null;

    public void SetLocalSpawnPointTiles(short spawnI, short spawnJ, bool syncWorldCtrlMaps)
    {
        TileManager.Current?.ClampTileCoordsToWorld(ref spawnI, ref spawnJ);
        LocalSpawnWorldPosition = CurrentWorld.FootOf(new(spawnJ, spawnI));
        if (syncWorldCtrlMaps) CurrentWorld.Instance.ApplySpawnPointTilesToMaps(spawnI, spawnJ);
    }

    public static bool TryGetOnlineLocalSpawnWorldPosition(out Vector2 worldPos)
    {
        worldPos = Instance?.LocalSpawnWorldPosition ?? default;
        return Instance?.LocalSpawnWorldPosition is not null;
    }

    public static bool IsInOnlineRoom() => Role != NetRole.Alone;

    /// <summary>A guest asks the host for items and creatures instead of making them.</summary>
    public static bool ShouldClientRouteWorldSpawnsThroughHost() => Instance is not null && Role == NetRole.Joined;

    public static bool ShouldBlockClientLocalCreatureCreate() => ShouldClientRouteWorldSpawnsThroughHost();

    /// <summary>Nothing spawns or despawns for a guest whose world is still on its way.</summary>
    public static bool ShouldDeferNatureGameplayForOnlineClient() =>
        Instance is { WorldInitDone: false } && Role == NetRole.Joined;
}
