namespace Thornveil.Network;

public static class NetPvpSettings
{
    /// <summary>Whether the players of a room may hurt each other.</summary>
    [ResetWithGame]
    public static bool AllowPvp { get; set; }

    public static bool IsOnlinePlayerVsPlayerCombatAllowed() => AllowPvp && NetGameManager.IsInOnlineRoom();
}
