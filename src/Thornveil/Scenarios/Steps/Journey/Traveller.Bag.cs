using Engine.Graphics;
using Engine.Input;
using Engine.Time;
using ThornveilPlayerSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

// The bag and the panels.
sealed partial class Traveller
{
    const int FramesToSlide = 30, MinFreeSlots = 6, FramesOfADrag = 4, FramesToSwallow = 45;
    const float SecondsBetweenMeals = 8;

    /// <summary>The best first.</summary>
    static readonly int[] Remedies = [70000031, 70000030, 70000013, 70000069, 70000002, 70000014, 70000062, 70000011];

    static double lastMeal;

    /// <summary>What he does not throw away when the bag fills up, besides gear and remedies.</summary>
    public static int[] Kept { get; set; } = [];

    static ItemProxy Bag => ItemProxy.Instance;
    static int Weapon => World.GetSystem<PlayerDataSystem>().Weapon.Id;
    static ViewCore Views => Facade.Instance.ViewCore;

    /// <summary>On furniture the right button would use that, and not the selected item.</summary>
    static Cell ClearOfFurniture => Around(Footing.Offset(1, Reach), FarthestPile).First(cell => !cell.IsUsable);

    public static int Count(int itemId) => Bag.GetItemCount(itemId);

    /// <summary>Clicks it in the bag, which selects it or puts it on.</summary>
    public void Take(int itemId)
    {
        if (Bag.ItemSelectItem?.ItemId == itemId || Weapon == itemId) return;
        if (Count(itemId) == 0) throw new StepFailure($"there is no {itemId} in the bag");
        SlideBag(open: true);
        Click($"bag/{itemId}");
        SlideBag(open: false);
    }

    public void Consume(int itemId)
    {
        Take(itemId);
        RightClick(ClearOfFurniture);
        player.Frames(FramesToSwallow);
    }

    public void CastASpell()
    {
        var spell = Bag.Items.OfType<ItemMagicModel>().FirstOrDefault() ?? throw new StepFailure("there is none in the bag");
        Persist(() => Vitals.mp < Vitals.mpMax, maxAttempts: 3, () =>
        {
            Take(spell.ItemId);
            PointAt(ClearOfFurniture.Center);
            player.HoldUntil(GameAction.Use, () => Vitals.mp < Vitals.mpMax, FramesOfALook);
            player.Frames(FramesToSwallow);
        }, () => "it has cost nothing");
    }

    public void Click(string node) => player.PlayStep(new(["click", node]));

    /// <summary>Opens the panel by its key, or else at the nearest such station.</summary>
    public T Open<T>(GameAction key, int? stationId) where T : ViewBase
    {
        Persist(() => Views.GetActiveView(typeof(T).Name) is not null, maxAttempts: 3, () =>
        {
            MakeRoom();
            if (stationId is { } id) UseNearest([id]);
            else player.Hold(key, frames: 1);
            player.Frames(FramesToSlide);
        }, () => $"{typeof(T).Name} does not open");
        return (T)Views.GetActiveView(typeof(T).Name)!;
    }

    public void ClosePanel()
    {
        player.Hold(GameAction.Settings, frames: 1);
        player.Frames(FramesToSlide);
        SlideBag(open: false);
    }

    void SlideBag(bool open)
    {
        if (((SceneMain)Views.GetActiveView(nameof(SceneMain))!).InventoryIsOpen == open) return;
        player.Hold(GameAction.Bag, frames: 1);
        if (open) player.Frames(FramesToSlide);
    }

    void WieldBestOf(int[] tools)
    {
        int best = tools.FirstOrDefault(tool => tool == Weapon || Count(tool) > 0);
        if (best != 0) Take(best);
    }

    void EatIfHurt()
    {
        if (IsDead || Vitals.hp > Vitals.hpMax / 2 || Math.Abs(Clock.Elapsed - lastMeal) < SecondsBetweenMeals) return;
        int remedy = Remedies.FirstOrDefault(item => Count(item) > 0);
        if (remedy == 0) return;
        lastMeal = Clock.Elapsed;
        Consume(remedy);
    }

    /// <summary>Drags what he has no use for out of the bag, and leaves it behind.</summary>
    void MakeRoom()
    {
        if (Bag.Items.Count(item => item.IsEmpty) >= MinFreeSlots) return;
        int[] junk = [.. Bag.Items.Index().Where(slot => IsJunk(slot.Item)).Select(slot => slot.Index)];
        if (junk.Length == 0) return;
        var place = Footing;
        GoTo(PlaceNear(place.Offset(0, -2 * FarthestPile), FarthestPile) ?? place);
        SlideBag(open: true);
        foreach (int slot in junk) DragOut(slot);
        SlideBag(open: false);
        GoTo(place);
    }

    static bool IsJunk(ItemModel item) =>
        item is { IsEmpty: false, ItemData.IsEquipment: false } && !Kept.Contains(item.ItemId) && !Remedies.Contains(item.ItemId);

    void DragOut(int slot)
    {
        var from = InterfaceReadings.UncoveredMiddle(new([$"SceneMain/slot{slot}"]));
        InputFeed.MoveMouse(from);
        InputFeed.Press(MouseButton.Left);
        for (int frame = 0; frame <= FramesOfADrag; frame++)
        {
            InputFeed.MoveMouse(Vector2.Lerp(from, Screen.Size * 0.7f, (float)frame / FramesOfADrag));
            player.Frame();
        }
        InputFeed.Release(MouseButton.Left);
        player.Frame();
    }
}
