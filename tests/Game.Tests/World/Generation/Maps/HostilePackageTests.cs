using System.Text.Json;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace Thornveil.Tests;

/// <summary>Packages made to do harm: their digests fit, so every part of the reader and the validator meets them.</summary>
public class HostilePackageTests : GameFixture
{
    const int Rounds = 1500;
    const long MaxBytesARound = 20 << 20;

    static readonly int[] Extremes = [-1, 0, 1, short.MaxValue, ushort.MaxValue, 1_000_000, 4 << 20, int.MaxValue, int.MinValue];

    XorShift32 random = new(8);

    [Fact]
    public void DamageAnywhereIsRefusedOrJudgedAndNeverTakesMuchMemory()
    {
        var house = WorldBuildingResourceLoader.Load(WorldBuildingResourceLoader.Folder + "Snow-SmallSnowTown");
        house.Manifest.cellsSha256 = house.Manifest.objectsSha256 = "";
        var refused = 0;
        var judged = 0;

        for (int round = 0; round < Rounds; round++)
        {
            byte[] zip = Damaged(new Package(house), round);
            long before = GC.GetAllocatedBytesForCurrentThread();
            if (Read(zip) is not { } map) refused++;
            else if (!MapDocumentRuntimeHydrator.TryPrepare(map, out _, out _)) judged++;
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, MaxBytesARound);
        }
        Assert.True(refused > Rounds / 4 && judged > Rounds / 20, $"{refused} refused, {judged} judged");
    }

    [Fact]
    public void ChestsThatNameTheirLastPossibleSlotCostNoMoreThanOthers()
    {
        var map = SampleMaps.Empty(40, 25);
        var farSlot = new TileChestData();
        farSlot.AddItem(ItemIDConst.ITEM_ID_Apple, 1, short.MaxValue);
        for (int index = 0; index < map.CellCount; index++)
        {
            map.SetCellByIndex(index, new() { tileType = TileTypeConst.Chest });
            map.Extras.Add(index, new() { cellIndex = index, extraType = "Chest/v1", payload = farSlot.InCode() });
        }

        long before = GC.GetAllocatedBytesForCurrentThread();
        MapDocumentValidator.Validate(map);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, MaxBytesARound);
    }

    /// <summary>Any other kind of failure is a fault of the reader, and fails the test.</summary>
    static MapDocument? Read(byte[] zip)
    {
        try
        {
            return MapPackageCodec.ReadFromZipBytes(zip);
        }
        catch (Exception refusal) when (refusal is InvalidDataException or EndOfStreamException or JsonException
            or MapSizeException || refusal.Message.StartsWith("稀疏数据引用了越界格子"))
        {
            return null;
        }
    }

    byte[] Damaged(Package package, int round)
    {
        switch (round % 5)
        {
            case 0: package.AfterZipping = Scramble; break;
            case 1: Scramble(package.Cells); break;
            case 2: package.Manifest[random.NextInt(package.Manifest.Count)] = Extreme(); break;
            default: Scramble(package.Objects); break;
        }
        return package.Zip();
    }

    void Scramble(byte[] bytes)
    {
        for (int left = random.NextInt(1, 4); left > 0; left--)
        {
            int at = random.NextInt(bytes.Length - sizeof(int));
            if (random.NextFloat() < 0.5f) Package.Poke(bytes, at, Extreme());
            else bytes[at] = (byte)random.NextUInt();
        }
    }

    int Extreme() => Extremes[random.NextInt(Extremes.Length)];
}
