namespace Thornveil.Network;

// The segments in which a copy of the world travels. Whether they fit that world is for the receiver to see.

/// <summary>The seed is never told.</summary>
[Message(102, 0)]
public readonly record struct WorldInitSeg_WorldBasic(
    float WorldTime, uint Seed, short Height, short Width, byte Difficulty, bool AllowPvp,
    short Unused = 1) : ILayout<WorldInitSeg_WorldBasic>
{
    public WorldInitSeg_WorldBasic Layout(MessageCodec c) => c.Strictly(
        new WorldInitSeg_WorldBasic(
            c.Field(WorldTime), c.Field(Seed), c.Field(Height), c.Field(Width), c.Field(Difficulty), c.Field(AllowPvp),
            c.Field(Unused)),
        world => IsSide(world.Height) && IsSide(world.Width));

    static bool IsSide(short cells) => cells is >= WorldSize.MinWorldGridAxis and <= WorldSize.MaxWorldGridAxis;
}

/// <summary>A square of the world. They are counted from the lower left, and those at the far edges may be smaller.</summary>
public readonly record struct Section(short Row, short Column) : ILayout<Section>
{
    public const int Side = 32, Cells = Side * Side;

    public int FirstI => Row * Side;
    public int FirstJ => Column * Side;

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
        var head = new WorldInitSeg_TileSection(Section.Layout(c), c.Field(Height), c.Field(Width), []);
        return c.Strictly(head with { Cells = c.Rows(Cells, head.Height * head.Width) });
    }
}

public readonly record struct CellRun(ushort Count, WorldInitTileCell Cell) : ILayout<CellRun>
{
    public const int Bytes = sizeof(ushort) + WorldInitTileCell.Bytes;

    public CellRun Layout(MessageCodec c) => new(c.Field(Count), Cell.Layout(c));
}

[Message(102, 7)]
public readonly record struct WorldInitSeg_TileSectionRle(Section Section, short Height, short Width, IReadOnlyList<CellRun> Runs)
    : ILayout<WorldInitSeg_TileSectionRle>
{
    public WorldInitSeg_TileSectionRle Layout(MessageCodec c) => c.Strictly(
        new WorldInitSeg_TileSectionRle(Section.Layout(c), c.Field(Height), c.Field(Width), c.Rows(Runs)),
        tiles => tiles.Runs.All(run => run.Count > 0) && tiles.Runs.Sum(run => run.Count) == tiles.Height * tiles.Width);
}

public readonly record struct SectionRecord(byte Row, byte Column, byte[] ExtraData) : ILayout<SectionRecord>
{
    public SectionRecord Layout(MessageCodec c) => new(c.Field(Row), c.Field(Column), c.Field(ExtraData));
}

[Message(102, 2)]
public readonly record struct WorldInitSeg_TileExtra(Section Section, IReadOnlyList<SectionRecord> Records)
    : ILayout<WorldInitSeg_TileExtra>
{
    public WorldInitSeg_TileExtra Layout(MessageCodec c) => c.Strictly(
        new WorldInitSeg_TileExtra(Section.Layout(c), c.Rows(Records)),
        extra => extra.Records.Count <= Section.Cells && extra.Records.All(record => record.ExtraData.Length > 0));
}

public readonly record struct SectionLiquid(byte Row, byte Column, LiquidKind Liquid, byte Volume) : ILayout<SectionLiquid>
{
    public SectionLiquid Layout(MessageCodec c) => new(
        c.Field(Row), c.Field(Column), (LiquidKind)c.Field((byte)Liquid), c.Field(Volume));
}

[Message(102, 3)]
public readonly record struct WorldInitSeg_Liquid(Section Section, IReadOnlyList<SectionLiquid> Liquids)
    : ILayout<WorldInitSeg_Liquid>
{
    public WorldInitSeg_Liquid Layout(MessageCodec c) => c.Strictly(
        new WorldInitSeg_Liquid(Section.Layout(c), c.Rows(Liquids)),
        wet => wet.Liquids.Count <= Section.Cells
            && wet.Liquids.All(cell => cell is { Liquid: LiquidKind.Water or LiquidKind.Lava, Volume: > 0 }));
}

public readonly record struct EntitySpawnEntry(
    uint UnitId, int UnitType, short UnitKind, Vector2 Place, CreateType CreateType, int SaddleId,
    InfoBlob Info) : ILayout<EntitySpawnEntry>
{
    public EntitySpawnEntry Layout(MessageCodec c) => new(
        c.Field(UnitId), c.Field(UnitType), c.Field(UnitKind), c.Field(Place), (CreateType)c.Field((byte)CreateType),
        c.Field(SaddleId), c.Field(Info));
}

[Message(102, 4)]
public readonly record struct WorldInitSeg_EntitySnapshot(IReadOnlyList<EntitySpawnEntry> Units)
    : ILayout<WorldInitSeg_EntitySnapshot>
{
    public const int MostUnits = 50;

    public WorldInitSeg_EntitySnapshot Layout(MessageCodec c) =>
        c.Strictly(new WorldInitSeg_EntitySnapshot(c.Rows(Units)), batch => batch.Units.Count is > 0 and <= MostUnits);
}

/// <summary>The ground row of each column.</summary>
[Message(102, 5)]
public readonly record struct WorldInitSeg_BiomeGround(IReadOnlyList<ushort> Heights, int Biomes = 0)
    : ILayout<WorldInitSeg_BiomeGround>
{
    public WorldInitSeg_BiomeGround Layout(MessageCodec c) => c.Strictly(
        new WorldInitSeg_BiomeGround(Biomes: c.Field(Biomes), Heights: c.Rows(Heights)), ground => ground.Biomes == 0);
}

public readonly record struct HeightRun(ushort Count, ushort Height) : ILayout<HeightRun>
{
    public HeightRun Layout(MessageCodec c) => new(c.Field(Count), c.Field(Height));
}

[Message(102, 8)]
public readonly record struct WorldInitSeg_BiomeGroundRle(short Columns, IReadOnlyList<HeightRun> Runs, int Biomes = 0)
    : ILayout<WorldInitSeg_BiomeGroundRle>
{
    public WorldInitSeg_BiomeGroundRle Layout(MessageCodec c) => c.Strictly(
        new WorldInitSeg_BiomeGroundRle(Biomes: c.Field(Biomes), Columns: c.Field(Columns), Runs: c.Rows(Runs)),
        ground => ground.Biomes == 0 && ground.Runs.All(run => run.Count > 0)
            && ground.Runs.Sum(run => run.Count) == ground.Columns);
}

[Message(102, 6)]
public readonly record struct WorldInitSeg_Done : ILayout<WorldInitSeg_Done>
{
    public WorldInitSeg_Done Layout(MessageCodec c) => c.Strictly(this);
}
