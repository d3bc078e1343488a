namespace Thornveil;

/// <summary>A tile as it was when a dialog about it opened. The world goes on meanwhile, so the answer must ask again.</summary>
public readonly record struct OpenedTile(Cell Root)
{
    /// <summary>In cells, from where he stood when it opened.</summary>
    const float Reach = 6;

    readonly int tileId = Root.TileId;
    readonly Vector2 start = UnitManager.Instance.LocalPlayerPosition;

    public bool StillStands => Root.Grid == TileManager.Current?.Grid && Root.TileId == tileId && !Root.IsChanging;

    /// <summary>He lives and has not gone away: keys still move him, and so do others.</summary>
    public bool IsStillInReach =>
        StillStands && !UnitManager.Instance.IsLocalPlayerDead
        && Vector2.Distance(UnitManager.Instance.LocalPlayerPosition, start) <= Reach;
}
