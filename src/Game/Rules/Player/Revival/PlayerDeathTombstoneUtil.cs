using Engine.Physics;
using Thornveil.Network;
using ThornveilPlayerSystem;

namespace Thornveil;

public enum DeathDropMode { Nothing, BagWithoutQuickBar, Everything }

/// <summary>The price of a death: the difficulty says what the player loses, and a tombstone keeps it for him.</summary>
public static class PlayerDeathTombstoneUtil
{
    /// <summary>The slots of the quick bar.</summary>
    const int CapacityDock = 10;

    const int SearchRadius = 10;
    const float RestsBelowSpeedSquared = 0.01f;

    public static DeathDropMode GetDeathDropMode(byte difficult) => difficult switch
    {
        0 or 1 => DeathDropMode.Nothing,
        3 or 4 => DeathDropMode.Everything,
        _ => DeathDropMode.BagWithoutQuickBar,
    };

    /// <summary>False while the body has not come to rest, and for a player who is not dead.</summary>
    public static bool TryCreateDeathTombstone(EntityManager entities, Entity player)
    {
        bool rests = entities.GetOrDefault<UnitColliderStatusComponent>(player).Bottom
            || entities.GetOrDefault<Velocity>(player).Linear.LengthSquared() < RestsBelowSpeedSquared;
        if (rests) CreateDeathTombstoneNow(entities, player);
        return entities.Has<UnitDeathTombstoneDone>(player);
    }

    /// <summary>Wherever the body is: before a save or a revival. It happens once in a death, and never to the living.</summary>
    public static void CreateDeathTombstoneNow(EntityManager entities, Entity player)
    {
        if (!entities.Has<UnitDieComponent>(player) || entities.Has<UnitDeathTombstoneDone>(player)) return;
        entities.Add<UnitDeathTombstoneDone>(player);

        var body = entities.Get<Position>(player).XY;
        var tomb = FindSuitTombPos(TileManager.Instance.Grid.At(body));

        // The map marks this place, and not where he was struck: he may have fallen far.
        var place = tomb?.Center ?? body;
        MiniMapSystem.RecordDeath(place.X, place.Y);

        var lost = CollectAndClearDeathItems(player, GetDeathDropMode(CurrentWorld.Instance.WorldInfo.difficult));

        // A chest knows only id and count: it would forget a scroll's spell and a statue's creature.
        var byKind = lost.ToLookup(pile => pile == new ItemUnitComponent(pile.itemId, pile.count));
        (int ItemId, int Count)[] plain = [.. byKind[true].Select(pile => (pile.itemId, pile.count))];
        foreach (var pile in byKind[false]) LayDown(pile, place);

        if (!NetGameManager.HasAuthority && NetGameManager.Instance is { } room)
        {
            var death = new PlayerReport.Death(
                entities.Get<UnitIDComponent>(player).id, body, entities.Get<PlayerLastDamageSourceComponent>(player));
            room.Report(new PlayerReport.GuestDeath(death, (short)(tomb?.I ?? -1), (short)(tomb?.J ?? -1), plain));
        }
        else Bury(tomb, body, plain);
    }

    /// <summary>The guest's cell, which is negative when he found none, may have been taken since he chose it.</summary>
    public static void HostApplyReportedDeathTombstone(
        short tombI, short tombJ, Vector2 body, IReadOnlyList<(int ItemId, int Count)> drops)
    {
        var grid = TileManager.Instance.Grid;
        var tomb = tombI >= 0 && tombJ >= 0 ? FindSuitTombPos(grid[tombI, tombJ]) : null;
        Bury(tomb ?? FindSuitTombPos(grid.At(body)), body, [.. drops.Where(drop => drop is ( > 0, > 0))]);
    }

    /// <summary>The nearest free cell on firm ground; of equals the lower, then the left one.</summary>
    public static Cell? FindSuitTombPos(Cell middle)
    {
        for (int radius = 0; radius <= SearchRadius; radius++)
            for (int rows = -radius; rows <= radius; rows++)
            {
                int columns = radius - Math.Abs(rows);
                if (CanPlaceDeathTombstone(middle.Offset(rows, -columns))) return middle.Offset(rows, -columns);
                if (CanPlaceDeathTombstone(middle.Offset(rows, columns))) return middle.Offset(rows, columns);
            }
        return null;
    }

    static bool CanPlaceDeathTombstone(Cell cell) =>
        cell is { Exists: true, IsEmpty: true, IsSpokenFor: false, Below.Data: { Bearing: true } or { IsFullBlock: true } };

    static List<ItemUnitComponent> CollectAndClearDeathItems(Entity player, DeathDropMode mode)
    {
        List<ItemUnitComponent> lost = [];
        if (mode == DeathDropMode.Nothing) return lost;

        var bag = ItemProxy.Instance;
        for (int slot = ItemProxy.CAPACITY - 1; slot >= (mode == DeathDropMode.Everything ? 0 : CapacityDock); slot--)
        {
            if (bag.Items[slot].IsEmpty) continue;
            lost.Add(ItemProxy.ToPile(bag.Items[slot]));
            bag.RemoveItem(slot);
        }
        if (mode == DeathDropMode.Everything) TakeEquipment(player, lost);
        return lost;
    }

    static void TakeEquipment(Entity player, List<ItemUnitComponent> lost)
    {
        var world = World.Default!;
        if (world.GetSystem<PlayerDataSystem>().PlayerModel is not { } model) return;
        foreach (var index in Enum.GetValues<EquipmentIndex>())
        {
            if (model[index] is not { IsEmpty: false } piece) continue;
            lost.Add(ItemProxy.ToPile(piece));
            model[index] = ItemProxy.CreateEmptyItem();
            world.GetSystem<EquipEventSystem>().Equipment(player, 0, index.ToItemTag());
        }
    }

    static void Bury(Cell? tomb, Vector2 body, (int ItemId, int Count)[] drops)
    {
        int kept = 0;
        if (tomb is { } cell)
        {
            // The messages of a room carry no more.
            kept = NetGameManager.IsInOnlineRoom() ? OpenChest.Capacity : drops.Length;
            PlaceTombstoneWithItems(cell, [.. drops.Take(kept)]);
        }
        foreach (var (itemId, count) in drops.Skip(kept)) LayDown(new(itemId, count), tomb?.Center ?? body);
    }

    static void PlaceTombstoneWithItems(Cell cell, (int ItemId, int Count)[] drops)
    {
        var chest = new TileChestExtraData();
        chest.Expansion(drops.Length);
        for (int slot = 0; slot < drops.Length; slot++) chest.SetChestData(slot, drops[slot].ItemId, drops[slot].Count);
        byte[] extra = chest.InCode();

        TileManager.Instance.SetTileTypeAndState(cell.I, cell.J, TileTypeConst.TombStone, 0);
        TileManager.Instance.SetTileExtraData(cell.I, cell.J, extra);
        cell.Add<TileMadeByPlayerComponent>();
    }

    /// <summary>An ordinary pile would be swept up long before anybody is back for it.</summary>
    public static void LayDown(ItemUnitComponent pile, Vector2 place) =>
        UnitManager.Instance.MarkMapEntityPersistent(UnitManager.Instance.CreateLocalItem(place, ItemBlob.Write(pile)));
}
