namespace Vesk.Utils;

/// <summary>For the same few values over and over, as a label or a path needs them: each is written out only once.</summary>
public sealed class TextCache<TValue>(Func<TValue, string> write) where TValue : notnull
{
    const int MaxRemembered = 1024;

    readonly Dictionary<TValue, string> written = [];

    public string this[TValue value]
    {
        get
        {
            if (written.TryGetValue(value, out string? text)) return text;
            if (written.Count == MaxRemembered) written.Clear();
            return written[value] = write(value);
        }
    }
}
