using Engine.Entities;
using Engine.Graphics;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

/// <summary>
/// A player on a long errand. He is spared the way to a place and the search for it; all that he does there goes through the
/// keys and the mouse. The world is alive meanwhile, so he defends himself, eats, and tries again what has failed.
/// </summary>
sealed partial class Traveller(ScenarioPlayer player)
{
    const int MaxFramesToArrive = 120, MaxFramesDead = 30 * 60;

    /// <summary>With the camera this near, all that he can reach is on the screen and clear of the interface.</summary>
    const float CameraLag = 6;

    static World World => World.Default!;
    static EntityManager Entities => Actors.Entities;
    static TileGrid Grid => TileManager.Instance.Grid;
    static Entity Me => Actors.Find("player");
    static Rect Body => Entities.UnitBox(Me);
    static Cell Footing => Grid.At(new(Body.Center.X, Body.Bottom + 0.5f));
    static bool IsDead => Entities.Has<UnitDieComponent>(Me);
    static PlayerInfomationComponent Vitals => Entities.Get<PlayerInfomationComponent>(Me);

    public void GoNear(Cell cell)
    {
        Recover();
        GoTo(PlaceNear(cell, Grid.Height) ?? throw new StepFailure("there is no ground"));
    }

    void GoTo(Cell place)
    {
        if (Footing == place) return;
        Entities.PlaceUnit(Me, new(place.Center.X, place.I));
        player.Frames(2);
        player.FramesUntil(() => Vector2.Distance(Camera.Main!.ScreenToWorld(Screen.Size / 2), Body.Center) < CameraLag,
            MaxFramesToArrive);
    }

    /// <summary>Sees to life and limb before each attempt.</summary>
    public void Persist(Func<bool> isDone, int maxAttempts, Action attempt, Func<string> failure)
    {
        for (int attempts = 0; !isDone(); attempts++)
        {
            if (attempts == maxAttempts) throw new StepFailure($"{failure()}; he is at {Footing}");
            Recover();
            if (!isDone()) attempt();
        }
    }

    void Recover()
    {
        Defend();
        if (!player.FramesUntil(() => !IsDead, MaxFramesDead)) throw new StepFailure("he stays dead");
        EatIfHurt();
    }

    static bool CanStandIn(Cell cell) =>
        cell is { Exists: true, IsFullBlock: false, Lava: 0, Below.IsFullBlock: true }
        && cell.Above is { IsFullBlock: false, Water: 0, Lava: 0 }
        && cell.Type != TileTypeConst.Door;

    /// <summary>The nearest, within this many cells on every side.</summary>
    static Cell? PlaceNear(Cell cell, int reach, Func<Cell, bool>? suits = null) =>
        Around(cell, reach).Where(CanStandIn).Where(suits ?? (_ => true)).Cast<Cell?>().FirstOrDefault();

    /// <summary>In another column if there is one, so that he is not in his own way.</summary>
    static Cell? PlaceBeside(Cell cell, int reach) =>
        PlaceNear(cell, reach, place => place.J != cell.J) ?? PlaceNear(cell, reach);

    /// <summary>Null unless the cell lies in a pool, with room for him.</summary>
    static Cell? DiveTo(Cell cell) => cell.Lava + cell.Water > 0 && !cell.Above.IsFullBlock ? cell : null;

    /// <summary>Ring by ring from the middle outwards.</summary>
    static IEnumerable<Cell> Around(Cell middle, int reach)
    {
        for (int ring = 0; ring <= reach; ring++)
            for (int i = Math.Max(-ring, -middle.I); i <= Math.Min(ring, Grid.Height - 1 - middle.I); i++)
                for (int j = -ring; j <= ring; j += Math.Abs(i) == ring ? 1 : 2 * ring)
                    if (middle.Offset(i, j) is { Exists: true } cell) yield return cell;
    }
}
