using static Thornveil.TileTypeConst;

namespace Thornveil;

/// <summary>Ground that lies open grows a cover, and the cover is the tile's state: bare, turf, grass.</summary>
public static class TurfGrowthRules
{
    public const byte StateNormal = 0;
    public const byte StateTurf = 1;
    public const byte StateGrass = 2;

    public static bool IsGrowthType(int type) => type is Mud or Stone or MudIce;

    public static byte MaxGrowthState(int type) => type switch
    {
        Mud or Stone => StateGrass,
        MudIce => StateTurf,
        _ => StateNormal,
    };

    public static bool IsGrowthState(int type, int state) => IsGrowthType(type) && state <= MaxGrowthState(type);

    /// <summary>Only the cover changes; the block under it looks as before.</summary>
    public static bool IsStateOnlyTransition(int oldType, int oldState, int newType, int newState) =>
        oldType == newType && oldState != newState && IsGrowthState(oldType, oldState) && IsGrowthState(newType, newState);

    /// <summary>A new world starts overgrown wherever it lies open.</summary>
    public static byte GetInitialGeneratedState(int type, byte state, bool aboveIsFullBlock) => (type, state) switch
    {
        (Mud or Stone, StateGrass) when aboveIsFullBlock => StateNormal,
        (Mud or Stone, StateNormal or StateTurf) when !aboveIsFullBlock => StateGrass,
        _ => state,
    };

    /// <summary>All stages of growth share one picture of the block; the cover is drawn over it.</summary>
    public static byte GetRenderState(int type, byte state) => IsGrowthState(type, state) ? StateTurf : state;

    /// <summary>0 for none, 1 for the turf of earth and wood, 2 for the moss of stone. Covers of one kind join.</summary>
    public static int GetTurfKind(int type, int state) => (type, state) switch
    {
        (Mud, StateTurf or StateGrass) or (LivingWood, StateGrass) or (MudIce, StateTurf) => 1,
        (Stone, StateTurf or StateGrass) => 2,
        _ => 0,
    };

    /// <summary>The cover goes on into that neighbour, and needs no rounded end there.</summary>
    public static bool NeighborHasMatchingTurf(Cell cell, Cell neighbour)
    {
        var kind = GetTurfKind(cell.Type, cell.State);
        return kind != 0 && GetTurfKind(neighbour.Type, neighbour.State) == kind;
    }

    /// <summary>
    /// Turf can live here: ground of that type under open air. Lava burns it off earth, but not moss off
    /// stone.
    /// </summary>
    public static bool SuitTurfCondition(Cell cell, int requiredType) =>
        cell.Type == requiredType && IsGrowthState(cell.Type, cell.State)
        && !cell.Above.IsFullBlock && (requiredType == Stone || cell.Above.Lava == 0);

    /// <summary>False when the cell is busy with something else, or the table has no such stage.</summary>
    internal static bool TrySchedule(Cell cell, byte state)
    {
        if (cell.IsChanging || cell.Has<TilePlaceComponent>() || cell.Grid.FindRecord(cell.Type, state) is null) return false;
        cell.Add(new TileStateChangeComponent(state));
        return true;
    }
}
