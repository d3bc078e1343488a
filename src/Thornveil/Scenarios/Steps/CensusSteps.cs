using Engine.Entities;
using Engine.Time;
using Thornveil.Network;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilTileComponent;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

enum CensusOf { Cells, Liquids, Containers, Units }

/// <summary>What a game believes of its world, as entries that another game's can be compared with.</summary>
static class Census
{
    public const char Separator = ';';

    static TileGrid Grid => TileManager.Instance.Grid;
    static EntityManager Entities => World.Default!.Entities;

    /// <summary>There are too many cells to name: they come as a digest of each row, or as the cells of one.</summary>
    public static IEnumerable<string> Take(CensusOf what, int? row) => (what, row) switch
    {
        (CensusOf.Cells, null) => Enumerable.Range(0, Grid.Height).Select(i => $"{i} {Digest(i)}"),
        (CensusOf.Cells, { } i) => Grid.Box(i, 0, 1, Grid.Width).Select(cell =>
            $"{cell} tile {cell.TileId} shape {cell.Shape} root {cell.Root} wall {cell.WallId}"),
        (CensusOf.Liquids, _) => CellsWith(Entities.Query().Any<LiquidWaterComponent, LiquidLavaComponent>())
            .Select(cell => $"{cell} water {cell.Water} lava {cell.Lava}"),
        (CensusOf.Containers, _) => CellsWith(Entities.Query().Any<TileExtraDataComponent, TileExtraDataChangeComponent>())
            .Where(IsComparable).Select(cell => $"{cell} {Convert.ToHexString(cell.ExtraData)}"),
        _ => UnitManager.Instance.Units.Where(unit => !Entities.Has<BulletUnitComponent>(unit.Value))
            .Select(unit => $"{unit.Key} {Describe(unit.Value)}"),
    };

    public static Vector2 PlaceOf(int unitId) =>
        UnitManager.Instance.TryGetEntityByUnitId((uint)unitId, out var unit)
            ? Entities.Get<Position>(unit).XY
            : throw new StepFailure($"there is no unit {unitId}");

    public static IEnumerable<GameCopy> OtherGames => Company.Gather().Copies.Where(copy => copy.Read("playing") == "yes");

    public static float Astray() => (
        from other in OtherGames
        from player in Entities.Query().All<PlayerUnitComponent>().ToList()
        let id = $"{Entities.Get<UnitIDComponent>(player).id}"
        let there = new Vector2(float.Parse(other.Read("id.x", id)), float.Parse(other.Read("id.y", id)))
        select Vector2.Distance(Entities.Get<Position>(player).XY, there)).Max();

    /// <summary>A nest's counters, and a record that no message can hold, stay with the host.</summary>
    static bool IsComparable(Cell cell) =>
        cell.Data.UpdateInfo.Type != TileUpdateType.Nest
        && cell.Type != TileTypeConst.TombStone && cell.ExtraData.Any(part => part != 0);

    static IEnumerable<Cell> CellsWith(Query query) => query.ToList().Select(entity => Grid[entity]);

    static uint Digest(int i)
    {
        var grid = Grid;
        uint digest = 0;
        for (int j = 0; j < grid.Width; j++)
        {
            var cell = grid[i, j];
            digest = ((digest * 31 + (uint)cell.TileId) * 31 + cell.Shape) * 31 + (uint)cell.WallId;
            if (cell.Data.IsCrossTile) digest += (uint)cell.Root.Index;
        }
        return digest;
    }

    static string Describe(Entity unit)
    {
        if (Entities.TryGet(unit, out ItemUnitComponent pile)) return $"pile of {pile.count} × {pile.itemId}";
        if (Entities.TryGet(unit, out PlayerUnitComponent player)) return $"player {player.id}";
        return $"creature {Entities.UnitIndex(unit)} hp {Entities.Get<CreatureInfomationComponent>(unit).hp:F0}";
    }
}

sealed class AgreeStep() : Step("agree on cells|liquids|containers|units …",
    "let all games run until those that play in a world have the same; 10 s at most")
{
    const int Looks = 20, FramesBetweenLooks = (int)(0.5 / Clock.FixedStep);

    public override void Play(Words words, ScenarioPlayer player)
    {
        List<CensusOf> subjects = [];
        do subjects.Add(words.Choice<CensusOf>());
        while (!words.AreUsedUp);

        var others = Census.OtherGames.ToList();
        if (others.Count == 0) throw new StepFailure("no other game is playing");
        for (int look = 1; FirstDifference() is { } difference; look++)
        {
            if (look == Looks) throw new StepFailure(difference);
            player.Frames(FramesBetweenLooks);
        }

        string? FirstDifference() => others
            .SelectMany(other => subjects.Select(what => Difference(other, what, row: null)))
            .FirstOrDefault(text => text != null);
    }

    static string? Difference(GameCopy other, CensusOf what, int? row)
    {
        string[] ours = [.. Census.Take(what, row)];
        string[] question = row is null ? ["census", $"{what}"] : ["census", $"{what}", $"{row}"];
        string[] theirs = other.Read(question).Split(Census.Separator, StringSplitOptions.RemoveEmptyEntries);
        string[] onlyOurs = [.. ours.Except(theirs)];
        string[] onlyTheirs = [.. theirs.Except(ours)];
        if (onlyOurs is [] && onlyTheirs is []) return null;

        if (what == CensusOf.Cells && row is null && onlyOurs is [var first, ..])
            return Difference(other, what, Array.IndexOf(ours, first));
        return $"{what} differ. Only here: {Some(onlyOurs)}. Only on {other.Name}: {Some(onlyTheirs)}";

        static string Some(string[] entries) => $"{entries.Length} [{string.Join("; ", entries.Take(3))}]";
    }
}

sealed class CensusReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("census cells|liquids|containers|units [ROW]", "what \"agree on\" compares", words =>
            string.Join(Census.Separator, Census.Take(words.Choice<CensusOf>(), words.AreUsedUp ? null : words.Int()))),
        new("copied", "how much of the host's world a guest has, 0 to 1", _ => NetGameManager.Instance?.WorldInitProgress),
        new("astray", "how far, at most, another game shows a player from where this one does", _ => Census.Astray()),
        new("players", "how many are in this world", _ => World.Default!.Entities.Store<PlayerUnitComponent>().Count),
        new("id.x ID", "of the unit with this id: 1 is the host, 10001 his first guest", words => Census.PlaceOf(words.Int()).X),
        new("id.y ID", "likewise", words => Census.PlaceOf(words.Int()).Y),
    ];
}
