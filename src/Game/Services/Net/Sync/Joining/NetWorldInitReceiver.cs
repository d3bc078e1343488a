using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>Takes the host's world in, segment by segment. One that does not fit the world is dropped as a whole.</summary>
public sealed class NetWorldInitReceiver : RoomSubject
{
    const float BasicsShare = 0.05f, SectionsShare = 0.8f;

    readonly HashSet<Section> sections = [];
    readonly Dictionary<uint, EntitySpawnEntry> units = [];

    /// <summary>Null except while a copy is under way.</summary>
    ReceivedCells? cells;

    /// <summary>The grid that a whole copy has brought to life.</summary>
    TileGrid? livingGrid;

    static TileGrid Grid => Tiles.Grid;

    protected internal override void Begin()
    {
        FromHost<WorldInitSeg_WorldBasic>(BeginCopy);
        Segment<WorldInitSeg_TileSectionRle>(tiles => TakeTiles(tiles.Section, tiles.Height, tiles.Width, tiles.Runs));
        Segment<WorldInitSeg_TileSection>(tiles =>
            TakeTiles(tiles.Section, tiles.Height, tiles.Width, [.. tiles.Cells.Select(cell => new CellRun(1, cell))]));
        Segment<WorldInitSeg_TileExtra>(TakeRecords);
        Segment<WorldInitSeg_Liquid>(TakeLiquids);
        Segment<WorldInitSeg_EntitySnapshot>(TakeUnits);
        Segment<WorldInitSeg_BiomeGround>(ground => TakeGround([.. ground.Heights]));
        Segment<WorldInitSeg_BiomeGroundRle>(ground =>
            TakeGround([.. ground.Runs.SelectMany(run => Enumerable.Repeat(run.Height, run.Count))]));
        FromHost<WorldInitSeg_Done>(_ => EndCopy());
    }

    protected internal override void OnResync()
    {
        cells = null;
        sections.Clear();
        units.Clear();
    }

    /// <summary>The rest of a copy that a dropped line has torn may still come, and is of no use.</summary>
    void Segment<T>(Func<T, bool> tryTake) where T : struct, ILayout<T> => FromHost<T>(segment =>
    {
        if (cells is not null && !tryTake(segment)) Log.WarningOnce($"[NetWorldInitReceiver] {typeof(T).Name} 越出世界边界");
    });

    void BeginCopy(WorldInitSeg_WorldBasic world)
    {
        if (!WorldSize.TryLimitWorldSize(world.Height, world.Width, out _, out string refusal))
        {
            ThornveilNetworkSession.Instance.StopNetworkReconnectAndForceExit("world_too_large", $"加入房间失败：{refusal}");
            return;
        }

        Room.Subject<Arrival>().ExpectWorld();
        if (WorldSize.ReconfigureWorldTileGridForMultiplayer(world.Height, world.Width))
        {
            Tiles.BuildGrid();
            MiniMapSystem.ResetColors();
        }
        cells = new(Tiles, isBlank: Grid != livingGrid);

        float time = Math.Max(0, world.WorldTime);
        NetPvpSettings.AllowPvp = world.AllowPvp;
        World.GetSystem<WorldTimeSystem>().SetWorldTime(time);
        var description = WorldCtrl.Instance.WorldInfo;
        WorldCtrl.Instance.ApplyWorldInfoPatch(description with { difficult = world.Difficulty, worldTime = time });
        Room.Door.WorldInitProgress = BasicsShare;
        Room.SendToHost(new C2H_ReceiveWorldBasic());
    }

    bool TakeTiles(Section section, short height, short width, IReadOnlyList<CellRun> runs)
    {
        if (height * width == 0 || (height, width) != (section.HeightIn(Grid), section.WidthIn(Grid))) return false;
        if (sections.Add(section)) cells!.Write(section, runs);
        Room.Door.WorldInitProgress = Math.Max(BasicsShare, SectionsShare * sections.Count / Section.CountIn(Grid));
        return true;
    }

    bool TakeRecords(WorldInitSeg_TileExtra extra)
    {
        if (!extra.Records.All(record => CellOf(extra.Section, record.Row, record.Column).Exists)) return false;
        foreach (var (row, column, bytes) in extra.Records) cells!.Records[CellOf(extra.Section, row, column)] = bytes;
        return true;
    }

    bool TakeLiquids(WorldInitSeg_Liquid wet)
    {
        if (!wet.Liquids.All(cell => CellOf(wet.Section, cell.Row, cell.Column).Exists)) return false;

        // They stay asleep, or they would run into sections that have not come yet. The host names those that move.
        foreach (var (row, column, liquid, volume) in wet.Liquids)
            CellOf(wet.Section, row, column).WriteLiquids(
                water: liquid == LiquidKind.Water ? volume : default, lava: liquid == LiquidKind.Lava ? volume : default);
        return true;
    }

    bool TakeUnits(WorldInitSeg_EntitySnapshot batch)
    {
        foreach (var unit in batch.Units) units[unit.UnitId] = unit;
        return true;
    }

    static bool TakeGround(ushort[] heights) => heights.AsSpan().TryCopyTo(Tiles.GroundHeights);

    static Cell CellOf(Section section, byte row, byte column) =>
        row < Section.Side && column < Section.Side ? Grid[section.FirstI + row, section.FirstJ + column] : Grid[-1];

    void EndCopy()
    {
        if (Room.Door.WorldInitDone) return;
        if (cells is null || sections.Count < Section.CountIn(Grid))
        {
            Debug.LogWarning($"[NetWorldInitReceiver] 地图分片未收齐 {sections.Count}/{Section.CountIn(Grid)}，重新请求");
            Room.Subject<Arrival>().AskForWorld();
            return;
        }

        cells.Finish();
        livingGrid = Grid;
        foreach (var unit in units.Values)
        {
            Room.Subject<UnitLives>().Mirror(UnitSnapshot.ToSpawn(unit));
            if (unit.SaddleId != 0) Room.WithUnit(unit.UnitId, mount => Entities.Add<CreatureMarkedForeverComponent>(mount));
        }
        OnResync();
        Room.Subject<Arrival>().SetWorldInitDone();
    }
}
