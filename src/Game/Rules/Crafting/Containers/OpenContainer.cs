using Thornveil.Network;

namespace Thornveil;

/// <summary>
/// A tile that holds items, while the local player has it open. The tile's bytes are the truth: every move begins by checking
/// whether they are still those it knows and ends by writing them, so a save or a pickaxe finds each item in just one place.
/// </summary>
public abstract class OpenContainer(Cell root) : IDisposable
{
    readonly OpenedTile tile = new(root);
    readonly short tileType = root.Type;
    byte[]? known;

    /// <summary>Its contents have changed, by a move or by news from the room.</summary>
    public event Action? Changed;

    /// <summary>The tile has been dug away, and what it held lies on the ground. No move does anything any more.</summary>
    public bool IsGone
    {
        get
        {
            if (!tile.StillStands) field = true;
            return field;
        }
        private set;
    }

    protected Cell Root => tile.Root;

    protected static ItemProxy Bag => ItemProxy.Instance;

    /// <summary>Once a frame.</summary>
    public void Update(float seconds)
    {
        // In a room the host works every open container, his own included.
        if (Refresh() && !NetGameManager.IsInOnlineRoom()) Work(seconds);
    }

    public void Dispose()
    {
        IsGone = true;
        ContainerSyncSystem.Instance.NotifyPanelClosed(Root.I, Root.J);
    }

    protected abstract void Read(byte[] bytes);

    protected virtual void Work(float seconds) { }

    /// <summary>Takes up what the tile holds now. False when it is gone.</summary>
    protected bool Refresh()
    {
        if (IsGone) return false;
        if (known == Root.ExtraData) return true;
        known = Root.ExtraData;
        Read(known);
        Changed?.Invoke();
        return true;
    }

    protected void Persist(TileExtraDataBase contents)
    {
        TileExtraDataNetSync.PersistTileExtraData(Root.I, Root.J, tileType, contents.InCode());
        known = Root.ExtraData;
        Changed?.Invoke();
    }
}
