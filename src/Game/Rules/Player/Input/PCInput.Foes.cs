using Engine.Physics;
using ThornveilCreatureSystem;
using ThornveilUnitSystem;

namespace Thornveil;

// One button both digs and strikes. Where it could mean either, a creature that can hurt him comes first.
// Only an angry one comes before the tile that he points at, or ends digging that has begun: a bison that strolls past is
// not struck by mistake.
public sealed partial class PCInput
{
    readonly Query creatures = new Query().All<CreatureUnitComponent, Position, Collider>();

    /// <summary>From his body; about what a blow reaches.</summary>
    const float FoeReach = 1.6f;

    /// <summary>The cosine of the widest angle between the pointer and a foe that is still "in its direction".</summary>
    const float TowardsAFoe = 0.5f;

    bool PointsAtFoe(Entity player, Vector2 point)
    {
        var body = Entities.UnitBox(player);
        var aim = Vector2.Normalize(point - body.Center);
        bool sparesTheCalm = work == Work.Digging || wasPressedToDig || PointsAtTile(point);
        foreach (var creature in creatures)
        {
            if (!IsFoe(player, creature) || (sparesTheCalm && IsCalm(creature))) continue;
            var box = Entities.UnitBox(creature);
            bool isThatWay = Vector2.Dot(aim, Vector2.Normalize(box.Center - body.Center)) >= TowardsAFoe;
            if (box.Contains(point) || (isThatWay && box.Touches(body.Grow(FoeReach)))) return true;
        }

        return false;
    }

    /// <summary>The ground, a plant or furniture, but not a vine that an animal stands in.</summary>
    static bool PointsAtTile(Vector2 point) => TileManager.Instance.Grid.At(point)
        is { IsFullBlock: true } or { Type: TileTypeConst.Tree } or { IsUsable: true, IsEmpty: false, Data.IsPlacement: true };

    bool IsCalm(Entity creature) =>
        World.GetSystem<CreatureScene>().Find(creature) is { State: CreatureAIStateType.Idle or CreatureAIStateType.Wander };

    /// <summary>The guardian is invincible while he sleeps, and a statue is there to be dug.</summary>
    bool IsFoe(Entity player, Entity creature) =>
        UnitAllegiance.CanTarget(player, creature, Entities)
        && !Entities.Has<UnitInvincibleComponent>(creature) && !Entities.Has<BuffPetrificationCpt>(creature)
        && Bestiary.Find(Entities.UnitIndex(creature)) is not { Attack: null };
}
