using static Thornveil.Network.TileFurnitureInteractionNetUtil;

namespace Thornveil;

/// <summary>A chest or a workplace: the use is a panel, and while that is open the tile shows it to all players.</summary>
public abstract class TileStationInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveStart() => Show(isInUse: true);

    public override void InteractiveEnd() => Show(isInUse: false);

    void Show(bool isInUse)
    {
        TileManager.Instance.SetInUse(Root, isInUse);
        ReportInteractionEvent(Root, isInUse ? EventId_Start : EventId_Stop);
    }
}

public sealed class TileChestInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    public override void InteractiveEvent() => ChestContainerSync.TryOpenPanel(Root);
}

public sealed class TileCraftingTableInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    public override void InteractiveEvent() => TilePanels.Open(new CraftingArgs(Root));
}

public sealed class TileAlchemyTableInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    public override void InteractiveEvent() => TilePanels.Open(new StationArgs(ViewName.PanelAlchemy, Root));
}

public sealed class TileEnchantmentTableInteractiveEvent(Cell root) : TileStationInteractiveEvent(root)
{
    public override void InteractiveEvent() => EnchantmentContainerSync.TryOpenPanel(Root);
}

/// <summary>A furnace shows what burns in it, not whether somebody stands before it.</summary>
public sealed class TileFurnaceInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public override void InteractiveEvent() => FurnaceContainerSync.TryOpenPanel(Root);
}
