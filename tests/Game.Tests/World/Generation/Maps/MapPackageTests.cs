using Thornveil.MapEditor;
using static Thornveil.Tests.Package;

namespace Thornveil.Tests;

public class MapPackageTests
{
    // Where the fields lie in the files of the furnished sample.
    const int Width = 8, ChunkCount = 20, FirstChunk = 24, RawLength = 28, PackedLength = 32;
    const int ExtraCount = 8, ExtraCell = 12, ExtraTypeLength = 16, ExtraPayloadLength = 28;

    static readonly Dictionary<string, (Action<Package> Damage, string Message)> Damages = new()
    {
        ["no manifest"] = (p => p.LeftOut = "manifest.json", "地图压缩包缺少 manifest.json"),
        ["no objects"] = (p => p.LeftOut = "objects.bin", "地图压缩包缺少 objects.bin"),
        ["entry claims a gigabyte"] = (p => p.LieAboutLength(_ => 1 << 30), "manifest.json 文件大小非法"),
        ["entry shorter than it claims"] = (p => p.LieAboutLength(length => length + 1), "manifest.json 数据不完整"),
        ["entry longer than it claims"] = (p => p.LieAboutLength(length => length - 1), "manifest.json 数据不完整"),
        ["entry without its header"] = (p => p.AfterZipping = zip => zip[0]++, "manifest.json 数据不完整"),
        ["manifest of nothing"] = (p => p.ManifestText = "null", "manifest.json 无法解析"),
        ["later schema"] = (p => p.Manifest["schemaVersion"] = 2, "不支持的地图版本: 2"),
        ["too wide"] = (p => p.Manifest["width"] = 2561, "地图宽度超出允许范围"),
        ["too low"] = (p => p.Manifest["height"] = 2, "地图高度超出允许范围"),
        ["wrong digest"] = (p => p.Manifest["cellsSha256"] = new string('0', 64), "cells.bin 哈希校验失败"),
        ["no digest"] = (p => p.Manifest.Remove("objectsSha256"), "objects.bin 哈希校验失败"),
        ["cells magic"] = (p => p.Cells[3]++, "cells.bin 魔数错误"),
        ["cells of another size"] = (p => Poke(p.Cells, Width, 34), "cells.bin 头信息与 manifest 不一致"),
        ["too many chunks"] = (p => Poke(p.Cells, ChunkCount, 5), "cells.bin Chunk 数量非法"),
        ["chunk outside"] = (p => Poke(p.Cells, FirstChunk, -1), "cells.bin Chunk 索引非法或重复"),
        ["chunk twice"] = (p => Poke(p.Cells, SecondChunk(p), 0), "cells.bin Chunk 索引非法或重复"),
        ["wrong raw length"] = (p => Poke(p.Cells, RawLength, 8), "cells.bin Chunk 长度非法"),
        ["huge packed length"] = (p => Poke(p.Cells, PackedLength, int.MaxValue), "cells.bin Chunk 长度非法"),
        ["chunk cut short"] = (p => p.Cells = p.Cells[..^1], "cells.bin Chunk 数据不完整"),
        ["chunk inflates too far"] = (PassFullChunkAsEdge, "Chunk 解压长度不一致"),
        ["byte after the cells"] = (p => p.Cells = [.. p.Cells, 0], "cells.bin 存在未识别的尾部数据"),
        ["objects version"] = (p => p.Objects[4]++, "objects.bin 头信息错误"),
        ["negative count"] = (p => Poke(p.Objects, ExtraCount, -1), "objects.bin 记录数量非法"),
        ["huge count"] = (p => Poke(p.Objects, ExtraCount, 1_000_001), "objects.bin 记录数量非法"),
        ["huge text"] = (p => Poke(p.Objects, ExtraTypeLength, 65536), "字符串长度非法"),
        ["huge payload"] = (p => Poke(p.Objects, ExtraPayloadLength, (4 << 20) + 1), "对象扩展数据长度非法"),
        ["payload past the end"] = (p => Poke(p.Objects, ExtraPayloadLength, 4 << 20), new EndOfStreamException().Message),
        ["extra outside the map"] = (p => Poke(p.Objects, ExtraCell, 33 * 40), "稀疏数据引用了越界格子: 1320"),
        ["more extras than cells"] = (p => Poke(p.Objects, ExtraCount, 1321), "这张地图放不下 1321 个附加数据"),
        ["objects over each other"] = (p => p.Objects = Crowd(LayTwoCarpets), "这张地图放不下 1000 个占位格"),
        ["more creatures than cells"] = (p => p.Objects = Crowd(map => Repeat(map.Entities, 1321)), "这张地图放不下 1321 个实体"),
        ["countless markers"] = (p => p.Objects = Crowd(map => Repeat(map.Markers, 1001)), "这张地图放不下 1001 个标记"),
        ["endless name"] = (p => p.Manifest["displayName"] = new string('岛', 1001), "地图名称过长"),
        ["byte after the objects"] = (p => p.Objects = [.. p.Objects, 0], "objects.bin 存在未识别的尾部数据"),
    };

    public static TheoryData<string> DamageNames => [.. Damages.Keys];

    [Theory, MemberData(nameof(DamageNames))]
    public void ADamagedPackageIsRefusedWithItsMessage(string name)
    {
        var package = new Package(SampleMaps.Furnished());
        Damages[name].Damage(package);
        byte[] zip = package.Zip();
        var refusal = Assert.ThrowsAny<Exception>(() => MapPackageCodec.ReadFromZipBytes(zip));
        Assert.Equal(Damages[name].Message, refusal.Message);
    }

    [Fact]
    public void AMapComesBackAsItWasWritten()
    {
        var map = SampleMaps.Furnished();
        var read = MapPackageCodec.ReadFromZipBytes(new Package(map).Zip());

        Assert.Equal(map.CloneCells(), read.CloneCells());
        Assert.Equivalent(map.Extras.Values.ToList(), read.Extras.Values.ToList(), strict: true);
        Assert.Equivalent(map.MultiTiles.Values.ToList(), read.MultiTiles.Values.ToList(), strict: true);
        Assert.Equivalent(map.Entities, read.Entities, strict: true);
        Assert.Equivalent(map.Markers, read.Markers, strict: true);
        Assert.Equal(map.Manifest, read.Manifest with { cellsSha256 = "", objectsSha256 = "" });
        Assert.False(read.IsDirty);
    }

    [Fact]
    public void TheFilesKeepTheirPublishedLayout()
    {
        var empty = new Package(SampleMaps.Empty(3, 4));
        Assert.Equal("54434D31" + "01000000" + "03000000" + "04000000" + "20000000" + "00000000",
            Convert.ToHexString(empty.Cells));
        Assert.Equal("54434F31" + "01000000" + new string('0', 32), Convert.ToHexString(empty.Objects));
        Assert.Equal(
            "schemaVersion workGuid displayName author workType width height spawnI spawnJ gameVersion " +
            "createdUtcTicks modifiedUtcTicks cellsSha256 objectsSha256",
            string.Join(' ', empty.Manifest.Select(field => field.Key)));

        byte[] firstCell = new byte[8];
        var packed = new MemoryStream(new Package(SampleMaps.Furnished()).Cells[(PackedLength + 4)..]);
        new System.IO.Compression.DeflateStream(packed, System.IO.Compression.CompressionMode.Decompress).ReadExactly(firstCell);
        Assert.Equal("FEFF030504060708", Convert.ToHexString(firstCell));
    }

    /// <summary>The objects of another map, which the sample's size has no place for.</summary>
    static byte[] Crowd(Action<MapDocument> fill)
    {
        var map = SampleMaps.Empty();
        fill(map);
        return ObjectsFile.Write(map);
    }

    static void Repeat<T>(List<T> records, int count) where T : new() => records.AddRange(Enumerable.Repeat(new T(), count));

    static void LayTwoCarpets(MapDocument map)
    {
        var carpet = new MultiTileSnapshot { occupiedCellIndices = [.. Enumerable.Range(0, 1000)] };
        map.MultiTiles.Add(0, carpet);
        map.MultiTiles.Add(1, carpet);
    }

    static int SecondChunk(Package package) => PackedLength + 4 + BitConverter.ToInt32(package.Cells, PackedLength);

    static void PassFullChunkAsEdge(Package package)
    {
        Poke(package.Cells, FirstChunk, 1);
        Poke(package.Cells, RawLength, 32 * 8);
    }
}
