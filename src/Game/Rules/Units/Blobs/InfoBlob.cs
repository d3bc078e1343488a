namespace ThornveilUnitComponent;

/// <summary>
/// What a new unit needs beyond type and place, as bytes, because saves, maps and network messages carry them. The
/// layouts stand beside this file, one for each unit type. The default value is the empty blob.
/// </summary>
public readonly struct InfoBlob
{
    public const int Capacity = BytePackage.FixedListCapacity;

    readonly byte[]? bytes;

    public InfoBlob(ReadOnlySpan<byte> content)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(content.Length, Capacity);
        bytes = content.ToArray();
    }

    public static implicit operator InfoBlob(byte[]? content) => new(content);

    public ReadOnlySpan<byte> Span => bytes;

    public int Length => Span.Length;

    public byte this[int index] => Span[index];

    /// <summary>What lies beyond the end reads as 0.</summary>
    public BytePackage Read(int from = 0) => new(bytes) { PointerIndex = from };
}
