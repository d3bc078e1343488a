using System.Buffers.Binary;
using System.Runtime.InteropServices;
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

    public ReadOnlySpan<BlockRecord> Blocks => MemoryMarshal.Cast<byte, BlockRecord>(this[Block]);

    /// <summary>The record of one cell, by its index in the grid.</summary>
    public Span<byte> this[int file, int cell] =>
        this[file].Slice((cell - First) * Files[file].RecordSize, Files[file].RecordSize);

    /// <summary>The buffers may hold anything afterwards.</summary>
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

/// <summary>
/// The eight bytes of a cell in "block.sav", as they lie there. Comparing one number is many times faster than six fields.
/// </summary>
readonly record struct BlockRecord(ulong Bytes)
{
    public BlockRecord(short type, byte state, short wallType, byte wallState, byte water, byte lava)
        : this(BinaryPrimitives.ReverseEndianness(
            (ulong)(ushort)type << 48 | (ulong)state << 40
            | (ulong)(ushort)wallType << 24 | (ulong)wallState << 16 | (ulong)water << 8 | lava))
    {
    }

    public short Type => BinaryPrimitives.ReverseEndianness((short)Bytes);
    public byte State => (byte)(Bytes >> 16);
    public short WallType => BinaryPrimitives.ReverseEndianness((short)(Bytes >> 24));
    public byte WallState => (byte)(Bytes >> 40);
    public byte Water => (byte)(Bytes >> 48);
    public byte Lava => (byte)(Bytes >> 56);

    public bool IsWet => (Water | Lava) != 0;

    public BlockRecord WithTile(short type, byte state) => new(type, state, WallType, WallState, Water, Lava);

    public BlockRecord WithWall(short type, byte state) => new(Type, State, type, state, Water, Lava);

    public static BlockRecord Read(ReadOnlySpan<byte> bytes) => MemoryMarshal.Read<BlockRecord>(bytes);

    public void Write(Span<byte> bytes) => MemoryMarshal.Write(bytes, this);
}
