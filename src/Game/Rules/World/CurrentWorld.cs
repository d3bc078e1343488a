using Thornveil.Network;
using ThornveilPlayerSystem;

namespace Thornveil;

/// <summary>
/// What is known of the world besides its cells: its description, and where players are born and come back to life.
/// A spawn tile is (column, row) in whole numbers.
/// </summary>
public sealed class CurrentWorld : ControllerBase
{
    /// <summary>The key of the world's own spawn tile, for players who have none.</summary>
    public const long DefaultSpawnKey = 0;

    /// <summary>A body at rest may lie a hair below the row that it stands in.</summary>
    const float StandingSlack = 0.001f;

    public static CurrentWorld Instance => Facade.Instance.GetOrCreateController<CurrentWorld>();

    /// <summary>It stays after its world has been left.</summary>
    public WorldInfo WorldInfo { get; set; }

    public short WorldGroundI => WorldInfo.worldGroundI;

    /// <summary>By player id. Sorted, so that the same points always give the same file.</summary>
    public SortedDictionary<long, Vector2> birthPosMap { get; set; } = [];

    public SortedDictionary<long, Vector2> resurrectionPosMap { get; set; } = [];

    internal static long LocalPlayerId => World.Default?.FindSystem<PlayerDataSystem>()?.PlayerModel?.id ?? DefaultSpawnKey;

    public void SetGroudI(short groundI) => WorldInfo = WorldInfo with { worldGroundI = groundI };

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

    /// <summary>The middle of the spawn tile's lower edge, unless a room says otherwise.</summary>
    public Vector2 GetLocalPlayerSpawnPointWorldPos() =>
        NetGameManager.TryGetOnlineLocalSpawnWorldPosition(out var inRoom) ? inRoom : FootOf(GetLocalPlayerBirthPos());

    public Vector2 GetLocalPlayerResurrectionPos() => GetLocalPlayerSpawnPointWorldPos();

    public void SetLocalPlayerSpawnPointTiles(short tileI, short tileJ)
    {
        TileManager.Current?.ClampTileCoordsToWorld(ref tileI, ref tileJ);
        ApplySpawnPointTilesToMaps(tileI, tileJ);
        NetGameManager.Instance?.SetLocalSpawnPointTiles(tileI, tileJ, syncWorldCtrlMaps: false);
    }

    public void ApplySpawnPointTilesToMaps(short tileI, short tileJ) =>
        birthPosMap[LocalPlayerId] = resurrectionPosMap[LocalPlayerId] = new(tileJ, tileI);

    internal static Vector2 FootOf(Vector2 tile) => tile + new Vector2(0.5f, 0);

    protected override void OnCreate() => cache = true;
}
