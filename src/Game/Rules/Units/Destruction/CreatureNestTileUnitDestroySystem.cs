using ThornveilCreatureSystem;
using ThornveilTileSystem;

namespace ThornveilUnitSystem;

/// <summary>A nest loses those of its own that end.</summary>
[In<UnitLifeGroup>, After<UnitDestroyDelaySystem>, After<UnitInitedSystem>, Before<UnitDestroySystem>]
public sealed class CreatureNestTileUnitDestroySystem : TileSystem
{
    [Gate] readonly Query ending = new Query().All<UnitInitedComponent, UnitDestroyComponent, CreatureNestTileComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var creature in ending) TileCreateCreatureSystem.Lose(grid, Entities.Get<CreatureNestTileComponent>(creature));
    }
}
