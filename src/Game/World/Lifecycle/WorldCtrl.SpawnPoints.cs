namespace Thornveil;

// Where players are born and come back to life. A spawn tile is (column, row) in whole numbers.
public sealed partial class WorldCtrl
{
    /// <summary>The key of the world's own spawn tile, for players who have none.</summary>
    public const long DefaultSpawnKey = 0;

    /// <summary>A body at rest may lie a hair below the row that it stands in.</summary>
    const float StandingSlack = 0.001f;

    /// <summary>By player id. Sorted, so that the same points always give the same file.</summary>
    public SortedDictionary<long, Vector2> birthPosMap { get; set; } = [];

    public SortedDictionary<long, Vector2> resurrectionPosMap { get; set; } = [];

    static long LocalPlayerId => DefaultSpawnKey;

    public static Vector2 WorldPosToSpawnTileMap(Vector2 position) =>
        new(Round.Down(position.X + StandingSlack), Round.Down(position.Y + StandingSlack));

    /// <summary>Forgets every player's points; all are born at this tile from now on.</summary>
    public void ResetSpawnPoints(int tileI, int tileJ)
    {
        birthPosMap = new() { [DefaultSpawnKey] = new(tileJ, tileI) };
        resurrectionPosMap = new(birthPosMap);
    }

    public Vector2 GetLocalPlayerBirthPos() =>
        resurrectionPosMap.TryGetValue(LocalPlayerId, out var tile) || birthPosMap.TryGetValue(LocalPlayerId, out tile)
            ? tile
            : birthPosMap.GetValueOrDefault(DefaultSpawnKey);

    /// <summary>The middle of the spawn tile's lower edge.</summary>
    public Vector2 GetLocalPlayerSpawnPointWorldPos() => GetLocalPlayerBirthPos() + new Vector2(0.5f, 0);

    public Vector2 GetLocalPlayerResurrectionPos() => GetLocalPlayerSpawnPointWorldPos();

    public void ApplySpawnPointTilesToMaps(short tileI, short tileJ) =>
        birthPosMap[LocalPlayerId] = resurrectionPosMap[LocalPlayerId] = new(tileJ, tileI);
}
