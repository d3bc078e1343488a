using System.Buffers.Binary;
using System.Text;
using System.Text.Json.Nodes;
using Thornveil.MapEditor;

namespace Thornveil.Tests;

/// <summary>A package taken apart, to be damaged and zipped again with digests that fit the damage.</summary>
sealed class Package(MapDocument map)
{
    public JsonObject Manifest = JsonNode.Parse(ManifestFile.Write(map.Manifest))!.AsObject();
    public byte[] Cells = CellsFile.Write(map), Objects = ObjectsFile.Write(map);
    public string? ManifestText;
    public string? LeftOut;
    public Action<byte[]>? AfterZipping;

    public static void Poke(byte[] bytes, int offset, int value) =>
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(offset), value);

    /// <summary>Changes the length that the zip's directory declares for the first entry, the manifest.</summary>
    public void LieAboutLength(Func<int, int> lie) => AfterZipping = zip =>
    {
        int lengthField = zip.AsSpan().IndexOf("PK\x01\x02"u8) + 24;
        Poke(zip, lengthField, lie(BitConverter.ToInt32(zip, lengthField)));
    };

    public byte[] Zip()
    {
        Seal("cellsSha256", Cells);
        Seal("objectsSha256", Objects);
        (string Name, byte[] Bytes)[] files =
        [
            ("manifest.json", Encoding.UTF8.GetBytes(ManifestText ?? Manifest.ToJsonString() + "  ")),
            ("cells.bin", Cells), ("objects.bin", Objects), ("thumbnail.png", [1]),
        ];
        var stream = new MemoryStream();
        PackageZip.Write(stream, files.Where(file => file.Name != LeftOut));
        byte[] zip = stream.ToArray();
        AfterZipping?.Invoke(zip);
        return zip;
    }

    void Seal(string key, byte[] file)
    {
        if (Manifest[key]?.ToString() == "") Manifest[key] = MapPackageCodec.ComputeSha256(file).ToUpperInvariant();
    }
}
