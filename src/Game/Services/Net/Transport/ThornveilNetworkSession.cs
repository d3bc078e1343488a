namespace Thornveil.Network;

public enum SessionState { Idle, Connecting, InLobby, InRoom }

/// <summary>
/// Who decides about the world: this device alone, this device for a room, or the host of a room it has
/// joined.
/// </summary>
public enum NetRole { Alone, Hosting, Joined }

/// <summary>Where the player stands online. Every question of authority ends at <see cref="Role"/>.</summary>
public sealed class ThornveilNetworkSession
{
    public static ThornveilNetworkSession Instance { get; } = new();

    public SessionState State { get; private set; }

    public bool IsHost { get; private set; }

    public NetRole Role => State != SessionState.InRoom ? NetRole.Alone : IsHost ? NetRole.Hosting : NetRole.Joined;

    public event Action<SessionState>? OnSessionStateChanged;

    public void LeaveRoom()
    {
        if (State == SessionState.InRoom) SetSessionState(SessionState.InLobby);
    }

    internal void SetSessionState(SessionState state, bool isHost = false)
    {
        bool isNew = state != State;
        State = state;
        IsHost = isHost;
        if (isNew) OnSessionStateChanged?.Invoke(state);
    }
}
