using Engine.Entities;
using Engine.Input;
using Engine.Scene;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>
/// An open chest on a ledge in the sky. He only clicks and drags in it and in the bag, with mouse and fingers at once. That
/// makes nothing and uses nothing up, so every piece must still be somewhere afterwards, and only once.
/// </summary>
sealed class ChestHaunt(Monkey monkey) : Haunt(monkey)
{
    const int ChestId = 50000, BrickId = 110015, LedgeRow = 470, LedgeColumn = 200, LedgeWidth = 41;

    static TileManager Tiles => TileManager.Instance;
    static Cell Chest => Tiles.Grid[LedgeRow + 1, LedgeColumn + LedgeWidth / 2];

    /// <summary>Once he has shut it, a click in the bag may use something up.</summary>
    static bool IsOpen => Views.GetActiveView<PanelChest>() is { state: VState.appeared };

    Antic[] Antics =>
    [
        new(100, () => Monkey.ClickWithin(SomePart())),
        new(150, () => AtSomeSpot(InputFeed.MoveMouse)),
        new(60, () => AtSomeSpot(spot => Carry(Touches.MouseFinger, spot))),
        new(40, () => AtSomeSpot(spot => Carry(finger: 1, spot))),
        new(20, () => InputFeed.TurnWheel(Monkey.Spread() * 3)),
        new(3, InputFeed.LetGoOfEverything),
    ];

    public override void PlayBout()
    {
        SetUp();
        var before = Stock();
        Monkey.ChangeMood(Antics, nothingElse: true);
        for (int frame = 0; frame < FramesABout && IsOpen; frame++)
        {
            Heal();
            Monkey.PlayFrame();
        }
        MonkeyChecks.MustBeTheSame(before, Stock());
        TakeHandsOff();
        MonkeyChecks.NothingIsAstray();
        MonkeyChecks.EscapeFromPanels(Player);
    }

    static Dictionary<int, int> Stock()
    {
        var chest = new OpenChest(Chest.Root);
        var stored = Enumerable.Range(0, chest.SlotCount).Select(slot => (chest[slot].ItemId, chest[slot].Count));
        var lying = UnitManager.Instance.Units.Values
            .Where(unit => Actors.Entities.GetOrDefault<Position>(unit).XY.Y > LedgeRow)
            .Select(Actors.Entities.GetOrDefault<ItemUnitComponent>).Select(pile => (pile.itemId, pile.count));
        var stock = MonkeyChecks.Belongings();
        foreach (var (id, count) in stored.Concat(lying)) stock[id] = stock.GetValueOrDefault(id) + count;

        // A click that falls on the world swings his weapon, and this one wears with every swing.
        stock.Remove(EquipmentData.LifeBranchId);

        // A magic that he takes for the first time comes fully charged.
        return stock.Where(entry => !ConfigManager.Instance.ItemDataMap[entry.Key].IsMagic).ToDictionary();
    }

    /// <summary>He may have come here burning, and death would empty his bag.</summary>
    static void Heal()
    {
        ref var vitals = ref Actors.Entities.Get<PlayerInfomationComponent>(Actors.Find("player"));
        vitals.hp = vitals.hpMax;
    }

    static void Carry(int finger, Vector2 spot)
    {
        bool isDown = Touches.Find(finger) is not null;
        if (finger == Touches.MouseFinger)
        {
            InputFeed.MoveMouse(spot);
            new Control(Button: MouseButton.Left).Feed(!isDown);
            return;
        }
        InputFeed.Finger(finger, spot, isDown ? TouchStage.Moved : TouchStage.Began);
        if (isDown) InputFeed.Finger(finger, spot, TouchStage.Ended);
    }

    void SetUp()
    {
        GoIntoAWorld();
        World.Default!.GetSystem<NatureCreateAnalysisSystem>().Enabled = false;
        Player.PlayStep(Words.Split($"set tile {LedgeRow} {LedgeColumn} to {LedgeRow} {LedgeColumn + LedgeWidth} {BrickId}"));
        Actors.Entities.PlaceUnit(Actors.Find("player"), Chest.Corner);
        var piles = Actors.Entities.Query().All<ItemUnitComponent>().ToList();
        foreach (var pile in piles) Actors.Entities.Add<UnitDestroyComponent>(pile);
        MonkeyEncounters.RemoveWhatStaysForGood();
        Heal();

        // A click that comes too late for the count picker falls on the world, and must not build there.
        InputManager.Instance!.BuildMode = false;
        Player.Frames(FramesToCalmDown);
        if (Chest.IsEmpty) Tiles.PlaceTile(Chest.I, Chest.J, ChestId, playAudio: false);
        MonkeyGround.FillBag(Chance);
        Player.Frames(FramesToCalmDown);
        Tiles.Interactive(Chest.Entity);
        Player.Until(() => IsOpen, "the chest stays shut");
    }

    SceneObject SomePart()
    {
        if (Views.GetActiveView<PanelNumberFilter>() is { } picker && Chance.Next(3) > 0) return picker.Object;
        if (Chance.Next(2) == 0 && Views.GetActiveView<PanelChest>() is { } chest) return chest.Object;
        return Chance.Pick(Views.GetActiveView<SceneMain>()!.UiItemList).ItemGameObject;
    }

    void AtSomeSpot(Action<Vector2> act)
    {
        if (Monkey.SpotWithin(SomePart()) is { } spot) act(spot);
    }
}
