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
    public bool isOpen = bytes is null or [] or [1, ..];

    protected override void Write(BytePackage package) => package.WriteBool(isOpen);
}

/// <summary>The fruit that hangs on a plant.</summary>
public sealed class TileFruitData : TileExtraDataBase
{
    public uint fruitItemId, fruitItemCount;

    public TileFruitData(byte[]? bytes = null)
    {
        var package = new BytePackage(bytes);
        fruitItemId = package.ReadUInt();
        fruitItemCount = package.ReadUInt();
    }

    /// <summary>Without making a record, for every plant that scrolls into view.</summary>
    public static bool NamesAFruit(ReadOnlySpan<byte> bytes) =>
        bytes.Length >= sizeof(uint) && bytes[..sizeof(uint)].ContainsAnyExcept((byte)0);

    public bool HasFruit => fruitItemId != 0 && fruitItemCount != 0;

    protected override void Write(BytePackage package)
    {
        package.WriteUInt(fruitItemId);
        package.WriteUInt(fruitItemCount);
    }
}

/// <summary>The counters of a nest: which creature it breeds, how many are alive, how many at a time, how many at most.</summary>
public sealed class TileNestMemberData : TileExtraDataBase
{
    public int creatureId, creatureNum, createNum, createMaxNum;

    public TileNestMemberData(byte[]? bytes = null)
    {
        var package = new BytePackage(bytes);
        creatureId = package.ReadInt();
        creatureNum = package.ReadInt();
        createNum = package.ReadInt();
        createMaxNum = package.ReadInt();
    }

    public bool openCreate => creatureNum < createMaxNum;

    /// <summary>A full nest is asked again and again, so this makes no record of the bytes.</summary>
    public static bool IsOpen(ReadOnlySpan<byte> bytes) =>
        bytes.Length >= 16 && BinaryPrimitives.ReadInt32BigEndian(bytes[4..]) < BinaryPrimitives.ReadInt32BigEndian(bytes[12..]);

    /// <summary>How many the nest releases next.</summary>
    public int realityCreateNum => Math.Min(createNum, createMaxNum - creatureNum);

    protected override void Write(BytePackage package)
    {
        package.WriteInt(creatureId);
        package.WriteInt(creatureNum);
        package.WriteInt(createNum);
        package.WriteInt(createMaxNum);
    }
}
