using static Thornveil.TileFurnitureInteractiveEvent;

namespace ThornveilTileSystem;

/// <summary>Begins the uses that were marked, each with the sound of its tile.</summary>
[In<TileGroup>]
public sealed class TileInteractiveStartSystem : TileSystem
{
    [Gate] readonly Query marked = new Query().All<TileInteractiveStartComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in marked.Snapshot())
        {
            Entities.Remove<TileInteractiveStartComponent>(entity);
            if (TileManager.HandlerOf(grid[entity].Root) is not { } handler) continue;
            handler.InteractiveStart();
            handler.PlayUseSound();
        }
    }
}

/// <summary>Ends the uses that were marked. A player whose bed or seat was taken from under him gets up.</summary>
[In<TileGroup>, After<TileInteractiveStartSystem>]
public sealed class TileInteractiveEndSystem : TileSystem
{
    [Gate] readonly Query marked = new Query().All<TileInteractiveEndComponent>();
    [Gate] readonly Query seated = new Query().All<InteractivingComponent>().None<UnLocalUnitComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in marked.Snapshot())
        {
            Entities.Remove<TileInteractiveEndComponent>(entity);
            TileManager.HandlerOf(grid[entity].Root)?.InteractiveEnd();
        }

        foreach (var player in seated.Snapshot())
        {
            var furniture = grid[Entities.Get<InteractivingComponent>(player).tileEntity];
            if (furniture.Exists && !CanHoldAPlayer(furniture)) Leave(furniture);
        }
    }
}

/// <summary>Takes the highlight off every tile but the one that the player would use now.</summary>
[In<TileGroup>]
public sealed class InteractiveTileSystem : EntitySystem
{
    [Gate] readonly Query marked = new Query().All<TileInteractSelectedComponent>();

    Entity pointedAt, offered;

    /// <summary>What the pointer is on, or else the choice in the list of things nearby; none while there is neither.</summary>
    public Entity Selected => pointedAt.IsNone ? offered : pointedAt;

    /// <summary>The tile under the pointer, in every frame.</summary>
    public void Select(Cell? root)
    {
        pointedAt = root?.Entity ?? Entity.None;
        Highlight();
    }

    /// <summary>The choice in the list, in every frame.</summary>
    public void Offer(Cell? root)
    {
        offered = root?.Entity ?? Entity.None;
        Highlight();
    }

    protected override void OnUpdate()
    {
        foreach (var tile in marked)
        {
            if (tile == Selected) continue;
            Commands.Add<RemoveTileHightlightComponent>(tile);
            Commands.Remove<TileInteractSelectedComponent>(tile);
        }
    }

    void Highlight()
    {
        if (!Entities.Exists(Selected) || Entities.Has<TileInteractSelectedComponent>(Selected)) return;
        Entities.Add<TileInteractSelectedComponent>(Selected);
        Entities.Add<AddTileHightlightComponent>(Selected);
    }
}
