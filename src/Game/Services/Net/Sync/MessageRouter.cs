namespace Thornveil.Network;

/// <summary>Reads a payload and hands it to those who asked for its message. What is wrong with one spoils no other.</summary>
/// <param name="takesDealing">Whether it is that dealing's turn.</param>
public sealed class MessageRouter(Predicate<RelayEventPacket> takesDealing)
{
    readonly MessageCodec codec = new();
    readonly Dictionary<Type, Action<RelayEventPacket>> routes = [];

    /// <param name="handle">Gets the sender's uid and the message.</param>
    public void Add<T>(Action<string, T> handle) where T : struct, ILayout<T>
    {
        if (!Catalogue.All.Contains(typeof(T))) throw new ArgumentException($"{typeof(T).Name} is no message.");
        routes[typeof(T)] = routes.GetValueOrDefault(typeof(T)) + Read;

        void Read(RelayEventPacket packet)
        {
            if (codec.TryRead(packet.Payload, out T message)) handle(packet.SenderUid, message);
            else Log.WarningOnce($"[NetGameManager] 丢弃非法 {typeof(T).Name} sender={packet.SenderUid}");
        }
    }

    /// <summary>A message of the catalogue that nobody has asked for is dropped in silence.</summary>
    public void Route(RelayEventPacket packet, bool atHost)
    {
        if (Catalogue.Identify(packet.Payload, atHost) is not var (message, mark))
        {
            Log.WarningOnce(atHost
                ? $"[NetGameManager] Host 收到未路由的 C2H msgType={packet.Payload[0]} sender={packet.SenderUid}"
                : $"[NetGameManager] Client 收到未路由的 relay msgType={packet.Payload[0]}");
            return;
        }

        if (mark.IsDealing && !takesDealing(packet)) return;
        try
        {
            routes.GetValueOrDefault(message)?.Invoke(packet);
        }
        catch (Exception fault) when (Log.Survives(fault, message.Name))
        {
        }
    }
}
