using Engine.Entities;
using Engine.Physics;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

/// <summary>The units that a scenario has given names. "player" is the local player, and a number is a unit id.</summary>
static class Actors
{
    static readonly Dictionary<string, uint> ids = [];

    public static EntityManager Entities => World.Default!.Entities;

    public static void Name(string name, uint unitId) => ids[name] = unitId;

    /// <summary>None before its birth and after its end.</summary>
    public static Entity Find(string name)
    {
        if (name == "player") return UnitManager.Instance.GetLocalPlayer();
        if (ids.TryGetValue(name, out uint id) || uint.TryParse(name, out id)) return UnitManager.Instance.GetEntity(id);
        throw new StepFailure($"no unit is called \"{name}\"");
    }

    public static Entity Unit(this Words words)
    {
        string name = words.Text();
        var unit = Find(name);
        return unit.IsNone ? throw new StepFailure($"\"{name}\" is not in the world") : unit;
    }

    public static Vector2 Pair(this Words words) => new(words.Float(), words.Float());
}

sealed class SpawnStep() : Step(
    "spawn NAME item ID COUNT | creature KIND | bullet KIND DEGREES at X Y [from OTHER]",
    "order a unit, and wait the two frames that its birth takes")
{
    enum Family { Item, Creature, Bullet }

    public override void Play(Words words, ScenarioPlayer player)
    {
        var name = words.Text();
        var family = words.Choice<Family>();
        var what = words.TakeUntil("at");
        var place = words.After("at").Pair();
        if (words.TryTake("from")) place += Actors.Entities.Get<Position>(words.Unit()).XY;

        var units = UnitManager.Instance;
        Actors.Name(name, family switch
        {
            Family.Item => units.CreateLocalItem(place, UnitManager.GetDropItemInfo(what.Int(), what.Int())),
            Family.Creature => units.CreateLocalCreature(place, default, (short)what.Int()),
            _ => Shoot((short)what.Int(), what.Float(), place),
        });
        player.Frames(2);
    }

    static uint Shoot(short kind, float degrees, Vector2 from)
    {
        var row = ConfigManager.Instance.BulletDataMap[UnitType.BULLET + kind];
        var info = BulletBlob.Of(row, row.Damage, DamageType.Physical, TargetType.All).Write();
        return UnitManager.Instance.CreateLocalBullet(kind, from, degrees, info, Entity.None, creatorUnitId: 0);
    }
}

sealed class PutUnitStep() : Step("put NAME X Y", "set a unit down there, at rest; \"player\" is the local player")
{
    public override void Play(Words words, ScenarioPlayer player) => Actors.Entities.PlaceUnit(words.Unit(), words.Pair());
}

sealed class FlingUnitStep() : Step("fling NAME VX VY", "give a unit this velocity")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        Actors.Entities.Add(words.Unit(), new Velocity(words.Pair()));
}

sealed class GrabUnitStep() : Step("grab NAME from X Y", "hold a unit where it is, for a grabber who stands there")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var unit = words.Unit();
        var grabber = words.After("from").Pair();
        Actors.Entities.Add(unit, new UnitBeGrabComponent(Actors.Entities.Get<Position>(unit).XY, grabber));
    }
}

sealed class StrikeStep() : Step("strike X Y WIDTH HEIGHT DAMAGE [by NAME]", "deal a blow to everybody in the rectangle")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var blow = new UnitAttackRectComponent
        {
            attackRect = new(words.Pair(), words.Pair()),
            damage = words.Float(),
            attackerEntity = words.TryTake("by") ? words.Unit() : Entity.None,
            destoryEntityAfterAttack = true,
        };
        var attackerId = Actors.Entities.GetOrDefault<UnitIDComponent>(blow.attackerEntity).id;
        Actors.Entities.Create(blow with { attackerUnitId = attackerId });
    }
}

sealed class UnitReadings : IReadings
{
    static EntityManager Entities => Actors.Entities;

    static float HealthOf(Entity unit) => Entities.TryGet(unit, out CreatureInfomationComponent creature)
        ? creature.hp
        : Entities.GetOrDefault<PlayerInfomationComponent>(unit).hp;

    public IEnumerable<Reading> All =>
    [
        new("units", "how many are registered", _ => UnitManager.Instance.Units.Count),
        new("unit-views", "how many of them have a view", _ => UnitManager.Instance.ViewCount),
        new("unit exists NAME", "yes from its birth to its end", words => !Actors.Find(words.Text()).IsNone),
        new("unit x NAME", "the middle of its box", words => Entities.UnitBox(words.Unit()).Center.X),
        new("unit y NAME", "the lower edge of its box", words => Entities.UnitBox(words.Unit()).Bottom),
        new("unit vx NAME", "tiles a second to the right", words => Entities.Get<Velocity>(words.Unit()).Linear.X),
        new("unit vy NAME", "tiles a second upwards", words => Entities.Get<Velocity>(words.Unit()).Linear.Y),
        new("unit stands NAME", "yes on the ground", words => Entities.Get<UnitColliderStatusComponent>(words.Unit()).Bottom),
        new("unit swims NAME", "yes in water", words => Entities.Has<UnitInWaterComponent>(words.Unit())),
        new("unit dives NAME", "yes under water", words => Entities.Has<UnitUnderWaterComponent>(words.Unit())),
        new("unit hooked NAME", "yes while it is grabbed", words => Entities.Has<UnitBeGrabComponent>(words.Unit())),
        new("unit buried NAME", "yes inside blocks", words => Entities.Has<UnitInBlockCpt>(words.Unit())),
        new("unit seen NAME", "yes with a view", words => UnitManager.Instance.GetGameObject(words.Unit()) is not null),
        new("unit dead NAME", "yes from its death until it is gone", words => Entities.Has<UnitDieComponent>(words.Unit())),
        new("unit hp NAME", "the health of a player or creature", words => HealthOf(words.Unit())),
        new("unit hits NAME", "how many wait to be applied",
            words => Entities.TryGetList<UnitBeAttackBufferData>(words.Unit(), out var hits) ? hits.Count : 0),
        new("unit count NAME", "how many items a pile holds",
            words => Entities.GetOrDefault<ItemUnitComponent>(words.Unit()).count),
    ];
}
