using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornveil.MapEditor;

/// <summary>What every cell of a map holds. Packed into eight bytes, so that the largest map takes 10 MiB.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public record struct MapCell
{
    public short tileType;
    public byte tileState;
    public short wallType;
    public byte wallState;
    public byte waterVolume;
    public byte lavaVolume;

    public readonly bool IsEmpty => this == default;

    /// <summary>All eight bytes at once: a fill compares every cell twice.</summary>
    public readonly bool Equals(MapCell other) => Unsafe.BitCast<MapCell, long>(this) == Unsafe.BitCast<MapCell, long>(other);

    public override readonly int GetHashCode() =>
        ((((tileType * 397 ^ tileState) * 397 ^ wallType) * 397 ^ wallState) * 397 ^ waterVolume) * 397 ^ lavaVolume;
}
