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

    bool hasHadBasics;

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
    /// <param name="take">Returns why the segment does not fit the world, or null.</param>
    void Segment<T>(Func<T, string?> take) where T : struct, ILayout<T> => FromHost<T>(segment =>
    {
        byte segType = Catalogue.MarkOf<T>().Head[1];
        if (!hasHadBasics) Log.ErrorOnce($"[NetWorldInitReceiver] WorldBasic 前收到 segType={segType}，已丢弃");
        if (cells is null) return;
        try
        {
            if (take(segment) is { } misfit) Log.ErrorOnce(misfit, topic: $"misfit {segType}");
        }
        catch (Exception fault) when (!Log.FaultsAreFatal)
        {
            Log.ErrorOnce($"[NetWorldInitReceiver] 处理 segType={segType} 异常，已丢弃: {fault.GetType().Name} {fault.Message}");
        }
    });

    void BeginCopy(WorldInitSeg_WorldBasic world)
    {
        if (!WorldSize.TryLimitWorldSize(world.Height, world.Width, out _, out string refusal))
        {
            ThornveilNetworkSession.Instance.StopNetworkReconnectAndForceExit("world_too_large", $"加入房间失败：{refusal}");
            return;
        }

        Room.Subject<Arrival>().ExpectWorld();
        var (ownWidth, ownHeight) = (Grid.Width, Grid.Height);
        if (WorldSize.ReconfigureWorldTileGridForMultiplayer(world.Height, world.Width))
        {
            Debug.LogWarning($"[NetWorldInitReceiver] 客户端 MainManager 栅格 ({ownWidth}x{ownHeight}) 与主机 WorldBasic "
                + $"({world.Width}x{world.Height}) 不一致，在写入分片前按主机尺寸重建 TileManager（避免地图错位与出生点偏移）");
            Tiles.BuildGrid();
            MiniMapSystem.ResetColors();
        }
        cells = new(Tiles, isBlank: Grid != livingGrid);
        hasHadBasics = true;
        NetWorldMapSyncDebug.LogTileSampleFingerprint("CLIENT_onWorldBasic_EMPTY_PLACEHOLDER",
            $"hostPacket=({world.Width}x{world.Height}) worldTime={world.WorldTime} seed={world.Seed}");

        float time = Math.Max(0, world.WorldTime);
        NetPvpSettings.AllowPvp = world.AllowPvp;
        World.GetSystem<WorldTimeSystem>().SetWorldTime(time);
        var description = WorldCtrl.Instance.WorldInfo;
        WorldCtrl.Instance.ApplyWorldInfoPatch(description with { difficult = world.Difficulty, worldTime = time });
        Room.Manager.WorldInitProgress = BasicsShare;
        Room.SendToHost(new C2H_ReceiveWorldBasic());
        Debug.Log($"[NetWorldInitReceiver] WorldBasic 收到: worldTime={time}, seed={world.Seed}, "
            + $"主机包尺寸={world.Width}x{world.Height}, 总分片={Section.CountIn(Grid)}");
    }

    string? TakeTiles(Section section, short height, short width, IReadOnlyList<CellRun> runs)
    {
        var (fullHeight, fullWidth) = (section.HeightIn(Grid), section.WidthIn(Grid));
        if (height > fullHeight || width > fullWidth)
            return "[NetWorldInitReceiver] TileSection 越出世界边界 "
                + $"section=({section.Row},{section.Column}) size={width}x{height} world={Grid.Width}x{Grid.Height}";
        if (height < fullHeight || width < fullWidth)
            return $"[NetWorldInitReceiver] TileSection 边缘尺寸不匹配 actual={width}x{height} expected={fullWidth}x{fullHeight}";

        if (sections.Add(section)) cells!.Write(section, runs);
        else Log.WarningOnce($"[NetWorldInitReceiver] 忽略重复 TileSection section=({section.Row},{section.Column})");
        Room.Manager.WorldInitProgress = Math.Max(BasicsShare, SectionsShare * sections.Count / Section.CountIn(Grid));
        return null;
    }

    string? TakeRecords(WorldInitSeg_TileExtra extra)
    {
        foreach (var (row, column, _) in extra.Records)
            if (Outside(extra.Section, row, column) is { } place) return $"[NetWorldInitReceiver] TileExtra 坐标越界 global={place}";
        foreach (var (row, column, bytes) in extra.Records) cells!.Records[CellOf(extra.Section, row, column)] = bytes;
        return null;
    }

    string? TakeLiquids(WorldInitSeg_Liquid wet)
    {
        foreach (var (row, column, _, _) in wet.Liquids)
            if (Outside(wet.Section, row, column) is { } place)
                return $"[NetWorldInitReceiver] LiquidSection 坐标越界 global={place}";

        // They stay asleep, or they would run into sections that have not come yet. The host names those that move.
        foreach (var (row, column, liquid, volume) in wet.Liquids)
            CellOf(wet.Section, row, column).WriteLiquids(
                water: liquid == LiquidKind.Water ? volume : default, lava: liquid == LiquidKind.Lava ? volume : default);
        return null;
    }

    string? TakeUnits(WorldInitSeg_EntitySnapshot batch)
    {
        foreach (var unit in batch.Units)
        {
            units[unit.UnitId] = unit;
            if (unit.UnitType == UnitType.PLAYER)
                Debug.Log($"[NetWorldInitReceiver] EntitySnapshot 收到 PLAYER unitId={unit.UnitId} "
                    + $"pos=({unit.Place.X:F2},{unit.Place.Y:F2})");
        }
        return null;
    }

    static string? TakeGround(ushort[] heights)
    {
        if (!heights.AsSpan().TryCopyTo(Tiles.GroundHeights))
            return $"[NetWorldInitReceiver] BiomeAndGround 列数越界 declared={heights.Length} worldW={Grid.Width}";
        Debug.Log($"[NetWorldInitReceiver] BiomeAndGround：已写入 {heights.Length} 列地表高度（包内列数={heights.Length}）");
        return null;
    }

    static Cell CellOf(Section section, byte row, byte column) => Grid[section.FirstI + row, section.FirstJ + column];

    /// <summary>Row and column in words, for a cell that this world does not have.</summary>
    static string? Outside(Section section, byte row, byte column) =>
        CellOf(section, row, column).Exists ? null : $"({section.FirstI + row},{section.FirstJ + column})";

    void EndCopy()
    {
        if (Room.Manager.WorldInitDone) return;
        if (cells is null || sections.Count < Section.CountIn(Grid))
        {
            Debug.LogWarning($"[NetWorldInitReceiver] 地图分片未收齐 {sections.Count}/{Section.CountIn(Grid)}，重新请求");
            Room.Subject<Arrival>().AskForWorld();
            return;
        }

        Debug.Log($"[NetWorldInitReceiver] 收到 Done，开始创建 {units.Count} 个实体");
        cells.Finish();
        livingGrid = Grid;
        foreach (var unit in units.Values)
        {
            Room.Subject<UnitLives>().Mirror(UnitSnapshot.ToSpawn(unit));
            if (unit.SaddleId != 0) Room.WithUnit(unit.UnitId, mount => Entities.Add<CreatureMarkedForeverComponent>(mount));
        }
        NetWorldMapSyncDebug.LogTileSampleFingerprint("CLIENT_afterHostWorldInit_APPLIED",
            $"tileSectionsReceived={sections.Count}/{Section.CountIn(Grid)} pendingEntitiesSpawned={units.Count}");
        Vector2? ownBody = units.TryGetValue(Room.Manager.LocalUnitId, out var self) ? self.Place : null;
        OnResync();
        Room.Subject<Arrival>().SetWorldInitDone(ownBody);
        Debug.Log("[NetWorldInitReceiver] 世界初始化完成");
    }
}
