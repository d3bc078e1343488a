namespace Thornveil;

/// <summary>A furnace at rest between two visits: what lies in it, and the times from which its work is caught up.</summary>
public sealed class TileFurnaceExtraData : TileExtraDataBase
{
    public int srcItemId, srcItemNum;
    public int storeFuelItemId, storeFuelItemNum;
    public int outputId;
    public float outputTimes;
    public int outputItemId, outputItemNum;
    public float preOutputTimePoint;
    public int burningFuelItemId;
    public float burningFuelItemBurnStartTimePoint;

    public TileFurnaceExtraData(byte[]? bytes = null)
    {
        var package = new BytePackage(bytes);
        srcItemId = package.ReadInt();
        srcItemNum = package.ReadInt();
        storeFuelItemId = package.ReadInt();
        storeFuelItemNum = package.ReadInt();
        outputId = package.ReadInt();
        outputTimes = package.ReadFloat();
        outputItemId = package.ReadInt();
        outputItemNum = package.ReadInt();
        preOutputTimePoint = package.ReadFloat();
        burningFuelItemId = package.ReadInt();
        burningFuelItemBurnStartTimePoint = package.ReadFloat();
    }

    public override (int itemId, int itemCount)[] GetItemIdAndItemCountArray() =>
        [(srcItemId, srcItemNum), (storeFuelItemId, storeFuelItemNum), (outputItemId, outputItemNum)];

    protected override void Write(BytePackage package)
    {
        package.WriteInt(srcItemId);
        package.WriteInt(srcItemNum);
        package.WriteInt(storeFuelItemId);
        package.WriteInt(storeFuelItemNum);
        package.WriteInt(outputId);
        package.WriteFloat(outputTimes);
        package.WriteInt(outputItemId);
        package.WriteInt(outputItemNum);
        package.WriteFloat(preOutputTimePoint);
        package.WriteInt(burningFuelItemId);
        package.WriteFloat(burningFuelItemBurnStartTimePoint);
    }
}
