using ThornveilPlayerSystem;
using ThornveilTileSystem;

namespace Thornveil.Network;

/// <summary>
/// The host judges a guest's wishes by his own grid and the rules that hold for himself. Only the answer to that guest is
/// sent from here: the room hears of the change from <see cref="CellNews"/>.
/// </summary>
public sealed class CellVerdicts : RoomSubject
{
    /// <summary>What each guest sees wrongly. He is told once a frame, however often he has asked.</summary>
    readonly Dictionary<Guest, List<Cell>> seenWrongly = [];

    protected internal override void Begin()
    {
        FromGuest<C2H_TileChanged>((guest, wish) =>
        {
            var cell = Tiles.Grid[wish.I, wish.J];
            if (!wish.IsPlace) Dig(guest, cell, seen: (wish.TileType, wish.TileState));
            else if (Vessels.IsVessel(wish.ItemId)) PourOrScoop(guest, cell, wish.ItemId);
            else Place(guest, cell, wish.ItemId);
        });
        FromGuest<C2H_WallChanged>((guest, wish) =>
        {
            if (wish.IsPlace) PlaceWall(guest, Tiles.Grid[wish.I, wish.J], wish.ItemId);
            else if (Tiles.CanDigWall(wish.I, wish.J))
            {
                Tiles.DigWall(wish.I, wish.J);
                Room.Accounts.CountBirths();
            }
        });
        FromGuest<C2H_LiquidChanged>((guest, wish) =>
        {
            Room.Accounts.CountBirths();
            if (wish.Volume == 0) Tiles.RemoveLiquid(wish.I, wish.J);
            else if (wish.Liquid == LiquidKind.Water) Tiles.PlaceLiquid(wish.I, wish.J, LiquidTypeConst.Water, wish.Volume);
            else if (wish.Liquid == LiquidKind.Lava) Tiles.PlaceLiquid(wish.I, wish.J, LiquidTypeConst.Lava, wish.Volume);
        });
        FromGuest<C2H_TileStateChange>(Enchant);
    }

    protected internal override void OnFrame()
    {
        foreach (var (guest, cells) in seenWrongly)
        {
            using var bill = Room.Accounts.Open(guest.Credit);
            Room.Subject<CellSync>().SendWhole(guest, cells);
        }
        seenWrongly.Clear();
    }

    void Dig(Guest guest, Cell cell, (short Type, byte State) seen)
    {
        // Turf may have come or gone before he hears of it.
        var (type, state) = cell.Effective;
        bool isSameBlock = (type, state) == seen
            || TurfGrowthRules.IsStateOnlyTransition(seen.Type, seen.State, type, state);
        if (!isSameBlock)
        {
            Correct(guest, [cell]);
            return;
        }

        // On a slow line he digs it again before he hears that it is gone, and it must count only once.
        if (cell.Has<TileDigComponent>() || cell.Root.Has<TileDigComponent>())
        {
            Debug.Log($"[NetSync] 忽略重复 C2H 挖掘 sender={guest.Uid} ({cell.I},{cell.J})");
            return;
        }
        if (cell.Data.IsIndestructible || !Tiles.CanDigTile(cell.I, cell.J)) return;

        Tiles.DigTile(cell.I, cell.J);
        Room.Accounts.CountBirths();
        if (cell.Type == TileTypeConst.BeehiveBlock) BeehiveAngerUtil.AgitateNearbyBees(Entities, guest.Player, cell.Center);
        Room.SendTo(guest, new H2P_DigAchievementAck(cell.TileId));
    }

    void Place(Guest guest, Cell cell, int itemId)
    {
        // His body has made way already, or he could not have asked. Its copy here only follows.
        World.GetSystem<TileOccupyCheckSystem>().Overlook(guest.Player, cell);
        bool isPlaced = Sanitizer.IsItem(itemId) && ConfigManager.IsTile(itemId) && Tiles.PlaceTile(cell.I, cell.J, itemId);
        if (!isPlaced) Correct(guest, Footprint.For(cell, itemId).Cells);
        Answer(guest, cell, itemId, isPlaced);
    }

    void PlaceWall(Guest guest, Cell cell, int itemId) => Answer(
        guest, cell, itemId,
        isPlaced: Sanitizer.IsItem(itemId) && ConfigManager.IsWall(itemId) && Tiles.PlaceWall(cell.I, cell.J, itemId));

    /// <summary>He gets back what is left: a full bucket is spent with what it pours.</summary>
    void PourOrScoop(Guest guest, Cell cell, int vesselId)
    {
        int leftId = vesselId;
        if (Vessels.IsEmpty(vesselId))
        {
            int filledId = Vessels.PeekFilledContainerItemId(cell, vesselId);
            if (Tiles.RemoveLiquid(cell.I, cell.J) != LiquidKind.None) leftId = filledId;
        }
        else if (Vessels.TryPour(cell, vesselId)) return;
        Room.SendTo(guest, new H2P_PickItem([new(leftId, 1)]));
    }

    /// <summary>Only what a spell or a rune stone can do to that very cell.</summary>
    void Enchant(Guest guest, C2H_TileStateChange wish)
    {
        var cell = Tiles.Grid[wish.I, wish.J];
        if (Tiles.Grid.FindRecord(wish.TileType, wish.NewState) is not { } tile) return;

        if (tile.Id == 0 && SummonUndeadCasting.CanRise(cell) && !cell.IsChanging) cell.RequestChange(tile.Type, tile.State);
        else if (RuneReadings.IsReadingOf(cell, tile.Id)) Room.Subject<RuneReadings>().Grant(guest, wish);
        else if (EarthDrillCasting.IsMaterialFor(cell, tile)) EarthDrillCasting.Place(cell, tile);
        else Correct(guest, Footprint.Of(cell).Cells.Append(cell));
    }

    void Answer(Guest guest, Cell cell, int itemId, bool isPlaced)
    {
        if (isPlaced) Room.SendTo(guest, new H2P_PlaceAchievementAck(itemId, (short)cell.I, (short)cell.J));
        else Room.SendTo(guest, new H2P_PlaceRejectedRefund(itemId));
    }

    /// <summary>He sees these cells wrongly. The empty ones too, or what he has placed ahead would stay.</summary>
    void Correct(Guest guest, IEnumerable<Cell> cells)
    {
        if (!seenWrongly.TryGetValue(guest, out var his)) seenWrongly[guest] = his = [];
        his.AddRange(cells.Where(cell => cell.Exists));
    }
}
