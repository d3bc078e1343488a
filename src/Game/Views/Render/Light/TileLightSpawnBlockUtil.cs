namespace Thornveil;

/// <summary>No creature is born in the square around a light that shines.</summary>
public static class TileLightSpawnBlockUtil
{
    /// <summary>No lamp's square reaches further than this.</summary>
    const int LampReach = 12;

    public static float GetSpawnBlockSize(float lightStrength) =>
        Math.Max(0, lightStrength) * ConfigManager.TILE_LIGHT_SPAWN_BLOCK_SIZE_PER_STRENGTH;

    public static bool IsTileInLightSpawnBlock(int tileI, int tileJ, float lightCenterI, float lightCenterJ, float lightStrength)
    {
        float half = GetSpawnBlockSize(lightStrength) / 2;
        return Math.Abs(tileJ + 0.5f - lightCenterJ) < half && Math.Abs(tileI + 0.5f - lightCenterI) < half;
    }

    /// <summary>For a body whose lower left cell is the anchor.</summary>
    public static bool IsSpawnAreaBlockedByTileLight(
        EntityManager entities, int anchorI, int anchorJ, float unitSizeX, float unitSizeY)
    {
        foreach (var light in entities.Query().All<TileLightMeshComponent, Position>())
            if (Blocks(entities.Get<Position>(light).XY, entities.Get<TileLightMeshComponent>(light).strength)) return true;

        // Creatures are born beyond the drawn cells, where lamps have no light entities.
        return TileManager.Instance.Grid.Box(anchorI - LampReach, anchorJ - LampReach, 2 * LampReach, 2 * LampReach).Any(cell =>
            LampLook.LightOf(cell) is { } lamp
            && Blocks(cell.Corner + lamp.offset, TileLightCreateSystem.ApplyWarmLightStrength(lamp.strength)));

        bool Blocks(Vector2 place, float strength)
        {
            for (int row = 0; row < unitSizeY; row++)
                for (int column = 0; column < unitSizeX; column++)
                    if (IsTileInLightSpawnBlock(anchorI + row, anchorJ + column, place.Y, place.X, strength)) return true;
            return false;
        }
    }
}
