namespace Thornveil.Network;

// Who may speak to this game, and how much. Whoever says more than any game has to say leaves the room, or is left.
public sealed partial class ThornveilNetworkSession
{
    /// <summary>Of one payload. No guest's is longer than 20 kB and no host's than 300 kB; most have less than 5.</summary>
    const int LongestFromGuest = Wire.MaxGuestFrameBytes, LongestFromHost = 512 << 10;

    /// <summary>
    /// Of work, as a frame counts it. A guest makes 70 kB of it in a second, and a host 4 MB while he sends his world. What they
    /// may send at once covers the minutes in which this game or the line stood still.
    /// </summary>
    const int MaxWorkASecond = 8 << 20, MaxWorkOfGuest = 16 << 20, MaxWorkOfHost = 256 << 20;

    /// <summary>By uid; null for a guest who was put out.</summary>
    readonly Dictionary<string, TokenBucket?> senders = [];

    /// <summary>A host hears his guests, and a guest obeys the host alone.</summary>
    bool Admits(string uid, int length, int work)
    {
        if (!IsHost && (Role != NetRole.Joined || uid != CurrentHostUid)) return false;
        if (!senders.TryGetValue(uid, out var bucket))
            senders[uid] = bucket = new(IsHost ? MaxWorkOfGuest : MaxWorkOfHost, MaxWorkASecond);
        if (bucket is null) return false;

        bool isUsual = length <= (IsHost ? LongestFromGuest : LongestFromHost);
        if (isUsual && bucket.TryTake(work)) return true;

        Debug.LogWarning($"[NetworkSession] 数据过多 uid={uid} len={length}");
        if (IsHost) PutOut(uid);
        else StopNetworkReconnectAndForceExit("host_floods", "房主发来的数据过多，已离开房间");
        return false;
    }

    /// <summary>On the host. The order may be lost with the line, and is then repeated.</summary>
    internal void PutOut(string uid)
    {
        senders[uid] = null;
        string name = NetGameBootstrap.Room?.Guests.GetValueOrDefault(uid)?.RoleName ?? ConsoleMessageText.SomePlayer;
        TipsManager.GetInstance().AddTips($"{name}发来的数据过多，已请出房间", TipsManager.TipsType.Warning);
        Room.Kick(CurrentRoomId, uid);
    }
}
