using static Thornveil.ItemData;

namespace ThornveilPlayerSystem;

/// <summary>
/// Turns the item stick into uses of the selected item: while the stick is held a ghost shows what would happen, and
/// letting go makes it so.
/// </summary>
[In<PlayerActionGroup>, After<DigHandleSystem>]
public sealed partial class ItemHandleSystem : EntitySystem
{
    const string ClickSound = "Thornveil/Audio/UI/UI_Click_1";

    [Gate] readonly Query players = LocalPlayer.Living();

    /// <summary>The aim of the last frame, if the stick was held then: a release itself has no direction.</summary>
    ItemAim? heldAim;

    bool isEnterControlCancelArea;

    public Ghost Preview { get; } = new();

    static ItemProxy Bag => ItemProxy.Instance;

    public void OnControlCancelAreaPointEnter() => isEnterControlCancelArea = true;

    public void OnControlCancelAreaPointExit() => isEnterControlCancelArea = false;

    /// <summary>The stick comes to rest without having been released, so nothing is used.</summary>
    public void LetGo()
    {
        heldAim = null;
        isEnterControlCancelArea = false;
        Preview.Hide();
    }

    internal static void Click() => SoundFacade.Instance.PlaySound(ClickSound);

    protected override void OnUpdate()
    {
        if (InputManager.Instance is not { } hub || !players.TryFirst(out var player))
        {
            LetGo();
            return;
        }

        var item = IsSaddle(Bag.TileSelectItem) && !IsSaddle(Bag.ItemSelectItem) ? Bag.TileSelectItem : Bag.ItemSelectItem;
        if (hub.HasWorldClickThisFrame && IsSaddle(item) && !isEnterControlCancelArea) TrySaddle(item!, hub.WorldTouchPos);
        hub.HasWorldClickThisFrame = false;

        if (hub.ItemVector != Vector2.Zero || hub.ItemPointerDown)
        {
            heldAim = new(Entities.Get<Position>(player).XY, hub.ItemVector, hub.PointedAt);
            if (item is null || isEnterControlCancelArea || !TryShowGhost(item, heldAim.Value)) Preview.Hide();
            return;
        }

        if (heldAim is { } aim && item is { IsEmpty: false }) Release(item, aim);
        LetGo();
    }

    /// <summary>A stick that was held when the game stopped has not been released.</summary>
    protected override void OnStopRunning() => LetGo();

    bool TryShowGhost(ItemModel item, ItemAim aim)
    {
        var id = item.ItemId;
        var cell = aim.Cell;
        if (item.IsEmpty) return false;
        if (IsSaddle(item)) Preview.ShowItem(id, aim.SaddlePlace, IsAlpacaAt(aim.SaddlePlace));
        else if (ConfigManager.IsPlaceItem(id))
            Preview.ShowItem(id, cell.Corner, aim.IsInReach && PlayerTileEdits.CanPlace(cell, id));
        else if (item is ItemCreatureStatueModel statue)
        {
            var spot = StatueSpot.Near(aim.StatuePlace, aim.Feet, statue.CreatureKind);
            Preview.ShowStatue(statue, spot ?? aim.StatuePlace, isAllowed: spot is not null);
        }
        else if (item.ItemData.Tag == ItemTagType.LiquidBucket)
            Preview.ShowItem(id, cell.Center, aim.IsInReach && Vessels.CanUse(cell, id));
        else return false;
        return true;
    }

    void Release(ItemModel item, ItemAim aim)
    {
        if (item.ItemData.IsConsumable) UseItemConsumable(item);
        else if (isEnterControlCancelArea) return;
        else if (item is ItemCreatureStatueModel statue) SetUp(statue, aim.StatuePlace);
        else if (IsSaddle(item))
        {
            if (!TrySaddle(item, aim.SaddlePlace)) Click();
        }
        else if (ConfigManager.IsPlaceItem(item.ItemId))
        {
            if (aim.IsInReach) PlayerTileEdits.TryPlace(aim.Cell, item);
            Click();
        }
        else if (item.ItemData.Tag == ItemTagType.LiquidBucket)
        {
            if (aim.IsInReach) PourOrScoop(item, aim.Cell);
            Click();
        }
    }

    static void UseUp(ItemModel item)
    {
        int itemId = item.ItemId;
        item.OnUse();
        QuestTaskProxy.Report(TaskType.UseItem, itemId);
    }
}
