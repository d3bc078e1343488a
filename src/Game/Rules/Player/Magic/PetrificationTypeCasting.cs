using Engine.Physics;
using Thornveil.Network;
using ThornveilBuffSystem;
using ThornveilCreatureSystem;
using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

/// <summary>A beam is charged at the tip of the weapon, and turns the first creature in its way into a statue.</summary>
sealed class PetrificationTypeCasting : Casting
{
    const float PETRIFICATION_LASER_MAX_DISTANCE = 20, PETRIFICATION_SELF_HIT_OFFSET = 0.2f;
    const float PETRIFICATION_AIR_DROP_MAX_DISTANCE = 40, PETRIFICATION_TILE_CHECK_STEP = 0.1f;
    const byte PETRIFICATION_BREAK_HIT_NEED = 1;
    const float AboveTheGround = 0.01f;

    static readonly BuffGrant PlainStone = new((int)BuffId.Petrification, 5, BuffGrantSystem.Permanent);

    /// <summary>A level without a time of its own takes the longest of its spell.</summary>
    float ChargeTime => Row.GatherTime > 0
        ? Row.GatherTime
        : ConfigManager.Instance.MagicDataMap.Values.Where(level => level.Kind == Row.Kind).Max(level => level.GatherTime);

    protected override bool Cast()
    {
        if (!(IsUnderWay ? IsHeld : MayBegin)) return false;
        if (!IsUnderWay)
        {
            Begin();
            Caster.Show.StartAt(Row, Caster.WeaponTip, ChargeTime);
            Caster.Pay(Row.MpCost);
        }

        Caster.Show.MoveGlow(Caster.WeaponTip, Caster.Angle);
        if (Gathered < ChargeTime) return true;
        Shoot(Caster.WeaponTip, Caster.Direction);
        Finish();
        return true;
    }

    void Shoot(Vector2 tip, Vector2 way)
    {
        var start = tip + way * PETRIFICATION_SELF_HIT_OFFSET;
        float length = PETRIFICATION_LASER_MAX_DISTANCE - PETRIFICATION_SELF_HIT_OFFSET;
        var wall = FirstSolid(start, way, length);
        length = wall ?? length;

        // The guardian has to be fought.
        var creatures = Entities.Query().All<CreatureUnitComponent, Position, Collider>().None<FortressGuardianComponent>();
        var victim = Entity.None;
        foreach (var creature in creatures)
        {
            if (!UnitAllegiance.CanTarget(Caster.Player, creature, Entities)) continue;
            if (Entities.UnitBox(creature).DistanceAlong(start, way, length) is not { } distance) continue;
            victim = creature;
            length = distance;
        }

        var end = start + way * length;
        Caster.Show.Beam(Row, tip, end, Caster.Angle);
        if (wall is not null || !victim.IsNone) Caster.Show.Impact(Row, end, Caster.Angle);
        if (!victim.IsNone && !Entities.Has<PetrifiedStatueComponent>(victim)) Petrify(Caster.World, victim, Row.Buffs);
    }

    /// <summary>A guest only asks the host to.</summary>
    internal static void Petrify(World world, Entity creature, IEnumerable<BuffGrant> buffs)
    {
        if (NetGameManager.HasAuthority) TurnToStone(world, creature, buffs);
        NetGameManager.Instance?.Report(new UnitReport.Petrified(world.Entities.Get<UnitIDComponent>(creature).id));
    }

    static void TurnToStone(World world, Entity creature, IEnumerable<BuffGrant> buffs)
    {
        var entities = world.Entities;
        foreach (var (buffId, level, seconds) in buffs.DefaultIfEmpty(PlainStone))
        {
            float timer = buffId == (int)BuffId.Petrification ? BuffGrantSystem.Permanent : seconds;
            world.GetSystem<BuffCreateSystem>().AddBuffToUnit(creature, (uint)buffId, level, timer);
        }

        var figure = entities.Get<CreatureSpineComponent>(creature);
        short kind = entities.Get<UnitKindComponent>(creature).kind;
        entities.Add(creature, new PetrifiedStatueComponent(
            kind, (byte)figure.loopAnima, figure.faceLeft, PETRIFICATION_BREAK_HIT_NEED, breakHitCount: 0));
        entities.Tame(creature);
        entities.Remove<DaylightUndeadBurnComponent>(creature);
        if (entities.TryGet(creature, out CreatureNestTileComponent home))
            TileCreateCreatureSystem.Lose(TileManager.Instance.Grid, home);
        entities.Remove<CreatureNestTileComponent>(creature);
        entities.Add(creature, new UnitStunCounterCpt(Math.Max(1, entities.Get<UnitStunCounterCpt>(creature).count)));
        if (!entities.Get<UnitColliderStatusComponent>(creature).Bottom) DropToTheGround(entities, creature);
        entities.Add(creature, new PetrifiedAnchorCpt(entities.Get<Position>(creature).Value));
    }

    /// <summary>As any creature falls, but at once. Over a very deep pit it stays in the air.</summary>
    static void DropToTheGround(EntityManager entities, Entity creature)
    {
        var place = entities.Get<Position>(creature).XY;
        var end = place with { Y = place.Y - PETRIFICATION_AIR_DROP_MAX_DISTANCE };
        var body = new TileBody(TileManager.Instance.Grid, end, entities.Get<Collider>(creature).Bounds);
        body.Collide(end - place, place.Y, dropsThroughPlatforms: false);
        if (body.IsBlocked(Sides.Bottom)) entities.PlaceUnit(creature, body.Position + new Vector2(0, AboveTheGround));
    }

    /// <summary>How far it is to the first tile in the way. Platforms and open doors are not.</summary>
    static float? FirstSolid(Vector2 start, Vector2 way, float length)
    {
        for (float distance = 0; distance <= length; distance += PETRIFICATION_TILE_CHECK_STEP)
        {
            var point = start + way * distance;
            var obstacle = Obstacle.At(TileManager.Instance.Grid.At(point));
            if (obstacle.Kind != ObstacleKind.None && !obstacle.Cell.Data.IsPlatform && obstacle.Box.Contains(point))
                return distance;
        }
        return null;
    }
}
