using System.Globalization;
using System.Runtime.CompilerServices;

namespace Thornveil;

/// <summary>
/// The text of one column in one row, or a piece of it. A list has "|" between its entries and ":" between the parts
/// of an entry. Whatever does not read as the value asked for throws a fault that names file, row and column.
/// </summary>
public readonly struct TableCell(TableRow row, string column, string text)
{
    public string Text => text;

    public bool IsBlank => string.IsNullOrWhiteSpace(text);

    /// <summary>A part of an entry: in "300:2", part 1 is "2".</summary>
    public TableCell this[int part]
    {
        get
        {
            int index = 0;
            foreach (var range in text.AsSpan().Split(':'))
            {
                if (index == part) return new(row, column, text[range]);
                index++;
            }
            throw Fault($"\"{text}\" needs {part + 1} parts joined by \":\"");
        }
    }

    /// <summary>Only the exact text "true" is true.</summary>
    public bool Flag() => text == "true";

    public int Int() => Whole<int>();

    public int IntOr(int whenBlank) => IsBlank ? whenBlank : Int();

    public short Short() => Whole<short>();

    public byte Byte() => Whole<byte>();

    public float Float() => TryFloat(out float value) ? value : throw Fault($"\"{text}\" is not a number");

    public float FloatOr(float whenBlank) => IsBlank ? whenBlank : Float();

    /// <summary>Two numbers joined by ":".</summary>
    public Vector2 Pair() => new(this[0].Float(), this[1].Float());

    /// <summary>A member of an 8-bit enumeration, written as its number.</summary>
    public T Enum<T>() where T : struct, Enum => Unsafe.BitCast<byte, T>(Byte());

    /// <summary>The entries of a list; a blank cell has none.</summary>
    public T[] List<T>(Func<TableCell, T> parse, char separator = '|')
    {
        if (IsBlank) return [];
        var entries = new T[text.AsSpan().Count(separator) + 1];
        int index = 0;
        foreach (var range in text.AsSpan().Split(separator)) entries[index++] = parse(new(row, column, text[range]));
        return entries;
    }

    public int[] Ints(char separator = '|') => List(entry => entry.Int(), separator);

    public bool TryInt(out int value) => int.TryParse(text, CultureInfo.InvariantCulture, out value);

    public bool TryFloat(out float value) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value) && float.IsFinite(value);

    public ContentException Fault(string problem) => row.Fault(column, problem);

    T Whole<T>() where T : struct, IBinaryInteger<T>, IMinMaxValue<T> =>
        T.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value)
            ? value
            : throw Fault($"\"{text}\" is not a whole number from {T.MinValue} to {T.MaxValue}");
}
