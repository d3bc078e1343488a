using Vesk.Utils;

namespace Benchmarks;

sealed class CodecBench() : BenchGroup("codec")
{
    /// <summary>Four values each.</summary>
    const int Records = 250_000;

    public override void Run(Report report)
    {
        var random = new Random(1);
        // Eighths below a million are within what the codec's floats hold exactly.
        var records = Enumerable.Range(0, Records)
            .Select(_ => (random.Next(), random.NextInt64(), (short)random.Next(), random.Next(-8_000_000, 8_000_000) / 8f))
            .ToArray();

        var standard = report.Reference("the standard binary writer and reader", Timing.Of(() => ThroughStandard(records)));
        report.Add("a million values written and read back", Timing.Of(() => ThroughPackage(records)),
            standard, Budget.TimesTheReference(5));
    }

    static void ThroughPackage((int, long, short, float)[] records)
    {
        var package = new BytePackage();
        foreach (var (first, second, third, fourth) in records)
        {
            package.WriteInt(first);
            package.WriteLong(second);
            package.WriteShort(third);
            package.WriteFloat(fourth);
        }
        package.EndWrite();
        foreach (var record in records)
            Check(record == (package.ReadInt(), package.ReadLong(), package.ReadShort(), package.ReadFloat()));
    }

    static void ThroughStandard((int, long, short, float)[] records)
    {
        var stream = new MemoryStream();
        var writer = new BinaryWriter(stream);
        foreach (var (first, second, third, fourth) in records)
        {
            writer.Write(first);
            writer.Write(second);
            writer.Write(third);
            writer.Write(fourth);
        }
        var reader = new BinaryReader(new MemoryStream(stream.ToArray()));
        foreach (var record in records)
            Check(record == (reader.ReadInt32(), reader.ReadInt64(), reader.ReadInt16(), reader.ReadSingle()));
    }

    static void Check(bool cameBack)
    {
        if (!cameBack) throw new InvalidDataException("A value came back changed.");
    }
}
