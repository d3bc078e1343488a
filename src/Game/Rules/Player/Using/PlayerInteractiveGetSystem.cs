using Engine.Physics;
using ThornveilFortressGuardianSystem;
using ThornveilTileSystem;
using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

/// <summary>A tile that can be used or turned, or the sleeping guardian. The item id is that of its icon.</summary>
public readonly record struct NearbyThing(Entity Entity, int ItemId, bool IsGuardian = false);

/// <summary>While the local player stands still, lists what he could use around him, nearest first.</summary>
[In<PlayerActionGroup>, After<UnitAttackCheckSystem>]
public sealed class PlayerInteractiveGetSystem : EntitySystem
{
    public const int FortressGuardianIconItemId = 40000093;

    const float InteractiveStationaryVelocityEpsilon = 0.01f;

    const float SecondsToSettle = 0.1f;

    static readonly Vector2 GuardianReach = new(4, 8);

    /// <summary>The seven by seven cells around him, one ring of equal distance to a line.</summary>
    static readonly (int Rows, int Columns)[] RingOrder =
    [
        (0, 0),
        (0, -1), (0, 1), (-1, 0), (1, 0),
        (0, -2), (0, 2), (-1, -1), (1, -1), (-2, 0), (2, 0), (-1, 1), (1, 1),
        (0, -3), (0, 3), (-1, -2), (1, -2), (-1, 2), (1, 2), (-2, -1), (2, -1), (-2, 1), (2, 1), (-3, 0), (3, 0),
        (-1, -3), (1, -3), (-1, 3), (1, 3), (-2, -2), (2, -2), (-2, 2), (2, 2), (-3, -1), (3, -1), (-3, 1), (3, 1),
        (-2, -3), (2, -3), (-2, 3), (2, 3), (-3, -2), (3, -2), (-3, 2), (3, 2),
        (-3, -3), (3, -3), (-3, 3), (3, 3),
    ];

    [Gate] readonly Query players = LocalPlayer.Living();
    readonly Query guardians = new Query().All<FortressGuardianComponent, Position, UnitIDComponent>()
        .None<UnitDisappearComponent>();

    List<NearbyThing> things = [], lastFrame = [];
    float stillSeconds;

    /// <summary>In every frame: whether there is anything to list, and whether it is the list of the frame before.</summary>
    public event Action<bool, bool>? onShowInteractivePanel;

    /// <summary>A guardian comes before all tiles but the player's own seat. Read it anew in each frame.</summary>
    public IReadOnlyList<NearbyThing> Things => things;

    /// <summary>
    /// Whether the list and its choice should be seen. They can be used at once, but whoever turns round stands still for a few
    /// frames, and they would flash.
    /// </summary>
    public bool IsSettled => stillSeconds > SecondsToSettle;

    /// <summary>The player's choice, which the HUD writes; -1 for none.</summary>
    public int selectedIndex { get; set; } = -1;

    NearbyThing? Selected => selectedIndex >= 0 && selectedIndex < things.Count ? things[selectedIndex] : null;

    public bool IsFortressGuardianInteraction(int index) => things.ElementAtOrDefault(index).IsGuardian;

    /// <summary>Without a choice nothing happens.</summary>
    public void UseSelected()
    {
        if (!IsRunning || Selected is not { } thing) return;
        if (thing.IsGuardian)
            World.GetSystem<FortressGuardianSystem>().TryActivateLocalPlayer(Entities.Get<UnitIDComponent>(thing.Entity).id);
        else TileManager.Instance.UseOrTurn(TileManager.Instance.Grid[thing.Entity]);
    }

    protected override void OnUpdate()
    {
        (things, lastFrame) = (lastFrame, things);
        things.Clear();
        bool standsStill = players.TryFirst(out var player) && StandsStill(player);
        stillSeconds = standsStill ? stillSeconds + Time.Delta : 0;
        if (standsStill)
        {
            var feet = Entities.Get<Position>(player).XY;
            AddNearbyFortressGuardian(feet);
            AddTilesAround(TileManager.Instance.Grid[Round.HalfToEven(feet.Y), Round.HalfToEven(feet.X)]);
            if (Entities.TryGet(player, out InteractivingComponent seat)) BringToFront(seat.tileEntity);
        }
        Announce();
    }

    /// <summary>A pause leaves the list as it is.</summary>
    protected override void OnStopRunning()
    {
        if (!players.IsEmpty) return;
        things.Clear();
        Announce();
    }

    bool StandsStill(Entity player)
    {
        var speed = Vector2.Abs(Entities.Get<Velocity>(player).Linear);
        return MathF.Max(speed.X, speed.Y) <= InteractiveStationaryVelocityEpsilon;
    }

    void AddNearbyFortressGuardian(Vector2 playerPosition)
    {
        var nearest = Entity.None;
        float nearestDistance = float.PositiveInfinity;
        foreach (var guardian in guardians)
        {
            var away = Vector2.Abs(Entities.Get<Position>(guardian).XY - playerPosition);
            bool sleeps = Entities.Get<FortressGuardianComponent>(guardian)
                is { initialized: not 0, state: FortressGuardianState.Dormant };
            if (!sleeps || away.X > GuardianReach.X || away.Y > GuardianReach.Y || away.Length() >= nearestDistance) continue;
            nearest = guardian;
            nearestDistance = away.Length();
        }
        if (!nearest.IsNone) things.Add(new(nearest, FortressGuardianIconItemId, IsGuardian: true));
    }

    void AddTilesAround(Cell middle)
    {
        foreach (var (rows, columns) in RingOrder)
        {
            var cell = middle.Offset(rows, columns);
            if (cell.IsUsable && !cell.Has<TilePartComponent>()) things.Add(new(cell.Entity, cell.TileId));
        }
    }

    /// <summary>Whoever sits finds his own seat first, so that the button gets him up again.</summary>
    void BringToFront(Entity seat)
    {
        for (int place = 1; place < things.Count; place++)
            if (things[place].Entity == seat) (things[0], things[place]) = (things[place], things[0]);
    }

    void Announce()
    {
        Cell? chosen = IsSettled && Selected is { IsGuardian: false } tile ? TileManager.Instance.Grid[tile.Entity] : null;
        World.GetSystem<InteractiveTileSystem>().Offer(chosen);
        onShowInteractivePanel?.Invoke(things.Count > 0, things.Count > 0 && things.SequenceEqual(lastFrame));
    }
}

/// <summary>A hit gets the player out of his bed or seat, and does him no other harm.</summary>
[In<PlayerActionGroup>, After<UnitAttackCheckSystem>, Before<PlayerControllerSystem>]
public sealed class BreakInteractivingSystem : EntitySystem
{
    [Gate] readonly Query seated = LocalPlayer.DeadOrAlive().All<InteractivingComponent, UnitBeAttackBufferData>();

    protected override void OnUpdate()
    {
        foreach (var player in seated)
        {
            var hits = Entities.GetList<UnitBeAttackBufferData>(player);
            if (hits.Count == 0) continue;
            hits.Clear();
            var furniture = Entities.Get<InteractivingComponent>(player).tileEntity;
            CommandsAt<EndOfSimulationCommands>().Add<TileInteractiveEndComponent>(furniture);
        }
    }
}
