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

    public static void LeftMove() => Teleport(-Vector2.UnitX);

    public static void RightMove() => Teleport(Vector2.UnitX);

    public static void UpMove() => Teleport(Vector2.UnitY);

    public static void DownMove() => Teleport(-Vector2.UnitY);

    public static bool ToggleInvincible() => PlayerInvincibleDebugUtil.Toggle(UnitManager.Instance.GetLocalPlayer(), Entities);

    public static void CreateLocalCreature(short kind)
    {
        if (Entities.TryGet(UnitManager.Instance.GetLocalPlayer(), out Position player))
            UnitManager.Instance.CreateLocalCreature(player.XY, info: default, kind);
    }

    /// <summary>Materials and gear to try the stations with.</summary>
    public static void SetItemList1() => FillSlots(
    [
        new(40000003, 99), new(70000, 50), new(40000041, 50), new(40000030, 100), new(110011, 100),
        new(110012, 99), new(40000024, 97), new(110005, 96), new(52000009, 1), new(50000000, 1),
    ]);

    public static void SetItemList2() =>
        FillSlots([new(40000002, 30), new(40000003, 30), new(40000004, 30), .. new ItemAmount[7]]);

    /// <summary>Magics.</summary>
    public static void SetItemList3() => FillSlots(
    [
        new(60000000, 1), new(60000003, 1), new(60000006, 2), new(60000009, 1000), new(60000012, 1000), new(60000015, 50),
        new(60000018, 1000), new(60000025, 50), new(60000028, 100), default, new(60000032, 100), new(60000037, 100),
        new(60000040, 10000),
    ]);

    /// <summary>A full bag.</summary>
    public static void SetItemList4() => FillSlots(Enumerable.Repeat(new ItemAmount(10000, 99), ItemProxy.CAPACITY));

    public void ItemPageUp() => TurnTo(curIndex + 1);

    public void ItemPageDown() => TurnTo(Math.Max(curIndex - 1, 0));

    /// <summary>Fills the first slots of the bag with full stacks from a page of the item table.</summary>
    static void SetItemListByIndex(int page)
    {
        var rows = ConfigManager.Instance.ItemDataMap.Values.OrderBy(item => item.Id).Skip(page * SlotsAPage);
        var stacks = rows.Select(item => new ItemAmount(item.Id, item.StackMax));
        FillSlots(stacks.Concat(new ItemAmount[SlotsAPage]).Take(SlotsAPage));
    }

    /// <summary>Sideways he comes round the world; upwards and downwards he stops at its edge.</summary>
    static void Teleport(Vector2 direction)
    {
        var player = UnitManager.Instance.GetLocalPlayer();
        if (player.IsNone) return;
        var grid = TileManager.Instance.Grid;
        var place = Entities.Get<Position>(player).XY + direction * Stride;
        place = new(Scalar.Repeat(place.X, grid.Width), Math.Clamp(place.Y, 0, grid.Height - 1));
        Entities.Get<Position>(player).XY = place;
        Entities.Add(player, new UnitLastPosCpt(place));
    }

    void TurnTo(int page)
    {
        curIndex = page;
        SetItemListByIndex(page);
    }

    static void FillSlots(IEnumerable<ItemAmount> stacks)
    {
        foreach (var (slot, stack) in stacks.Index()) ItemProxy.Instance.SetItem(slot, stack.ToModel());
    }
}
