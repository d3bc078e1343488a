using static Thornveil.TileTypeConst;

namespace ThornveilFortressGuardianSystem;

// What its body and its blows do to the tiles. The ruin and the mountain stand; whatever a player hides behind does not.
readonly partial struct Guardian
{
    /// <summary>A body at rest may lie a hair below its floor, or beside the wall that stops it.</summary>
    const float FloorSlack = 0.01f;

    void ClearTheWay()
    {
        // A wall can hold it within a column for good, so the one that it leans on goes too.
        int leaning = entities.Get<UnitColliderStatusComponent>(boss) switch
        {
            { Left: true } => -1,
            { Right: true } => 1,
            _ => 0,
        };
        int column = Round.Down(Place.X);
        if (column == Me.lastClearColumn && leaning == 0) return;

        Me.lastClearColumn = column;
        BreakTiles(FortressGuardianConfig.BodyClear.Move(Place + new Vector2(leaning * 0.5f, FloorSlack)));
    }

    static void BreakTiles(Rect area)
    {
        var grid = TileManager.Instance.Grid;
        for (int i = Round.Down(area.Bottom); i <= Round.Down(area.Top); i++)
            for (int j = Round.Down(area.Left); j <= Round.Down(area.Right); j++)
                if (grid[i, j].Root is { IsEmpty: false } root && !IsBeingDug(root) && ShouldBreakTile(root))
                    root.Add(new TileDigComponent(dropItem: true, contentsLast: true));
    }

    static bool IsBeingDug(Cell root) => root.Has<TileDigComponent>() || root.Effective.Type == Empty;

    static bool ShouldBreakTile(Cell root) =>
        root.Has<TileMadeByPlayerComponent>() || !(IsNaturalTerrain(root.Type) || IsFortressOriginalTile(root));

    static bool IsNaturalTerrain(short type) => type is Mud or Stone or OreBlock or MudIce or LivingWood or DropBlock;

    static bool IsFortressOriginalTile(Cell root) =>
        FortressRuin.IsFortressSignatureTile(root) || root is { Type: Tree, State: 7 or 8 or 42 };
}
