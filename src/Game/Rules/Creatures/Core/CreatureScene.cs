using System.Runtime.InteropServices;
using Engine.Physics;
using ThornveilUnitSystem;
using ThornveilWorldSystem;

namespace ThornveilCreatureSystem;

/// <summary>What every creature may know in this frame: the land, the hour, the players and the other creatures.</summary>
[In<CreatureGroup>]
public sealed class CreatureScene : EntitySystem
{
    readonly Query playerUnits = new Query().All<PlayerUnitComponent, Position, Collider>();
    readonly Query creatureUnits = new Query().All<CreatureUnitComponent, UnitKindComponent, Position>();

    readonly List<Entity> players = [];
    readonly List<Creature> acting = [];
    readonly List<Kind> kinds = [];

    RandomSystem randomSystem = null!;
    CommandBuffer? nextFrame;

    public TileGrid Grid { get; private set; } = TileGrid.Empty;

    /// <summary>Those of other peers too.</summary>
    public ReadOnlySpan<Entity> Players => CollectionsMarshal.AsSpan(players);

    /// <summary>The creatures that the shared loops drive: simulated here, of a known species and not on their way out.</summary>
    public ReadOnlySpan<Creature> Acting => CollectionsMarshal.AsSpan(acting);

    public float Hour => World.GetSystem<WorldTimeSystem>().WorldTime24H;
    public bool IsDay => Hour is > 6 and < 18;
    public ref XorShift32 Random => ref randomSystem.Stream;

    /// <summary>For what a creature does to others; played at the start of the next frame.</summary>
    public CommandBuffer NextFrame => nextFrame ??= CommandsAt<NextFrameCommands>();

    /// <summary>All of one id, the dying and those of other peers too, always in the same order.</summary>
    public ReadOnlySpan<Entity> All(int creatureId) => CollectionsMarshal.AsSpan(KindOf(creatureId - UnitType.CREATURE).Members);

    /// <summary>Null when it is no creature, or one without a species.</summary>
    public Creature? Find(Entity unit) =>
        creatureUnits.Matches(unit) && KindOf(Entities.Get<UnitKindComponent>(unit).kind) is { Species: { } species } kind
            ? new(this, unit, species, kind.Row)
            : null;

    /// <summary>A full block, or the rock around the world.</summary>
    public bool IsObstacle(int i, int j) => Grid[i, j] is { Exists: false } or { IsFullBlock: true };

    /// <summary>Feet stand on it. Beyond the edge of the world is rock.</summary>
    public bool IsFloor(int i, int j) => Grid[i, j] is { Exists: false } or { IsFloor: true };

    public bool IsDry(int i, int j) => Grid[i, j] is { Water: 0, Lava: 0 };

    /// <summary>How far down something can come from there and stay dry: to this height, or to the surface of a liquid.</summary>
    public float LowestDryHeight(Vector2 from, float height)
    {
        for (var cell = Grid.At(from); cell.Exists && cell.I + 1 > height; cell = cell.Below)
            if (cell is { Water: > 0 } or { Lava: > 0 })
                return MathF.Max(height, cell.I + Math.Max(cell.Water, cell.Lava) / (float)byte.MaxValue);
        return height;
    }

    /// <summary>
    /// Whose wildlife lives there. The bank of a pond or a yard in a slope lies below the ground row, as caves do, but is open
    /// to the land above.
    /// </summary>
    public BiomeType HabitatAt(int i, int j)
    {
        const int DeepestHollow = 8;
        for (int row = i; row <= i + DeepestHollow && !IsObstacle(row, j); row++)
            if (BiomeManager.GetBiomeType(row, j) is not (BiomeType.UnderGround or BiomeType.InSideSnowMountain) and var land)
                return land;
        return BiomeManager.GetBiomeType(i, j);
    }

    /// <summary>No block would stop a body between these sides on its way up or down.</summary>
    public bool IsShaft(float left, float right, float low, float high)
    {
        for (int j = Round.Down(left + TileBody.ERROR_VALUE); j <= Round.Down(right - TileBody.ERROR_VALUE); j++)
            for (int i = Round.Down(low); i < high; i++)
                if (IsObstacle(i, j)) return false;
        return true;
    }

    protected override void OnCreate() => randomSystem = World.GetSystem<RandomSystem>();

    protected override void OnUpdate()
    {
        nextFrame = null;
        Grid = TileManager.Current?.Grid ?? TileGrid.Empty;
        playerUnits.CopyTo(players);
        acting.Clear();
        foreach (var kind in kinds) kind.Members.Clear();
        if (creatureUnits.IsEmpty) kinds.Clear();

        foreach (var unit in creatureUnits)
        {
            var kind = KindOf(Entities.Get<UnitKindComponent>(unit).kind);
            kind.Members.Add(unit);
            if (kind.Species is { } species && !Entities.Has<UnLocalUnitComponent>(unit)
                && !Entities.Has<UnitDisappearComponent>(unit))
                acting.Add(new(this, unit, species, kind.Row));
        }
    }

    Kind KindOf(int kind)
    {
        while (kinds.Count <= kind)
        {
            int id = UnitType.CREATURE + kinds.Count;
            kinds.Add(new(Bestiary.Find(id), ConfigManager.Instance.CreatureDataMap[id], []));
        }

        return kinds[kind];
    }

    sealed record Kind(Species? Species, CreatureData Row, List<Entity> Members);
}

/// <summary>A rule for creatures. It rests while this peer simulates none.</summary>
public abstract class CreatureSystem : EntitySystem
{
    [Gate] readonly Query simulated = new Query().All<CreatureUnitComponent>().None<UnLocalUnitComponent>();

    protected CreatureScene Scene => field ??= World.GetSystem<CreatureScene>();
}
