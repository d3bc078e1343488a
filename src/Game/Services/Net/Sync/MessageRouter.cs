namespace Thornveil.Network;

/// <summary>Reads a payload and hands it to those who asked for its message. A fault in one spoils no other.</summary>
/// <param name="takesDealing">Whether it is that dealing's turn.</param>
public sealed class MessageRouter(Predicate<RelayEventPacket> takesDealing)
{
    const byte H2P_WorldInit = 102;

    readonly MessageCodec codec = new();
    readonly Dictionary<Type, Action<RelayEventPacket>> routes = [];
    readonly Dictionary<Type, Predicate<RelayEventPacket>> delays = [];

    /// <param name="handle">Gets the sender's uid and the message.</param>
    public void Add<T>(Action<string, T> handle) where T : struct, ILayout<T>
    {
        if (!Catalogue.All.Contains(typeof(T))) throw new ArgumentException($"{typeof(T).Name} is no message.");
        routes[typeof(T)] = routes.GetValueOrDefault(typeof(T)) + Read;

        void Read(RelayEventPacket packet)
        {
            if (codec.TryRead(packet.Payload, out T message)) handle(packet.SenderUid, message);
            else if (codec.Fault is { } fault) Log.ErrorOnce(fault, topic: typeof(T).Name);
            else Log.WarningOnce($"[NetGameManager] 丢弃非法 {typeof(T).Name} sender={packet.SenderUid}");
        }
    }

    /// <summary>On the host: such a message waits, and with it all that its sender says afterwards.</summary>
    public void Delay<T>(Predicate<T> isEarly) where T : struct, ILayout<T> =>
        delays[typeof(T)] = packet => codec.TryRead(packet.Payload, out T message) && isEarly(message);

    public bool IsEarly(RelayEventPacket packet) =>
        Catalogue.Identify(packet.Payload, atHost: true) is var (message, _)
        && delays.TryGetValue(message, out var isEarly) && isEarly(packet);

    /// <summary>A message of the catalogue that nobody has asked for is dropped in silence.</summary>
    public void Route(RelayEventPacket packet, bool atHost)
    {
        if (Catalogue.Identify(packet.Payload, atHost) is not (var message, var mark))
        {
            WarnOfUnknown(packet, atHost);
            return;
        }

        if (mark.IsDealing && !takesDealing(packet)) return;
        if (!atHost)
            Debug.Log($"[NetSync] Client 将处理 msgType={packet.Payload[0]} scope={packet.Scope} senderUid={packet.SenderUid} "
                + $"WorldInitDone={NetGameManager.Instance?.WorldInitDone} len={packet.Payload.Count}");
        try
        {
            routes.GetValueOrDefault(message)?.Invoke(packet);
        }
        catch (Exception fault) when (Log.Survives(fault, message))
        {
        }
    }

    static void WarnOfUnknown(RelayEventPacket packet, bool atHost)
    {
        byte id = packet.Payload[0];
        int length = packet.Payload.Count;
        string text = (atHost, packet.Payload) switch
        {
            (true, _) => $"[NetGameManager] Host 收到未路由的 C2H msgType={id} len={length} sender={packet.SenderUid}",
            (_, [H2P_WorldInit, var segment, ..]) => $"[NetWorldInitReceiver] 未知 segType={segment}",
            _ => $"[NetGameManager] Client 收到未路由的 relay msgType={id} len={length}",
        };
        Log.WarningOnce(text, topic: $"message {id}");
    }
}
