using Engine.Physics;

namespace ThornveilPlayerSystem;

public static class StaffWeaponBulletUtil
{
    const float BeyondTheTip = 0.1f;

    /// <summary>Without a weapon to leave from, a shot begins no lower than this under the shooter's middle.</summary>
    const float LowestUnderMiddle = 0.25f;

    /// <param name="way">Of length 1.</param>
    public static void SpawnMagicBullet(EntityManager entities, int bulletDataId, Vector2 way, Entity creator)
    {
        var row = ConfigManager.Instance.BulletDataMap[bulletDataId];
        UnitManager.Instance.CreateLocalBullet(
            (short)UnitManager.GetUnitKind(bulletDataId),
            ResolveStaffSpawnPos(entities, creator, way),
            new Velocity(way).Degrees,
            BulletBlob.Of(row, row.Damage, DamageType.Magic, TargetType.All).Write(),
            creator,
            entities.Get<UnitIDComponent>(creator).id);
    }

    public static Vector2 ResolveStaffSpawnPos(EntityManager entities, Entity creator, Vector2 way)
    {
        if (TipAlong(entities, creator, way) is { } tip) return tip;
        var middle = entities.Get<Position>(creator).XY + new Vector2(0, ConfigManager.Instance.PlayerData.UnitSizeHalfY);
        return middle + way with { Y = MathF.Max(way.Y, -LowestUnderMiddle) };
    }

    /// <summary>Just beyond the weapon's tip, on the line from his shoulder; null when no weapon is seen in his hand.</summary>
    public static Vector2? TipAlong(EntityManager entities, Entity player, Vector2 way)
    {
        if (UnitManager.Instance.GetGameObject(player)?.Get<IPlayerView>()?.WeaponTip is not { } tip) return null;

        // The first shot leaves before the arm has risen. From a tip that hangs at rest it would pass under its target.
        var shoulder = ShoulderOf(entities, player);
        return shoulder + way * (MathF.Max(0, Vector2.Dot(tip.LocalToWorld.Translation - shoulder, way)) + BeyondTheTip);
    }

    /// <summary>Shots and spells come from here. In the saddle it is higher, unless the rider's head is in the ceiling.</summary>
    public static Vector2 ShoulderOf(EntityManager entities, Entity player)
    {
        var aim = DigAim.Of(entities, player, atTiles: true);
        var inSaddle = aim.Arm + new Vector2(0, Riding.SeatHeight);
        return entities.IsRiding(player) && !aim.Grid.At(inSaddle).IsFullBlock ? inSaddle : aim.Arm;
    }
}
