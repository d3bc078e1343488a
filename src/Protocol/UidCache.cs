using System.Text;

namespace Thornveil.Network;

/// <summary>The same few uids come with every payload, and need not become a new string each time.</summary>
public sealed class UidCache
{
    const int MaxUids = 64;

    readonly HashSet<string> known = [];

    public string Read(ReadOnlySpan<byte> utf8)
    {
        Span<char> letters = stackalloc char[byte.MaxValue];
        letters = letters[..Encoding.UTF8.GetChars(utf8, letters)];
        if (known.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(letters, out string? uid)) return uid;

        if (known.Count == MaxUids) known.Clear();
        uid = new(letters);
        known.Add(uid);
        return uid;
    }
}
