namespace Thornveil;

/// <summary>A creature turned to stone, with the pose and the facing in which it can be put up again.</summary>
public sealed class ItemCreatureStatueModel(int itemId, int itemCount, short creatureKind, byte loopAnima, bool faceLeft)
    : ItemModel(itemId, itemCount)
{
    public const int PETRIFICATION_STATUE_ITEM_ID = 40000999;

    public short CreatureKind { get; } = creatureKind;
    public byte LoopAnima { get; } = loopAnima;
    public bool FaceLeft { get; } = faceLeft;

    public override bool CanStackInInventory => false;

    CreatureData Creature =>
        ConfigManager.Instance.GetCreatureDataById(UnitManager.GetUnitIndex(UnitType.CREATURE, CreatureKind));

    public string GetCreatureName() => Creature.Name;

    public override string GetUIIconName() => Creature.PetrifyIcon == "" ? base.GetUIIconName() : Creature.PetrifyIcon;

    public override string GetDisplayName() => Creature.Name == "" ? base.GetDisplayName() : $"{Creature.Name}雕像";

    public override string GetDisplayDesc() =>
        Creature.Name == "" ? base.GetDisplayDesc() : $"由石化术封存的{Creature.Name}雕像，可再次放置为石化状态。";

    public override ItemModel GetCopy() => ItemProxy.CreateItem(ItemId, ItemCount, CreatureKind, LoopAnima, FaceLeft);
}
