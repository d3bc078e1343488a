using Engine.Entities;
using Engine.Physics;
using ThornveilEffectComponent;
using ThornveilEffectSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>
/// A small world with a floor in row 0, in which only tiles and units act: nobody steers, and no hit is ever applied.
/// </summary>
public abstract class UnitStage : IDisposable
{
    protected UnitStage()
    {
        var unitSystems = World.SystemsOf(typeof(UnitManager).Assembly)
            .Where(type => type.Namespace == nameof(ThornveilUnitSystem));
        Stage = new(64, 32,
            [.. unitSystems, typeof(MotionSystem), typeof(ContactSystem), typeof(RandomSystem), typeof(EffectCreateSystem)]);
        Stage.World.GetSystem<EffectCreateSystem>().Requested += Effects.Add;
        Fill(0, 0, 1, 32, Stone);
    }

    protected TileWorld Stage { get; }
    protected EntityManager Entities => Stage.Entities;
    protected List<EffectCreateEvent> Effects { get; } = [];

    /// <summary>All that were ever asked for: nothing plays them here.</summary>
    protected IEnumerable<Sound3DCreateEvent> Sounds =>
        Entities.Query().All<Sound3DCreateEvent>().ToList().Select(Entities.GetOrDefault<Sound3DCreateEvent>);

    public void Dispose() => Stage.Dispose();

    protected void Fill(int i, int j, int height, int width, int tileId)
    {
        foreach (var cell in Stage.Grid.Box(i, j, height, width)) Stage.Put(cell.I, cell.J, tileId);
    }

    /// <summary>Runs the two frames that a birth takes.</summary>
    protected Entity Born(uint unitId)
    {
        Frames(2);
        return Units.GetEntity(unitId);
    }

    protected Entity Player(float x, float y) =>
        At(x, y, Units.CreateLocalPlayer(new(x, y), Units.BuildLocalPlayerModelSpawnInfo()));

    protected Entity Creature(
        float x, float y, int species = CreatureIDConst.SLIME, InfoBlob info = default, Entity owner = default) =>
        At(x, y, Units.CreateLocalCreature(new(x, y), info, KindOf(species), owner));

    protected Entity Pile(float x, float y, int count = 1, int itemId = Apple) =>
        At(x, y, Units.CreateLocalItem(new(x, y), UnitManager.GetDropItemInfo(itemId, count)));

    protected Entity Bullet(int index, Vector2 from, float angle)
    {
        var blob = BulletBlob.Of(ConfigManager.Instance.BulletDataMap[index], 1, DamageType.Magic, TargetType.All);
        return Born(Units.CreateLocalBullet(KindOf(index), from, angle, blob.Write(), Entity.None, 0));
    }

    protected static short KindOf(int unitIndex) => (short)UnitManager.GetUnitKind(unitIndex);

    protected ref Vector2 Speed(Entity unit) => ref Entities.Get<Velocity>(unit).Linear;

    protected Rect Box(Entity unit) => Entities.UnitBox(unit);

    protected UnitColliderStatusComponent Contacts(Entity unit) => Entities.Get<UnitColliderStatusComponent>(unit);

    protected EntityList<UnitBeAttackBufferData> Hits(Entity unit) => Entities.GetList<UnitBeAttackBufferData>(unit);

    /// <summary>Keeps the unit going sideways, with the stick held that way.</summary>
    protected void Push(Entity unit, float speed, int frames)
    {
        InputManager.Instance!.MoveJoyStickVector(new(Math.Clamp(speed, -1, 1), 0));
        for (int frame = 0; frame < frames; frame++)
        {
            Speed(unit).X = speed;
            Frames();
        }
    }

    Entity At(float x, float y, uint unitId)
    {
        var unit = Born(unitId);
        Entities.PlaceUnit(unit, new(x, y));
        return unit;
    }
}
