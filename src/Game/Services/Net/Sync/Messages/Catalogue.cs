using System.Reflection;

namespace Thornveil.Network;

/// <summary>A message, or a piece of one.</summary>
public interface ILayout<TSelf> where TSelf : struct, ILayout<TSelf>
{
    /// <summary>Passes the fields through the codec in order. That writes this value, or reads and returns another.</summary>
    TSelf Layout(MessageCodec c);
}

/// <summary>
/// The first byte of a message: up to 39 from a guest to the host (C2H), from 54 for the room (H2R), from 101 for one guest
/// (H2P). Messages that share an id are told apart by the bytes that follow it.
/// </summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class MessageAttribute(byte id, params byte[] following) : Attribute
{
    const byte LastIdForHost = 39;

    public byte[] Head { get; } = [id, .. following];

    /// <summary>It moves items, or must keep its place among those that do: see <see cref="Dealings"/>.</summary>
    public bool IsDealing { get; init; }

    public bool IsForHost => id <= LastIdForHost;
}

/// <summary>All messages that the games of a room can exchange.</summary>
public static class Catalogue
{
    static readonly ILookup<byte, (Type Message, MessageAttribute Mark)> ById = typeof(Catalogue).Assembly.GetTypes()
        .Where(type => type.IsValueType && type.IsDefined(typeof(MessageAttribute)))
        .Select(type => (type, Mark: type.GetCustomAttribute<MessageAttribute>()!))
        .OrderByDescending(entry => entry.Mark.Head.Length)
        .ToLookup(entry => entry.Mark.Head[0]);

    static readonly (Type Message, MessageAttribute Mark)[][] Candidates =
        [.. Enumerable.Range(0, byte.MaxValue + 1).Select(id => ById[(byte)id].ToArray())];

    public static IEnumerable<Type> All => ById.SelectMany(sameId => sameId).Select(entry => entry.Message);

    public static MessageAttribute MarkOf<T>() where T : struct, ILayout<T> => Marked<T>.Mark;

    /// <summary>Null when the payload begins like no message for that side.</summary>
    public static (Type Message, MessageAttribute Mark)? Identify(ReadOnlySpan<byte> payload, bool atHost)
    {
        if (payload.IsEmpty) return null;
        foreach (var (message, mark) in Candidates[payload[0]])
            if (mark.IsForHost == atHost && payload.StartsWith(mark.Head)) return (message, mark);
        return null;
    }

    static class Marked<T>
    {
        public static readonly MessageAttribute Mark =
            typeof(T).GetCustomAttribute<MessageAttribute>() ?? throw new ArgumentException($"{typeof(T).Name} is no message.");
    }
}
