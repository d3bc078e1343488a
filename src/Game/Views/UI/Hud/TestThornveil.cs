using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>What the developer's buttons do.</summary>
public sealed class TestThornveil
{
    const int SlotsAPage = 10;
    const float Minute = 60;

    /// <summary>Of a teleport, in cells.</summary>
    static readonly Vector2 Stride = new(200, 50);

    int curIndex = -1;

    static EntityManager Entities => World.Default!.Entities;

    public static void TimeAdd() => World.Default!.GetSystem<WorldTimeSystem>().WorldTime += Minute;

    /// <summary>Sideways he comes round the world; upwards and downwards he stops at its edge.</summary>
    public static void Teleport(Vector2 direction)
    {
        var player = UnitManager.Instance.GetLocalPlayer();
        if (player.IsNone) return;
        var grid = TileManager.Instance.Grid;
        var place = Entities.Get<Position>(player).XY + direction * Stride;
        place = new(Scalar.Repeat(place.X, grid.Width), Math.Clamp(place.Y, 0, grid.Height - 1));
        Entities.Get<Position>(player).XY = place;
        Entities.Add(player, new UnitLastPosCpt(place));
    }

    public static bool ToggleInvincible() => PlayerInvincibleDebugUtil.Toggle(UnitManager.Instance.GetLocalPlayer(), Entities);

    public static void CreateLocalCreature(short kind)
    {
        if (Entities.TryGet(UnitManager.Instance.GetLocalPlayer(), out Position player))
            UnitManager.Instance.CreateLocalCreature(player.XY, info: default, kind);
    }

    public void ItemPageUp() => SetItemListByIndex(++curIndex);

    public void ItemPageDown() => SetItemListByIndex(curIndex = Math.Max(curIndex - 1, 0));

    /// <summary>Fills the first slots of the bag with full stacks from a page of the item table.</summary>
    static void SetItemListByIndex(int page)
    {
        var rows = ConfigManager.Instance.ItemDataMap.Values.OrderBy(item => item.Id).Skip(page * SlotsAPage).ToList();
        for (int slot = 0; slot < SlotsAPage; slot++)
            ItemProxy.Instance.SetItem(slot,
                slot < rows.Count ? ItemProxy.CreateItem(rows[slot].Id, rows[slot].StackMax) : ItemProxy.CreateEmptyItem());
    }
}
