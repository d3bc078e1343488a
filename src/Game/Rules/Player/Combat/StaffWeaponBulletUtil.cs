using Engine.Physics;
using Thornveil.Network;
using ThornveilCreatureSystem;
using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

public static class StaffWeaponBulletUtil
{
    const float BeyondTheTip = 0.1f;

    /// <summary>Without a weapon to leave from, a shot begins no lower than this under the shooter's middle.</summary>
    const float LowestUnderMiddle = 0.25f;

    /// <summary>From where a weapon ends to about as far as he sees.</summary>
    const float NearestMeant = 1, FarthestMeant = 20;

    /// <summary>Of an arrow, the thinnest.</summary>
    const float ShotRadius = 0.17f;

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
        var middle = entities.Get<Position>(creator).XY + new Vector2(0, ConfigManager.Instance.PlayerData.UnitSizeHalfY);
        var besideHim = middle + way with { Y = MathF.Max(way.Y, -LowestUnderMiddle) };
        return MuzzleOf(entities, creator, TipAlong(entities, creator, way) ?? besideHim);
    }

    /// <summary>Where a shot leaves: at the tip of the weapon, or in front of a tile or a foe that it would reach past.</summary>
    public static Vector2 MuzzleOf(EntityManager entities, Entity shooter, Vector2 tip)
    {
        var way = new Segment(ShoulderOf(entities, shooter), tip);

        // Only the arm must pass the tiles: a shot that grazes the edge of a step beside him slides over it.
        var arm = new LineOfFire(way, Radius: 0) { PassesPlatforms = true };
        float reach = arm.DistanceToTile(TileManager.Instance.Grid) is { } free ? MathF.Max(0, free - ShotRadius) : way.Length;
        foreach (var unit in UnitManager.Instance.Fighters)
            if (way.DistanceTo(entities.UnitBox(unit).Grow(ShotRadius)) is { } distance && distance < reach
                && IsFoe(entities, shooter, unit) && !LineOfFire.IsBeside(shooter, unit, way.From, way.Direction, entities))
                reach = distance;
        return way.At(reach);
    }

    /// <summary>Another player is one as long as they may hurt each other.</summary>
    static bool IsFoe(EntityManager entities, Entity shooter, Entity unit) =>
        UnitAllegiance.CanTarget(shooter, unit, entities)
        || (unit != shooter && entities.Has<PlayerUnitComponent>(unit) && NetPvpSettings.IsOnlinePlayerVsPlayerCombatAllowed());

    /// <summary>Just beyond the weapon's tip, on the line from his shoulder; null when no weapon is seen in his hand.</summary>
    public static Vector2? TipAlong(EntityManager entities, Entity player, Vector2 way)
    {
        if (UnitManager.Instance.GetGameObject(player)?.Get<IPlayerView>()?.WeaponTip is not { } tip) return null;

        // The first shot leaves before the arm has risen. From a tip that hangs at rest it would pass under its target.
        var shoulder = ShoulderOf(entities, player);
        return shoulder + way * (MathF.Max(0, Vector2.Dot(tip.LocalToWorld.Translation - shoulder, way)) + BeyondTheTip);
    }

    /// <summary>
    /// The way of a shot from his shoulder: to the point under the mouse, or where a thumb pushes. From the saddle, a level shot
    /// passes over what stands on the ground. So there a thumb also aims at what it would hit on foot.
    /// </summary>
    public static Vector2 WayOf(EntityManager entities, Entity player, Vector2? pointedAt, Vector2 stick)
    {
        Vector2 shoulder = ShoulderOf(entities, player), onFoot = ShoulderOnFoot(entities, player);
        if (shoulder != onFoot) pointedAt ??= MeantFromSaddle(entities, player, Vector2.Normalize(stick), shoulder, onFoot);
        return pointedAt - shoulder ?? stick;
    }

    /// <summary>Shots and spells come from here. In the saddle it is higher, unless the rider's head is in the ceiling.</summary>
    public static Vector2 ShoulderOf(EntityManager entities, Entity player)
    {
        var onFoot = ShoulderOnFoot(entities, player);
        var inSaddle = onFoot + new Vector2(0, Riding.SeatHeight);
        return entities.IsRiding(player) && !TileManager.Instance.Grid.At(inSaddle).IsFullBlock ? inSaddle : onFoot;
    }

    public static Vector2 ShoulderOnFoot(EntityManager entities, Entity player) => DigAim.Of(entities, player, atTiles: true).Arm;

    /// <summary>
    /// Where his shot meets the first creature in the direction of his thumb, seen from the saddle or from the ground. One that
    /// tiles hide from him does not count, nor does what stands beside his mount.
    /// </summary>
    static Vector2? MeantFromSaddle(EntityManager entities, Entity player, Vector2 way, Vector2 shoulder, Vector2 onFoot)
    {
        Vector2? meant = null;
        float nearest = FarthestMeant;
        foreach (var creature in UnitManager.Instance.Fighters)
        {
            if (!UnitAllegiance.CanTarget(player, creature, entities)) continue;
            var box = entities.UnitBox(creature);
            foreach (var start in (Span<Vector2>)[onFoot, shoulder])
            {
                var tip = start + way * NearestMeant;
                if (box.Grow(ShotRadius).DistanceAlong(tip, way, nearest) is not { } distance) continue;
                var point = tip + way * distance;
                if (!new LineOfFire(new(shoulder, point), ShotRadius).Reaches(box, TileManager.Instance.Grid)) continue;
                (meant, nearest) = (point, distance);
            }
        }
        return meant;
    }
}
