using Thornveil.Network;
using static Thornveil.MagicData.ElementType;

namespace Thornveil;

/// <summary>The spell, or the dust where there is none to learn.</summary>
public readonly record struct RuneGift(int MagicId, int DustId, int DustCount);

/// <summary>A rune stone can be read once: it teaches a spell of its element, or gives dust, and falls asleep.</summary>
public sealed class TileActivateInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    public static int[] GetRuneStoneMagicIds(MagicData.ElementType element) => element switch
    {
        Fire => [60000000, 60000003, 60000006, 60000012, 60000009],
        Earth => [60000028, 60000031, 60000058, 60000061],
        Water => [60000040, 60000021, 60000018],
        Wind => [60000037, 60000025, 60000046, 60000049, 60000052, 60000055],
        _ => [],
    };

    public static void PutToSleep(Cell stone)
    {
        foreach (var cell in CrossTileLinks.CellsOf(stone)) cell.RequestChange(stone.Type, (byte)(stone.State - 1));
    }

    /// <summary>A guest's gift comes a moment after his reading: he may know the spell by then, or have a full bag.</summary>
    public static void Give(RuneGift gift)
    {
        bool isNew = gift.MagicId != 0 && IsUnlearned(ConfigManager.Instance.GetMagicDataByMagicId(gift.MagicId));
        if (!isNew || !GrantRuneStoneMagic(gift.MagicId)) GiveRuneStoneDust(gift.DustId, gift.DustCount);
    }

    public override void InteractiveEvent()
    {
        // It was read a moment ago, or is being dug.
        if (Root.IsChanging) return;

        var stone = XmlFacade.Instance.Get<RuneStoneActivateInfoProvider>().Get(Root.Type, Root.State);
        if (stone.Id < 1)
        {
            Debug.LogError($"符文石碑配置缺失: type={Root.Type}, state={Root.State}");
            return;
        }

        int magicId = stone.ElementPR > Chance.Shared.NextFloat() ? PickUnlearnedRuneStoneMagicId(stone.Element) : 0;
        int dust = Chance.Shared.NextInt(stone.ItemCountMin, stone.ItemCountMax + 1);
        if (magicId == 0 && !InventoryReceive.CanReceive(stone.ItemId, dust))
        {
            InventoryReceive.NotifyFull();
            return;
        }

        PlayUseSound();
        QuestTaskProxy.Report(TaskType.FindARuneStone);
        PutToSleep(Root);
        NetGameManager.Instance?.Report(new TileReport.ChangedByMagic((short)Root.I, (short)Root.J, Root.TileId - 1));

        var gift = new RuneGift(magicId, stone.ItemId, dust);
        if (NetGameManager.HasAuthority) Give(gift);
        else NetGameManager.Instance?.Report(new TileReport.RuneRead((short)Root.I, (short)Root.J, gift));
    }

    static bool IsUnlearned(MagicData magic) => magic.Id > 0 && MagicProxy.Instance.GetItemMagicModelByKind(magic.Kind) is null;

    /// <summary>0 when the player knows them all.</summary>
    static int PickUnlearnedRuneStoneMagicId(MagicData.ElementType element)
    {
        MagicData[] unlearned =
            [.. GetRuneStoneMagicIds(element).Select(ConfigManager.Instance.GetMagicDataByMagicId).Where(IsUnlearned)];
        return unlearned.Length == 0 ? 0 : unlearned[Chance.Shared.NextInt(unlearned.Length)].Id;
    }

    static bool GrantRuneStoneMagic(int magicId)
    {
        if (!ConfigSafe.TryGetValidItem(magicId, out var item))
        {
            Debug.LogError($"符文石碑奖励魔法道具配置无效: magicId={magicId}");
            return false;
        }

        MagicProxy.Instance.AddItemMagicModel(MagicProxy.CreateItemMagicModel(item.Id, item.StackMax));
        Tips.AddTips($"从符文石碑中习得了{item.NameKey}");
        return true;
    }

    static void GiveRuneStoneDust(int itemId, int count)
    {
        if (count <= 0) return;
        ItemProxy.Instance.PickItem(itemId, count);
        string name = ConfigSafe.GetItemDisplayName(itemId);
        Tips.AddTips($"获得了{count}个{(name == "" ? $"道具#{itemId}" : name)}");
    }
}
