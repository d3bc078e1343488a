using static Thornveil.LiquidKind;

namespace ThornveilTileSystem;

/// <summary>
/// One step of the liquids. Each cell takes in what was poured into it, lets water and lava react, lets the rest
/// fall, and levels what stays with its two neighbours. All decide from the world as the step found it,
/// and what one cell gives, another gets: volume is lost only to stone, to steam, and where a last film dries up.
/// </summary>
sealed partial class LiquidStep(TileGrid grid)
{
    const int Full = byte.MaxValue;

    /// <summary>As little as this leaves no stone when it mixes with the other liquid or falls on it.</summary>
    const int Trickle = 24;

    /// <summary>As little as this dries up.</summary>
    const int Film = 1;

    const float HighestWave = 0.2f;

    Action<Vector2, float>? splashed;

    public TileGrid Grid => grid;

    public void Run(List<Cell> cells, Action<Vector2, float>? onSplash)
    {
        splashed = onSplash;
        foreach (var cell in cells) Step(cell);
        foreach (var cell in cells) cell.Remove<LiquidActiveComponent>();
        Commit();
    }

    void Step(Cell cell)
    {
        var (water, lava) = cell.IsFullBlock ? (0, 0) : (Level(cell, Water), Level(cell, Lava));
        if (water > 0 && lava > 0) Mix(cell, ref water, ref lava);

        if (water > 0) water = Flow(cell, Water, water);
        else if (lava > 0) lava = Flow(cell, Lava, lava);

        Keep(cell, Water, water);
        Keep(cell, Lava, lava);
    }

    void Mix(Cell cell, ref int water, ref int lava)
    {
        if (water <= Trickle && lava >= water) water = 0;
        else if (lava <= Trickle) lava = 0;
        else
        {
            int surplus = Math.Abs(water - lava);
            if (surplus > Film && IsOpen(cell.Above)) Pass(cell.Above, water > lava ? Water : Lava, surplus);
            Petrify(cell);
            water = 0;
            lava = 0;
        }
    }

    /// <summary>Returns what stays in the cell.</summary>
    int Flow(Cell cell, LiquidKind liquid, int volume)
    {
        if (IsOpen(cell.Below)) volume = Fall(cell.Below, liquid, volume);
        if (volume == 0) return 0;

        var (left, right) = (cell.Left, cell.Right);
        bool isLeftOpen = IsOpen(left), isRightOpen = IsOpen(right);
        if (isLeftOpen && HoldsOnlyTheOther(left, liquid)) return React(cell, left, liquid, volume);
        if (isRightOpen && HoldsOnlyTheOther(right, liquid)) return React(cell, right, liquid, volume);

        bool isLeftLower = isLeftOpen && IsLower(left, liquid, volume);
        bool isRightLower = isRightOpen && IsLower(right, liquid, volume);
        if (!isLeftLower && !isRightLower) return volume;

        int total = volume + (isLeftLower ? Level(left, liquid) : 0) + (isRightLower ? Level(right, liquid) : 0);
        int share = total / (isLeftLower && isRightLower ? 3 : 2);
        if (isLeftLower) volume -= Pass(left, liquid, share - Level(left, liquid));
        if (isRightLower) volume -= Pass(right, liquid, share - Level(right, liquid));
        return volume;
    }

    /// <summary>This much was above the pool in this cell, and falls into it as far as it fits.</summary>
    public static void Splash(Action<Vector2, float>? onSplash, Cell pool, int volume) =>
        onSplash?.Invoke(pool.Center with { Y = pool.I }, HighestWave * volume / Full);

    int Fall(Cell below, LiquidKind liquid, int volume)
    {
        if (!HoldsOnlyTheOther(below, liquid))
        {
            int fallen = Pass(below, liquid, Math.Min(volume, Full - Level(below, liquid)));
            if (fallen > 0 && Level(below, liquid) > 0) Splash(splashed, below, volume);
            return volume - fallen;
        }

        if (volume <= Trickle) return 0;
        int quenched = Level(below, Other(liquid));
        Lower(below, Other(liquid), 0);
        Petrify(below);
        return quenched < volume ? volume - quenched : volume;
    }

    /// <summary>Side by side, the lesser of the two turns to stone and the greater loses as much.</summary>
    int React(Cell cell, Cell side, LiquidKind liquid, int volume)
    {
        int other = Level(side, Other(liquid));
        Lower(side, Other(liquid), other - volume);
        Petrify(other < volume ? side : cell);
        return Math.Max(0, volume - other);
    }

    bool HoldsOnlyTheOther(Cell cell, LiquidKind liquid) => Level(cell, Other(liquid)) > 0 && Level(cell, liquid) == 0;

    bool IsLower(Cell side, LiquidKind liquid, int volume) => Level(side, Other(liquid)) == 0 && Level(side, liquid) < volume;

    static bool IsOpen(Cell cell) => cell is { Exists: true, IsFullBlock: false };

    static LiquidKind Other(LiquidKind liquid) => liquid == Water ? Lava : Water;

    static void Petrify(Cell cell)
    {
        if (cell.IsChanging || cell.IsSpokenFor || cell.Data.IsIndestructible) return;
        if (cell.MustBeDug) cell.RequestPlacement(new(TileIds.Obsidian, force: true, digDropsWhenRemoving: true));
        else cell.RequestChange(TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK);
    }
}
