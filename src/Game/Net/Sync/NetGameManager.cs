namespace Thornveil.Network;

/// <summary>
/// The game layer of a room. It exists only in one, so <c>NetGameManager.Instance?.Tell(…)</c> is how a rule reports
/// to the other players; its static questions have an answer for the player who is alone as well.
/// </summary>
public sealed partial class NetGameManager
{
    /// <summary>Null outside a room.</summary>
    public static NetGameManager? Instance { get; internal set; }

    public static NetRole Role => ThornveilNetworkSession.Instance.Role;

    /// <summary>This device decides what happens in the world: the player is alone, or hosts.</summary>
    public static bool HasAuthority => Role != NetRole.Joined;

    public bool IsHost => Role == NetRole.Hosting;

    /// <summary>A guest has received the host's world.</summary>
    public bool WorldInitDone { get; internal set; }

    public static bool IsInOnlineRoom() => Role != NetRole.Alone;

    /// <summary>A guest asks the host for items and creatures instead of making them.</summary>
    public static bool ShouldClientRouteWorldSpawnsThroughHost() => Instance is not null && Role == NetRole.Joined;

    public static bool ShouldBlockClientLocalCreatureCreate() => ShouldClientRouteWorldSpawnsThroughHost();

    /// <summary>Nothing spawns or despawns for a guest whose world is still on its way.</summary>
    public static bool ShouldDeferNatureGameplayForOnlineClient() => Instance is { WorldInitDone: false } && Role == NetRole.Joined;
}
