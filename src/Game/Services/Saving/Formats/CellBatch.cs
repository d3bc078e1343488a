using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>A run of cells as the five per-cell files hold it. One is reused for every batch of a save or a load.</summary>
sealed class CellBatch
{
    public const int Block = 0, MiniMap = 1, Root = 2, Shape = 3, ExtraIndex = 4;

    public static readonly (string Name, int RecordSize)[] Files =
    [
        (blockSavName, BLOCK_EACH_BYTE_COUNT),
        (miniMapSavName, MINIMAP_EACH_BYTE_COUNT),
        (rootSavName, ROOT_EACH_BYTE_COUNT),
        (shapeSavName, SHAPE_EACH_BYTE_COUNT),
        (extraILSavName, EXTRAIL_EACH_BYTE_COUNT),
    ];

    readonly byte[][] buffers = [.. Files.Select(_ => Array.Empty<byte>())];

    public int First { get; private set; }
    public int Count { get; private set; }
    public int End => First + Count;

    /// <summary>The batch's share of one of the <see cref="Files"/>.</summary>
    public Span<byte> this[int file] => buffers[file].AsSpan(0, Count * Files[file].RecordSize);

    /// <summary>The record of one cell, by its index in the grid.</summary>
    public Span<byte> this[int file, int cell] =>
        this[file].Slice((cell - First) * Files[file].RecordSize, Files[file].RecordSize);

    /// <summary>The buffers hold anything afterwards.</summary>
    public void MoveTo(int first, int count)
    {
        First = first;
        Count = count;
        int capacity = (int)BitOperations.RoundUpToPowerOf2((uint)count);
        for (int file = 0; file < Files.Length; file++)
            if (buffers[file].Length < count * Files[file].RecordSize)
                buffers[file] = GC.AllocateUninitializedArray<byte>(capacity * Files[file].RecordSize);
    }
}

/// <summary>The eight bytes of a cell in "block.sav".</summary>
readonly record struct BlockRecord(short Type, byte State, short WallType, byte WallState, byte Water, byte Lava)
{
    public bool IsWet => (Water | Lava) != 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static BlockRecord Read(ReadOnlySpan<byte> bytes)
    {
        ulong word = BinaryPrimitives.ReadUInt64BigEndian(bytes);
        return new((short)(word >> 48), (byte)(word >> 40), (short)(word >> 24),
            (byte)(word >> 16), (byte)(word >> 8), (byte)word);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Write(Span<byte> bytes) => BinaryPrimitives.WriteUInt64BigEndian(bytes,
        (ulong)(ushort)Type << 48 | (ulong)State << 40
        | (ulong)(ushort)WallType << 24 | (ulong)WallState << 16 | (ulong)Water << 8 | Lava);
}
