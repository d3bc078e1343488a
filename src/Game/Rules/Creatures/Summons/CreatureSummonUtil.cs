using ThornveilCreatureSystem;

namespace Thornveil;

public static class CreatureSummonUtil
{
    /// <summary>
    /// The place, or as near to it as a body gets from the summoner. In rock a newcomer would choke, and the floor, a wall or a
    /// shut door would cut him off.
    /// </summary>
    public static Vector2 Reachable(Vector2 place, Vector2 summoner)
    {
        // Thinner than a player, who may lean on a wall, and so high that even the tallest head stays out of the ceiling.
        const float HalfWidth = 0.4f;
        var chest = new Vector2(0, 1.1f);

        var grid = TileManager.Instance.Grid;
        place.Y = MathF.Max(place.Y, summoner.Y);
        var way = new LineOfFire(new(summoner + chest, place + chest), HalfWidth);
        if (way.DistanceToTile(grid) is { } free) place = way.Way.At(free) - chest;
        return grid.At(place) is { Exists: true, IsFullBlock: false } ? place : summoner;
    }

    /// <summary>With an owner the creature is on the players' side and goes when he does; without one it is wild.</summary>
    /// <returns>Its unit id; 0 for a guest, who only asks the host.</returns>
    public static uint Spawn(
        int creatureId, Vector2 place, bool riseFromGround, Entity owner = default, uint ownerUnitId = 0, BuffId? suit = null)
    {
        var kind = (short)UnitManager.GetUnitKind(creatureId);
        var info = riseFromGround ? UnitManager.GetSummonRiseCreatureInfo() : default;
        return owner.IsNone
            ? UnitManager.Instance.NatureCreateLocalCreature(place, kind, CreateType.None, info)
            : UnitManager.Instance.CreateLocalCreature(place, info, kind, owner, CreateType.None, ownerUnitId, (uint)(suit ?? 0));
    }
}

/// <summary>Where the undead stand up from the remains that they are called from.</summary>
public static class CreatureSpawnUtil
{
    const int RowsSearched = 4, BodyRows = 3, AboveAHead = 2;
    const float AboveTheFloor = 0.1f;

    /// <summary>On the first floor below it that leaves space for a body; else where it lies.</summary>
    public static Vector2 FindSkullSummonPos(Cell skull) => FeetIn(Enumerable.Range(0, RowsSearched)
        .Select(depth => skull.Offset(-depth, 0))
        .FirstOrDefault(feet => HasSolidGround(feet) && IsBodySpaceClear(feet), skull));

    /// <summary>Above it, if that leaves space for a body; else where it lies.</summary>
    public static Vector2 FindGhoulHeadSummonPos(Cell head)
    {
        var above = head.Offset(AboveAHead, 0);
        return FeetIn(IsBodySpaceClear(above) ? above : head);
    }

    static Vector2 FeetIn(Cell cell) => new(cell.Center.X, cell.I + AboveTheFloor);

    static bool HasSolidGround(Cell feet) => feet.Below is { IsFullBlock: true } or { Data.IsPlatform: true };

    static bool IsBodySpaceClear(Cell feet) => Enumerable.Range(0, BodyRows)
        .Select(row => feet.Offset(row, 0))
        .All(cell => !cell.IsFullBlock && !(cell.Left.IsFullBlock && cell.Right.IsFullBlock));
}
