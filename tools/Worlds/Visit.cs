using Engine.Entities;
using Engine.Hosting;
using Thornveil.WorldGeneration;
using ThornveilCreatureSystem;
using ThornveilPlayerSystem;

namespace Worlds;

/// <summary>
/// Builds a structure on level ground, or in rock, opens its doors, and lets the game's own player try every move from
/// every spot that he gets to. He neither digs nor builds. Needs a launched game, whose world it replaces.
/// </summary>
public sealed class Visit
{
    const short WorldHeight = 64, WorldWidth = 96;

    /// <summary>Cells of free ground on both sides, and of rock beneath.</summary>
    const int Yard = 4;

    /// <summary>A cell less than a player has, so that nobody must look for the one spot from which it works.</summary>
    const int Reach = 2;

    const int FramesToSettle = 10;

    readonly StructureDrawing drawing;
    readonly Cell origin;

    /// <summary>Each cell in which he has stood, and the cells from which he came there.</summary>
    readonly Dictionary<Cell, HashSet<Cell>> cameFrom = [];

    public Visit(StructureDrawing drawing)
    {
        this.drawing = drawing;
        origin = Build();
        Explore(new MoveSimulator(Entrances.First()));
    }

    public int SpotCount => cameFrom.Count;

    IEnumerable<Vector2> Entrances => drawing.WaysIn.Select(way => origin.Offset(way.I, way.J).Corner + Vector2.UnitX / 2);

    /// <summary>What he cannot get near enough to use, and the spots from which he cannot get out again.</summary>
    public IEnumerable<string> Complaints()
    {
        foreach (var (i, j, _) in drawing.Structure.Cells)
        {
            var cell = origin.Offset(i, j);
            bool isWanted = cell.Type == TileTypeConst.Sign || drawing.Map.Extras.ContainsKey(drawing.Map.GetIndex(i, j));
            if (isWanted && !Footprint.Of(cell).Cells.Any(IsInReach))
                yield return $"the {cell.Data.Name} in {NameOf(cell)} is out of reach";
        }
        foreach (var trap in cameFrom.Keys.Except(SpotsWithAWayOut())) yield return $"there is no way back from {NameOf(trap)}";
    }

    /// <summary>The structure from the top row down, with an "o" wherever he has stood.</summary>
    public IEnumerable<string> Sketch() =>
        from i in Enumerable.Range(0, drawing.Map.Height).Reverse()
        select $"{i,2} |{string.Concat(origin.Grid.Box(origin.I + i, origin.J, 1, drawing.Map.Width).Select(SignOf))}|";

    char SignOf(Cell cell)
    {
        if (cameFrom.ContainsKey(cell)) return 'o';
        if (cell.IsFullBlock) return '#';
        return cell.Data.IsPlatform ? '-' : ' ';
    }

    Cell Build()
    {
        WorldSize.ReconfigureWorldTileGrid(WorldHeight, WorldWidth);
        TileManager.Instance.BuildGrid();
        var world = new WorldDraft(TileManager.Instance.Grid, seed: 1);
        var cells = world.Grid.Box(0, 0, WorldHeight, WorldWidth).ToList();
        var corner = world.Grid[Yard, 1 + Yard];
        int ground = drawing.IsBuried ? WorldHeight - 1 : corner.I + drawing.GroundI;
        int rightWall = corner.J + drawing.Map.Width + Yard;

        foreach (var cell in cells.Where(cell => cell.I <= ground || cell.J == 0 || cell.J >= rightWall))
            world.Set(cell.I, cell.J, Fill.Rock);
        var inserter = new WorldBuildingInserter(world);
        if (!inserter.TryInsertAbsolute(drawing.Structure, corner.I, corner.J, out string error))
            throw new InvalidDataException(error);
        var finishing = new Finishing(world);
        foreach (var cell in cells) finishing.InitializeCell(cell.Index);
        inserter.Results[0].RefreshTileShapes(world.Grid);

        World.Default!.GetSystem<SimulationGroup>().Enabled = true;

        // An animal that came by and pushed him would decide where he gets to.
        World.Default.GetSystem<NatureCreateAnalysisSystem>().Enabled = false;
        World.Default.GetSystem<PlayerDataSystem>().InitLocalPlayerData(new RoleInfomation().AsNewborn());
        foreach (var door in cells.Where(cell => cell.Type == TileTypeConst.Door && cell.Root == cell))
            if (door.State != TileStateConst.Wooden_Trapdoor) TileManager.Instance.Interactive(door.Entity);
        for (int frame = 0; frame < FramesToSettle; frame++) App.Step();
        return corner;
    }

    void Explore(MoveSimulator simulator)
    {
        var untried = new Queue<Vector2>();
        foreach (var entrance in Entrances) Arrive(entrance, from: SpotOf(entrance));

        while (untried.TryDequeue(out var start))
            foreach (var move in MoveSimulator.Moves)
                if (simulator.Try(start, move) is { } end) Arrive(end, from: SpotOf(start));

        void Arrive(Vector2 feet, Cell from)
        {
            if (cameFrom.TryAdd(SpotOf(feet), [])) untried.Enqueue(feet);
            cameFrom[SpotOf(feet)].Add(from);
        }
    }

    HashSet<Cell> SpotsWithAWayOut()
    {
        var free = new HashSet<Cell>();
        for (var front = new Stack<Cell>(Entrances.Select(SpotOf)); front.TryPop(out var spot);)
            if (free.Add(spot))
                foreach (var before in cameFrom[spot]) front.Push(before);
        return free;
    }

    /// <summary>Feet rest on the border between two rows, give or take a hair.</summary>
    Cell SpotOf(Vector2 feet) => origin.Grid.At(feet + Vector2.UnitY / 4);

    bool IsInReach(Cell cell) =>
        cameFrom.Keys.Any(feet => Math.Abs(feet.J - cell.J) <= Reach && Math.Abs(feet.I + 1 - cell.I) <= Reach);

    string NameOf(Cell cell) => $"column {cell.J - origin.J}, row {cell.I - origin.I}";
}
