namespace Thornveil;

/// <summary>A chest or a workplace: the use is a panel, and while that is open the tile shows it.</summary>
public abstract class TileStationInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public sealed override void InteractiveEvent() => OpenPanel((short)Root.I, (short)Root.J);

    public override void InteractiveStart() => View?.ShowInUse(true);

    public override void InteractiveEnd() => View?.ShowInUse(false);

    protected abstract void OpenPanel(short i, short j);
}

public sealed class TileChestInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    protected override void OpenPanel(short i, short j) => ChestContainerSync.TryOpenPanel(i, j);
}

public sealed class TileCraftingTableInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    protected override void OpenPanel(short i, short j) => TilePanels.Open("PanelCrafting", i, j);
}

public sealed class TileAlchemyTableInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    protected override void OpenPanel(short i, short j) => TilePanels.Open("PanelAlchemy", i, j);
}

public sealed class TileEnchantmentTableInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    protected override void OpenPanel(short i, short j) => EnchantmentContainerSync.TryOpenPanel(i, j);
}

/// <summary>A furnace shows what burns in it, not whether somebody stands before it.</summary>
public sealed class TileFurnaceInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent() => FurnaceContainerSync.TryOpenPanel((short)Root.I, (short)Root.J);
}
