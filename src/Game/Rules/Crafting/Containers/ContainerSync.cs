using Thornveil.Network;

namespace Thornveil;

// How a tile that holds items is opened, alone or in a room. The three kinds differ in nothing but their panel.

public static class ChestContainerSync
{
    public static void TryOpenPanel(Cell root) => ContainerSyncSystem.Instance.TryOpenPanel(new(ViewName.PanelChest, root));

    /// <summary>Nothing calls it: <see cref="OpenChest"/> sends the whole chest after each move.</summary>
    public static void ReportSlotChanged(Cell root, byte slot, ItemAmount stack)
    {
        if (NetGameManager.HasAuthority) return;
        NetGameManager.Instance?.Report(new ContainerSlotReport((short)root.I, (short)root.J, slot, stack));
    }
}

public static class FurnaceContainerSync
{
    public static void TryOpenPanel(Cell root) => ContainerSyncSystem.Instance.TryOpenPanel(new(ViewName.PanelFurnace, root));
}

public static class EnchantmentContainerSync
{
    public static void TryOpenPanel(Cell root) => ContainerSyncSystem.Instance.TryOpenPanel(new(ViewName.PanelEnchantment, root));
}

/// <summary>A guest asks the host for a container.</summary>
public sealed record OpenContainerReport(short I, short J) : RoomReport;

/// <summary>A guest gives a container back.</summary>
public sealed record CloseContainerReport(short I, short J) : RoomReport;

/// <summary>A guest has changed one slot of a chest.</summary>
public sealed record ContainerSlotReport(short I, short J, byte Slot, ItemAmount Stack) : RoomReport;

/// <summary>The host's answer, for the one who asked.</summary>
/// <param name="Bytes">Null when it is refused.</param>
public sealed record ContainerDataReport(string UserId, short I, short J, short TileType, byte TileState, byte[]? Bytes)
    : RoomReport;

/// <summary>How far an enchantment table has got, for the guest who has it open.</summary>
public sealed record ContainerProgressReport(string UserId, short I, short J, float Progress) : RoomReport;
