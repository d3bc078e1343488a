using Engine.Physics;

namespace ThornveilTileSystem;

/// <summary>Tags the cells that players and creatures overlap, so that nobody is walled in.</summary>
[In<TileGroup>]
public sealed class TileOccupyCheckSystem : TileSystem
{
    [Gate] readonly Query bodies = new Query().All<Collider, Position>().Any<PlayerUnitComponent, CreatureUnitComponent>();

    public bool check = true;

    /// <summary>That body is not in the way of what is placed there in this frame, but anybody else still is.</summary>
    public void Overlook(Entity body, Cell cell)
    {
        if (!cell.Has<TileOccupyComponent>()) return;
        bool isElseFree = !bodies.ToList().Exists(other => other != body && Covers(Entities.UnitBox(other), cell));
        if (isElseFree) cell.Remove<TileOccupyComponent>();
    }

    protected override void Update(TileGrid grid)
    {
        if (!check) return;
        foreach (var body in bodies) Occupy(grid, Entities.UnitBox(body));
    }

    static bool Covers(Rect box, Cell cell) =>
        cell.I >= (int)box.Min.Y && cell.I <= (int)box.Max.Y && cell.J >= (int)box.Min.X && cell.J <= (int)box.Max.X;

    /// <summary>Apart, because a method that loops thousands of times in one call is compiled anew inside that frame.</summary>
    static void Occupy(TileGrid grid, Rect box)
    {
        for (int i = (int)box.Min.Y; i <= (int)box.Max.Y && i < grid.Height; i++)
            for (int j = (int)box.Min.X; j <= (int)box.Max.X && j < grid.Width; j++)
                grid[i, j].Add(new TileOccupyComponent(frame: 1));
    }
}

/// <summary>Takes off the tags that no body has renewed.</summary>
[In<TileGroup>, After<TileOccupyCheckSystem>]
public sealed class TileOccupySystem : EntitySystem
{
    [Gate] readonly Query marked = new Query().All<TileOccupyComponent>();

    protected override void OnUpdate()
    {
        foreach (var cell in marked)
        {
            ref var tag = ref Entities.Get<TileOccupyComponent>(cell);
            if (tag.frame < 1) Commands.Remove<TileOccupyComponent>(cell);
            tag.frame--;
        }
    }
}
