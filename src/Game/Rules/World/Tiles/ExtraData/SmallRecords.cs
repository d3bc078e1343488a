using System.Buffers.Binary;

namespace Thornveil;

/// <summary>The one item on show in a frame, on a stand or on a plate.</summary>
public sealed class TileSingleContainerEventData : TileExtraDataBase
{
    public int itemId, itemNum;

    public TileSingleContainerEventData(byte[]? bytes = null)
    {
        var package = new BytePackage(bytes);
        itemId = package.ReadInt();
        itemNum = package.ReadInt();
    }

    public override (int itemId, int itemCount)[] GetItemIdAndItemCountArray() => [(itemId, itemNum)];

    protected override void Write(BytePackage package)
    {
        package.WriteInt(itemId);
        package.WriteInt(itemNum);
    }
}

/// <summary>The switch of a lamp or fireplace. A lamp that was never touched is on.</summary>
public sealed class TileLightData(byte[]? bytes = null) : TileExtraDataBase
{
    public bool isOpen = IsOn(bytes);

    public static bool IsFor(Cell tile) =>
        tile is { Type: TileTypeConst.Light } or { Type: TileTypeConst.LargeDecoration, State: TileStateConst.Fireplace };

    /// <summary>For a picture, which asks in every frame and must leave no garbage.</summary>
    public static bool IsOn(byte[]? bytes) => bytes is null or [] or [1, ..];

    protected override void Write(BytePackage package) => package.WriteBool(isOpen);
}

/// <summary>The fruit that hangs on a plant.</summary>
public record struct TileFruitData(uint fruitItemId, uint fruitItemCount)
{
    public TileFruitData(ReadOnlySpan<byte> bytes) : this((uint)Numbers.At(bytes, 0), (uint)Numbers.At(bytes, 1)) { }

    public readonly bool HasFruit => fruitItemId != 0 && fruitItemCount != 0;

    public readonly byte[] InCode() => Numbers.InCode((int)fruitItemId, (int)fruitItemCount);
}

/// <summary>The counters of a nest: which creature it breeds, how many are alive, how many at a time, how many at most.</summary>
public record struct TileNestMemberData(int creatureId, int creatureNum, int createNum, int createMaxNum)
{
    public TileNestMemberData(ReadOnlySpan<byte> bytes)
        : this(Numbers.At(bytes, 0), Numbers.At(bytes, 1), Numbers.At(bytes, 2), Numbers.At(bytes, 3)) { }

    public readonly bool openCreate => creatureNum < createMaxNum;

    /// <summary>How many the nest releases next.</summary>
    public readonly int realityCreateNum => Math.Min(createNum, createMaxNum - creatureNum);

    public readonly byte[] InCode() => Numbers.InCode(creatureId, creatureNum, createNum, createMaxNum);
}

/// <summary>For records of nothing but numbers, which are read so often that reading them must leave no garbage.</summary>
file static class Numbers
{
    /// <summary>0 beyond the end.</summary>
    public static int At(ReadOnlySpan<byte> bytes, int index) =>
        bytes.Length >= (index + 1) * sizeof(int) ? BinaryPrimitives.ReadInt32BigEndian(bytes[(index * sizeof(int))..]) : 0;

    public static byte[] InCode(params ReadOnlySpan<int> numbers)
    {
        byte[] bytes = new byte[numbers.Length * sizeof(int)];
        for (int index = 0; index < numbers.Length; index++)
            BinaryPrimitives.WriteInt32BigEndian(bytes.AsSpan(index * sizeof(int)), numbers[index]);
        return bytes;
    }
}
