namespace ThornveilUnitSystem;

/// <summary>Who is on whose side.</summary>
public static class UnitAllegiance
{
    public const byte PlayerTeamFactionId = 1;

    public static Entity GetOwnerEntity(Entity unit, EntityManager entities) =>
        entities.GetOrDefault<UnitOwnerComponent>(unit).ownerEntity is { IsNone: false } owner
            ? owner
            : entities.GetOrDefault<SuitSummonOwner>(unit).owner;

    /// <summary>A unit and all its summons are allies, and cannot hurt one another. Two players can.</summary>
    public static bool IsAllied(Entity a, Entity b, EntityManager entities)
    {
        if (a == b) return true;
        var ownerOfA = GetOwnerEntity(a, entities);
        var ownerOfB = GetOwnerEntity(b, entities);
        return (!ownerOfA.IsNone && (ownerOfA == b || ownerOfA == ownerOfB)) || (!ownerOfB.IsNone && ownerOfB == a);
    }

    /// <summary>Allies, and besides them all players and all their summons: they do not pick one another as targets.</summary>
    public static bool IsFriendly(Entity a, Entity b, EntityManager entities) =>
        a == b || (entities.Exists(a) && entities.Exists(b)
            && (IsAllied(a, b, entities) || (IsOnPlayerTeam(a, entities) && IsOnPlayerTeam(b, entities))));

    public static bool CanTarget(Entity attacker, Entity victim, EntityManager entities) =>
        IsThere(attacker, entities) && IsThere(victim, entities) && !IsFriendly(attacker, victim, entities);

    static bool IsOnPlayerTeam(Entity unit, EntityManager entities) =>
        entities.GetOrDefault<UnitFactionComponent>(unit).factionId == PlayerTeamFactionId;

    static bool IsThere(Entity unit, EntityManager entities) =>
        entities.Exists(unit) && !entities.Has<UnitDestroyComponent>(unit) && !entities.Has<UnitDisappearComponent>(unit);
}
