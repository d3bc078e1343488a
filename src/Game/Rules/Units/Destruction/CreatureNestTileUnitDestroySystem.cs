using ThornveilCreatureSystem;
using ThornveilTileSystem;

namespace ThornveilUnitSystem;

/// <summary>A nest counts one creature less when one of its own ends, and so may breed another.</summary>
[In<UnitLifeGroup>, After<UnitDestroyDelaySystem>, After<UnitInitedSystem>, Before<UnitDestroySystem>]
public sealed class CreatureNestTileUnitDestroySystem : TileSystem
{
    [Gate] readonly Query ending = new Query().All<UnitInitedComponent, UnitDestroyComponent, CreatureNestTileComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var creature in ending)
        {
            // The nest may have been dug, and a chest with bytes of its own put in its place.
            var cell = grid[Entities.Get<CreatureNestTileComponent>(creature).entity];
            if (cell.Data.UpdateInfo.Type != TileUpdateType.Nest || cell.OwnExtraData is not [_, ..] bytes) continue;

            var nest = new TileNestMemberData(bytes);
            nest.creatureNum = Math.Max(0, nest.creatureNum - 1);
            TileCreateCreatureSystem.Store(cell, nest);
        }
    }
}
