using System.Runtime.CompilerServices;

namespace ThornveilTileSystem;

// What the cells decide is noted here, and written only when all have decided.
sealed partial class LiquidStep
{
    readonly record struct Entry(Cell Cell, LiquidKind Liquid, int Volume);

    readonly LiquidWaterAddBufferData[] pouredWater = grid.Entities.Column<LiquidWaterAddBufferData>();
    readonly LiquidLavaAddBufferData[] pouredLava = grid.Entities.Column<LiquidLavaAddBufferData>();

    /// <summary>By cell index: what is on its way there in this step.</summary>
    readonly byte[] promised = new byte[grid.Count];

    readonly List<Entry> kept = [], lowered = [], passed = [];

    /// <summary>What the cell holds and what waits to be folded in, as far as it fits.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Level(Cell cell, LiquidKind liquid) => Math.Clamp(Held(cell, liquid) + Poured(cell, liquid), 0, Full);

    // As on a cell, but straight from the arrays: a step asks a dozen times for each cell.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Held(Cell cell, LiquidKind liquid) =>
        liquid == LiquidKind.Water ? grid.Water[cell.Index].volume : grid.Lava[cell.Index].volume;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Poured(Cell cell, LiquidKind liquid) =>
        liquid == LiquidKind.Water ? pouredWater[cell.Index].volume : pouredLava[cell.Index].volume;

    /// <summary>What does not fit goes on waiting, and wells up when there is space.</summary>
    int Overflow(Cell cell, LiquidKind liquid) =>
        cell.IsFullBlock ? 0 : Math.Max(0, Held(cell, liquid) + Poured(cell, liquid) - Full);

    /// <summary>Only a change is written; that is why still water sleeps.</summary>
    void Keep(Cell cell, LiquidKind liquid, int volume)
    {
        if (volume <= Film) volume = 0;
        int poured = Poured(cell, liquid);
        bool changes = volume != Held(cell, liquid) || (poured != 0 && poured != Overflow(cell, liquid));
        if (changes) kept.Add(new(cell, liquid, volume));
    }

    void Lower(Cell cell, LiquidKind liquid, int volume) => lowered.Add(new(cell, liquid, volume <= Film ? 0 : volume));

    /// <summary>Returns how much of the volume the cell has space for, and will get.</summary>
    int Pass(Cell to, LiquidKind liquid, int volume)
    {
        volume = Math.Min(volume, Full - Level(to, liquid) - promised[to.Index]);
        if (volume <= 0) return 0;
        promised[to.Index] += (byte)volume;
        passed.Add(new(to, liquid, volume));
        return volume;
    }

    void Commit()
    {
        foreach (var (cell, liquid, volume) in kept) Write(cell, liquid, volume, Overflow(cell, liquid));
        foreach (var (cell, liquid, volume) in lowered) Write(cell, liquid, Math.Min(volume, Held(cell, liquid)), waiting: 0);
        foreach (var (cell, liquid, volume) in passed)
        {
            cell.Pour(liquid, volume);
            promised[cell.Index] = 0;
            grid.Journal?.Liquids.Note(cell);
        }

        kept.Clear();
        lowered.Clear();
        passed.Clear();
    }

    /// <summary>The cell below is not woken: it has no use for what happens above it until something falls.</summary>
    static void Write(Cell cell, LiquidKind liquid, int volume, int waiting)
    {
        if (liquid == LiquidKind.Water)
        {
            cell.Mark(volume > 0, new LiquidWaterComponent((byte)volume));
            cell.Mark(waiting > 0, new LiquidWaterAddBufferData(waiting));
        }
        else
        {
            cell.Mark(volume > 0, new LiquidLavaComponent((byte)volume));
            cell.Mark(waiting > 0, new LiquidLavaAddBufferData(waiting));
        }

        if (volume > 0 || waiting > 0) cell.Add<LiquidActiveComponent>();
        cell.Grid.Journal?.Liquids.Note(cell);
        cell.Left.WakeLiquid();
        cell.Right.WakeLiquid();
        cell.Above.WakeLiquid();
    }
}
