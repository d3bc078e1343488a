namespace Thornveil.Network;

/// <summary>A run of equal values.</summary>
interface IRun
{
    ushort Count { get; }
}

/// <summary>The pieces of layout that several segments of a world's copy share, each with the rules that it must keep.</summary>
static class SegmentRules
{
    // How the texts of faults begin.
    public const string Tag = "[NetWorldInitReceiver]";
    public const string OfTiles = $"{Tag} 丢弃非法 TileSection: TileSection";
    public const string OfGround = $"{Tag} 丢弃非法 BiomeAndGround: BiomeGround";

    public static (Section Section, short Height, short Width) TileHead(
        MessageCodec c, Section section, short height, short width)
    {
        if (!c.Has(4 * sizeof(short))) c.Refuse($"{OfTiles} payload 长度不足");
        section = section.Layout(c);
        height = c.Field(height);
        width = c.Field(width);
        if (section.Row < 0 || section.Column < 0) c.Refuse($"{OfTiles} 分片坐标非法 ({section.Row},{section.Column})");
        if (height is < 1 or > Section.Side || width is < 1 or > Section.Side) c.Refuse($"{OfTiles} 尺寸非法 {width}x{height}");
        return (section, height, width);
    }

    /// <summary>Before a list of some of a section's cells.</summary>
    public static (Section Section, int Count) ListHead<T>(MessageCodec c, Section section, IReadOnlyList<T> rows, string name)
    {
        if (!c.Has(3 * sizeof(short))) c.Refuse($"{Tag} {name} payload 长度不足");
        section = section.Layout(c);
        int count = c.CountOf(rows);
        if (section.Row < 0 || section.Column < 0 || count > Section.Cells)
            c.Refuse($"{Tag} {name} 头非法 section=({section.Row},{section.Column}) count={count}");
        return (section, count);
    }

    public static short GroundHead(MessageCodec c, short columns)
    {
        if (!c.Has(3 * sizeof(short))) c.Refuse($"{Tag} BiomeAndGround payload 长度不足");
        ushort biomes = c.Field(default(ushort));
        ushort reserved = c.Field(default(ushort));
        columns = c.Field(columns);
        if (biomes != 0 || reserved != 0) c.Refuse($"{OfGround} 保留字段非法 biomeCount={biomes} reserved={reserved}");
        if (columns < 0) c.Refuse($"{OfGround} columnCount 非法 {columns}");
        return columns;
    }

    /// <summary>Exactly this many bytes must follow.</summary>
    public static void ExpectRest(MessageCodec c, int bytes, string subject)
    {
        if (c.IsChecking && c.Unread != bytes)
            c.Refuse($"{subject} 长度不匹配 expected={c.Length - c.Unread + bytes} actual={c.Length}");
    }

    /// <summary>A count and the runs, which end the segment and must add up to the total.</summary>
    public static IReadOnlyList<T> RunsOf<T>(MessageCodec c, IReadOnlyList<T> runs, int bytesARun, int total, string subject)
        where T : struct, ILayout<T>, IRun
    {
        if (!c.Has(sizeof(ushort))) c.Refuse($"{subject} RLE 头长度不足");
        int count = c.CountOf(runs);
        if (!c.IsChecking) return c.Rows(runs, count);

        if (total == 0 && count > 0) c.Refuse($"{subject} 空列不应包含 run={count}");
        if (total > 0 && (count == 0 || count > total)) c.Refuse($"{subject} RLE runCount 非法 {count}");
        ExpectRest(c, count * bytesARun, $"{subject} RLE");
        runs = c.Rows(runs, count);

        int emitted = 0;
        for (int index = 0; index < runs.Count && c.IsChecking; index++)
        {
            int repeats = runs[index].Count;
            if (repeats == 0 || repeats > total - emitted)
                c.Refuse($"{subject} RLE repeat 越界 repeat={repeats} emitted={emitted}/{total}");
            emitted += repeats;
        }
        if (emitted < total) c.Refuse($"{subject} RLE 展开数量不匹配 {emitted}/{total}");
        return runs;
    }
}
