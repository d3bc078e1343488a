using ThornveilTileSystem;

namespace ThornveilCreatureSystem;

/// <summary>A nest that the tiles' round has opened lets out as many creatures as it may, in the same frame.</summary>
[In<TileGroup>, After<TileUpdateSystem>]
public sealed class TileCreateCreatureSystem : TileSystem
{
    const int ExitReach = 4;

    [Gate] readonly Query nests = new Query().All<TileNestMemberComponent>();

    internal static void Store(Cell cell, TileNestMemberData nest)
    {
        cell.CommitExtraData();
        cell.Add(new TileExtraDataComponent(nest.InCode()));
    }

    /// <summary>The nest of this creature counts one less, and so may breed another.</summary>
    internal static void Lose(TileGrid grid, CreatureNestTileComponent home)
    {
        // The nest may have been dug, and a chest with bytes of its own put in its place.
        var cell = grid[home.entity];
        if (cell.Data.UpdateInfo.Type != TileUpdateType.Nest || cell.OwnExtraData is not [_, ..] bytes) return;

        var nest = new TileNestMemberData(bytes);
        nest.creatureNum = Math.Max(0, nest.creatureNum - 1);
        Store(cell, nest);
    }

    protected override void Update(TileGrid grid)
    {
        if (!NatureCreateGroup.IsOn) return;
        foreach (var entity in nests)
        {
            ref var door = ref Entities.Get<TileNestMemberComponent>(entity);
            if (!door.openCreate || grid[entity].OwnExtraData is not [_, ..] bytes) continue;
            door.openCreate = false;
            Release(grid[entity], new(bytes));
        }
    }

    static void Release(Cell cell, TileNestMemberData nest)
    {
        if (!ConfigManager.Instance.CreatureDataMap.TryGetValue(nest.creatureId, out var row)) return;
        int count = nest.realityCreateNum;
        nest.creatureNum += count;
        Store(cell, nest);

        var info = CreatureBlob.Write(row.Hp, ((short)cell.I, (short)cell.J));
        short kind = (short)UnitManager.GetUnitKind(row.Id);
        for (int born = 0; born < count; born++)
            UnitManager.Instance.NatureCreateLocalCreature(Exit(cell), kind, CreateType.NestCreate, info);
    }

    /// <summary>
    /// The nearest open cell with a way out: between a hive's blocks, or in a niche behind them, its bees would be locked up.
    /// </summary>
    static Vector2 Exit(Cell nest)
    {
        var open = nest.Grid.Box(nest.I - ExitReach, nest.J - ExitReach, 2 * ExitReach + 1, 2 * ExitReach + 1)
            .Where(cell => !cell.IsFullBlock)
            .OrderBy(cell => Vector2.DistanceSquared(cell.Corner, nest.Corner))
            .ToList();
        var exit = open.FirstOrDefault(cell => LeadsOut(cell, nest), open.FirstOrDefault(nest));
        return new(exit.Center.X, exit.I);
    }

    static bool LeadsOut(Cell exit, Cell nest)
    {
        var known = new HashSet<Cell>();
        var found = new Stack<Cell>([exit]);
        while (found.TryPop(out var cell))
        {
            if (Math.Abs(cell.I - nest.I) > ExitReach || Math.Abs(cell.J - nest.J) > ExitReach) return true;
            if (!cell.Exists || cell.IsFullBlock || !known.Add(cell)) continue;
            foreach (var next in (ReadOnlySpan<Cell>)[cell.Above, cell.Below, cell.Left, cell.Right]) found.Push(next);
        }

        return false;
    }
}

/// <summary>
/// A save holds a nest's count but not all its creatures. So whenever a world is entered its nests count theirs anew, or
/// they would wait for ever for the missing to die.
/// </summary>
[In<NatureCreateGroup>]
public sealed class NestRecountSystem : TileSystem
{
    readonly Query withData = new Query().All<TileExtraDataComponent>();
    readonly Query members = new Query().All<CreatureNestTileComponent>();
    readonly WeakReference<TileGrid?> counted = new(null);

    protected override void Update(TileGrid grid)
    {
        if (!Tiles.IsGridReady || (counted.TryGetTarget(out var last) && last == grid)) return;
        foreach (var order in UnitManager.Instance.PendingRecords)
            if (order.createType == CreateType.NestCreate) return;
        counted.SetTarget(grid);
        Recount(grid);
    }

    void Recount(TileGrid grid)
    {
        var homes = members.ToList().ToLookup(member => Entities.Get<CreatureNestTileComponent>(member).entity);
        foreach (var cell in withData.ToList().Select(entity => grid[entity]))
            if (cell.Data.UpdateInfo.Type == TileUpdateType.Nest && cell.OwnExtraData is [_, ..] bytes)
                TileCreateCreatureSystem.Store(cell, new(bytes) { creatureNum = homes[cell.Entity].Count() });
    }
}
