using static Thornveil.Network.SegmentRules;

namespace Thornveil.Network;

// The segments in which a copy of the world travels. Whether they fit that world is for the receiver to see.

/// <summary>The seed is always sent as 0.</summary>
[Message(102, 0)]
public readonly record struct WorldInitSeg_WorldBasic(
    float WorldTime, uint Seed, short Height, short Width, byte Difficulty, bool AllowPvp,
    short Unused = 1) : ILayout<WorldInitSeg_WorldBasic>
{
    const int Bytes = 18;

    public WorldInitSeg_WorldBasic Layout(MessageCodec c)
    {
        if (c.IsChecking && c.Length != Bytes) c.Refuse($"{Tag} WorldBasic 长度非法 expected={Bytes} actual={c.Length}");
        var world = new WorldInitSeg_WorldBasic(
            c.Field(WorldTime), c.Field(Seed), c.Field(Height), c.Field(Width), c.Field(Difficulty), c.Field(AllowPvp),
            c.Field(Unused));
        if (!IsSide(world.Height) || !IsSide(world.Width)) c.Refuse($"{Tag} WorldBasic 世界尺寸非法 {world.Width}x{world.Height}");
        return world;
    }

    static bool IsSide(short cells) => cells is >= WorldSize.MinWorldGridAxis and <= WorldSize.MaxWorldGridAxis;
}

/// <summary>A square of the world. They are counted from the lower left, and those at the far edges may be smaller.</summary>
public readonly record struct Section(short Row, short Column) : ILayout<Section>
{
    public const int Side = 32, Cells = Side * Side;

    public int FirstI => Row * Side;
    public int FirstJ => Column * Side;

    public static bool Holds(byte row, byte column) => row < Side && column < Side;

    public static int Across(int cells) => (cells + Side - 1) / Side;

    public static int CountIn(TileGrid grid) => Across(grid.Height) * Across(grid.Width);

    public static Section Numbered(int index, TileGrid grid) =>
        new((short)(index / Across(grid.Width)), (short)(index % Across(grid.Width)));

    /// <summary>0 for a section that lies outside.</summary>
    public short HeightIn(TileGrid grid) => (short)(Row < 0 ? 0 : Math.Clamp(grid.Height - FirstI, 0, Side));

    /// <inheritdoc cref="HeightIn"/>
    public short WidthIn(TileGrid grid) => (short)(Column < 0 ? 0 : Math.Clamp(grid.Width - FirstJ, 0, Side));

    public Section Layout(MessageCodec c) => new(c.Field(Row), c.Field(Column));
}

public readonly record struct WorldInitTileCell(short TileType, byte TileState, short WallType, byte WallState, byte TileShape)
    : ILayout<WorldInitTileCell>
{
    public const int Bytes = 7;

    public WorldInitTileCell Layout(MessageCodec c) => new(
        c.Field(TileType), c.Field(TileState), c.Field(WallType), c.Field(WallState), c.Field(TileShape));
}

/// <summary>Row by row from the bottom.</summary>
[Message(102, 1)]
public readonly record struct WorldInitSeg_TileSection(
    Section Section, short Height, short Width, IReadOnlyList<WorldInitTileCell> Cells) : ILayout<WorldInitSeg_TileSection>
{
    public WorldInitSeg_TileSection Layout(MessageCodec c)
    {
        var (section, height, width) = TileHead(c, Section, Height, Width);
        ExpectRest(c, height * width * WorldInitTileCell.Bytes, $"{OfTiles} RAW");
        return new(section, height, width, c.Rows(Cells, height * width));
    }
}

public readonly record struct CellRun(ushort Count, WorldInitTileCell Cell) : ILayout<CellRun>, IRun
{
    public const int Bytes = sizeof(ushort) + WorldInitTileCell.Bytes;

    public CellRun Layout(MessageCodec c) => new(c.Field(Count), Cell.Layout(c));
}

[Message(102, 7)]
public readonly record struct WorldInitSeg_TileSectionRle(Section Section, short Height, short Width, IReadOnlyList<CellRun> Runs)
    : ILayout<WorldInitSeg_TileSectionRle>
{
    public WorldInitSeg_TileSectionRle Layout(MessageCodec c)
    {
        var (section, height, width) = TileHead(c, Section, Height, Width);
        return new(section, height, width, RunsOf(c, Runs, CellRun.Bytes, total: height * width, OfTiles));
    }
}

public readonly record struct TileExtraEntry(byte Row, byte Column, byte[] ExtraData) : ILayout<TileExtraEntry>
{
    const int HeadBytes = 3;

    public TileExtraEntry Layout(MessageCodec c)
    {
        if (!c.Has(HeadBytes)) c.Refuse($"{Tag} TileExtra 条目头截断 index={c.RowIndex}");
        byte row = c.Field(Row);
        byte column = c.Field(Column);
        int length = c.LengthOf(ExtraData);
        if (!Section.Holds(row, column) || length == 0 || !c.Has(length))
            c.Refuse($"{Tag} TileExtra 条目非法 index={c.RowIndex} local=({row},{column}) dataLen={length}");
        return new(row, column, c.Field(ExtraData, length));
    }
}

[Message(102, 2)]
public readonly record struct WorldInitSeg_TileExtra(Section Section, IReadOnlyList<TileExtraEntry> Records)
    : ILayout<WorldInitSeg_TileExtra>
{
    public WorldInitSeg_TileExtra Layout(MessageCodec c)
    {
        var (section, count) = ListHead(c, Section, Records, "TileExtra");
        var records = c.Rows(Records, count);
        if (c.Unread > 0) c.Refuse($"{Tag} TileExtra 存在尾随字节 {c.Unread}");
        return new(section, records);
    }
}

public readonly record struct LiquidEntry(byte Row, byte Column, LiquidKind Liquid, byte Volume) : ILayout<LiquidEntry>
{
    public const int Bytes = 4;

    public LiquidEntry Layout(MessageCodec c)
    {
        var cell = new LiquidEntry(c.Field(Row), c.Field(Column), (LiquidKind)c.Field((byte)Liquid), c.Field(Volume));
        bool isWet = cell is { Liquid: LiquidKind.Water or LiquidKind.Lava, Volume: > 0 };
        if (!Section.Holds(cell.Row, cell.Column) || !isWet)
            c.Refuse($"{Tag} LiquidSection 条目非法 index={c.RowIndex} "
                + $"local=({cell.Row},{cell.Column}) type={(byte)cell.Liquid} volume={cell.Volume}");
        return cell;
    }
}

[Message(102, 3)]
public readonly record struct WorldInitSeg_Liquid(Section Section, IReadOnlyList<LiquidEntry> Liquids)
    : ILayout<WorldInitSeg_Liquid>
{
    public WorldInitSeg_Liquid Layout(MessageCodec c)
    {
        var (section, count) = ListHead(c, Section, Liquids, "LiquidSection");
        ExpectRest(c, count * LiquidEntry.Bytes, $"{Tag} LiquidSection");
        return new(section, c.Rows(Liquids, count));
    }
}

public readonly record struct EntitySpawnEntry(
    uint UnitId, int UnitType, short UnitKind, Vector2 Place, CreateType CreateType, int SaddleId,
    InfoBlob Info) : ILayout<EntitySpawnEntry>
{
    const int FixedBytes = 24;

    public EntitySpawnEntry Layout(MessageCodec c)
    {
        if (!c.Has(FixedBytes)) c.Refuse($"{Tag} EntitySnapshot 固定字段截断 index={c.RowIndex}");
        var entry = new EntitySpawnEntry(
            c.Field(UnitId), c.Field(UnitType), c.Field(UnitKind), c.Field(Place), (CreateType)c.Field((byte)CreateType),
            c.Field(SaddleId), Info: default);
        int length = c.LengthOf(Info.Span);
        if (!c.Has(length)) c.Refuse($"{Tag} EntitySnapshot info 截断 index={c.RowIndex} len={length}");
        return entry with { Info = c.Field(Info, length) };
    }
}

[Message(102, 4)]
public readonly record struct WorldInitSeg_EntitySnapshot(IReadOnlyList<EntitySpawnEntry> Units)
    : ILayout<WorldInitSeg_EntitySnapshot>
{
    public const int MaxUnits = 50;

    public WorldInitSeg_EntitySnapshot Layout(MessageCodec c)
    {
        if (!c.Has(sizeof(ushort))) c.Refuse($"{Tag} EntitySnapshot payload 长度不足");
        int count = c.CountOf(Units);
        if (count is 0 or > MaxUnits) c.Refuse($"{Tag} EntitySnapshot count 非法 {count}");
        var units = c.Rows(Units, count);
        if (c.Unread > 0) c.Refuse($"{Tag} EntitySnapshot 存在尾随字节 {c.Unread}");
        return new(units);
    }
}

/// <summary>The ground row of each column.</summary>
[Message(102, 5)]
public readonly record struct WorldInitSeg_BiomeGround(IReadOnlyList<ushort> Heights) : ILayout<WorldInitSeg_BiomeGround>
{
    public WorldInitSeg_BiomeGround Layout(MessageCodec c)
    {
        short columns = GroundHead(c, (short)(Heights?.Count ?? 0));
        ExpectRest(c, columns * sizeof(ushort), $"{OfGround} RAW");
        return new(c.Rows(Heights!, columns));
    }
}

public readonly record struct HeightRun(ushort Count, ushort Height) : ILayout<HeightRun>, IRun
{
    public const int Bytes = 2 * sizeof(ushort);

    public HeightRun Layout(MessageCodec c) => new(c.Field(Count), c.Field(Height));
}

[Message(102, 8)]
public readonly record struct WorldInitSeg_BiomeGroundRle(short Columns, IReadOnlyList<HeightRun> Runs)
    : ILayout<WorldInitSeg_BiomeGroundRle>
{
    public WorldInitSeg_BiomeGroundRle Layout(MessageCodec c)
    {
        short columns = GroundHead(c, Columns);
        return new(columns, RunsOf(c, Runs, HeightRun.Bytes, total: columns, OfGround));
    }
}

[Message(102, 6)]
public readonly record struct WorldInitSeg_Done : ILayout<WorldInitSeg_Done>
{
    public WorldInitSeg_Done Layout(MessageCodec c)
    {
        if (c.Unread > 0) c.Refuse($"{Tag} Done 长度非法 {c.Length}");
        return this;
    }
}
