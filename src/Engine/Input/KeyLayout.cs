using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Input;

/// <summary>
/// What is printed on the keys. Steering goes by a key's place, a shortcut that stands for a word by its letter, and whatever
/// the player is told names the key as he sees it.
/// </summary>
public static class KeyLayout
{
    static readonly Key[] keys = Enum.GetValues<Key>();
    static readonly Dictionary<Key, char> given = [];

    /// <summary>For scripts: their keyboard is an American one on every machine, but for what this prints on its keys.</summary>
    public static void Print(Key key, char letter) => given[key] = letter;

    public static string NameOf(Key key) => LetterOf(key)?.ToString() ?? key.ToString();

    /// <summary>Where no key has it, the one in its American place.</summary>
    internal static Key KeyOf(char letter)
    {
        foreach (var key in keys)
            if (LetterOf(key) == letter) return key;
        return Key.A + (letter - 'A');
    }

    internal static void Reset() => given.Clear();

    /// <summary>A letter or symbol. Digits are asked for by their place, whatever else their keys may bear.</summary>
    static char? LetterOf(Key key)
    {
        if (key is >= Key.Digit1 and <= Key.Digit0) return null;
        if (given.TryGetValue(key, out char letter)) return letter;
        if (!Desktop.HasWindow || Clock.IsScripted) return key is >= Key.A and <= Key.Z ? (char)('A' + (key - Key.A)) : null;

        // Where no letter is Latin, this answers as an American keyboard would.
        uint sign = (uint)SDL_GetKeyFromScancode((SDL_Scancode)key, SDL_Keymod.SDL_KMOD_NONE, key_event: true);
        return sign is > ' ' and <= char.MaxValue && !char.IsControl((char)sign) ? char.ToUpperInvariant((char)sign) : null;
    }
}
