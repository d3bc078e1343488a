namespace Thornveil;

/// <summary>A learned magic as a save keeps it.</summary>
public readonly record struct LearnedMagic(int Kind, int ItemId, int Charges, uint RechargeTime);

/// <summary>
/// The magics that the local player has learned, one of each kind. Recharging one often enough raises its level.
/// </summary>
public sealed class MagicProxy : ProxyBase
{
    /// <summary>With the kind and the item id.</summary>
    public const string NOTI_GET_MAGIC = "NOTI_GET_MAGIC", NOTI_UPGRADE_MAGIC = "NOTI_UPGRADE_MAGIC";

    /// <summary>With the kind and how many times it has been recharged.</summary>
    public const string NOTI_RECHARGE_MAGIC = "NOTI_RECHARGE_MAGIC";

    readonly List<ItemMagicModel> learned = [];
    readonly Dictionary<int, uint> recharges = [];

    public static MagicProxy Instance => GetProxy<MagicProxy>();

    /// <summary>By ascending kind.</summary>
    public IReadOnlyList<ItemMagicModel> itemMagicModelList => learned;

    public static ItemMagicModel CreateItemMagicModel(int kind, int itemId, int itemCount) =>
        kind == MagicKinkConst.Flame
            ? new ItemMagicFlameModel(itemId, itemCount)
            : new ItemMagicModel(itemId, itemCount);

    public static ItemMagicModel CreateItemMagicModel(int itemId, int itemCount) =>
        CreateItemMagicModel(ConfigManager.Instance.GetMagicDataByMagicId(itemId).Kind, itemId, itemCount);

    public static uint GetMagicRechargeTime(int kind) => Instance.recharges.GetValueOrDefault(kind);

    /// <summary>The learned magic of this item's kind, learned now if need be.</summary>
    public static ItemMagicModel GetItemMagicModel(int itemId, int itemCount)
    {
        var fresh = CreateItemMagicModel(itemId, itemCount);
        if (Instance.GetItemMagicModelByKind(fresh.Kind) is { } known) return known;
        Instance.Learn(fresh);
        return fresh;
    }

    public ItemMagicModel? GetItemMagicModelByKind(int kind) => learned.Find(magic => magic.Kind == kind);

    /// <summary>A new kind is learned as this very model; a known one takes over its level and charges.</summary>
    public void AddItemMagicModel(ItemMagicModel model)
    {
        if (GetItemMagicModelByKind(model.Kind) is { } known) MergeMagicCharges(known, model.ItemId, model.ItemCount);
        else Learn(model);
    }

    /// <summary>A higher level replaces a lower one, never the other way round. Returns the charges that found space.</summary>
    public int MergeMagicCharges(ItemMagicModel target, int boundMagicId, int charges)
    {
        if (charges <= 0) return 0;
        target.ItemId = Math.Max(target.ItemId, boundMagicId);
        int added = Math.Min(charges, target.ItemData.StackMax - target.ItemCount);
        if (added <= 0) return 0;

        target.ItemCount += added;
        PostNotification(NOTI_RECHARGE_MAGIC, target.Kind, target.RechargeTime);
        AchievementService.Instance.RefreshMagicState(this);
        return added;
    }

    /// <summary>Fills a magic whose price has been paid. The recharges of all its levels count towards the next.</summary>
    public void RechargeMagic(int kind)
    {
        if (GetItemMagicModelByKind(kind) is not { } magic)
        {
            Debug.LogError($"充能魔法错误，不存在该魔法，魔法种类为 {kind}");
            return;
        }

        uint times = recharges[kind] = recharges.GetValueOrDefault(kind) + 1;
        var level = magic.MagicData;
        bool rises = level.UpgradeMagicId > 0 && times >= level.UpgradeNeed;
        if (rises) magic.ItemId = level.UpgradeMagicId;
        magic.ItemCount = magic.ItemData.StackMax;

        PostNotification(NOTI_RECHARGE_MAGIC, kind, times);
        if (rises) PostNotification(NOTI_UPGRADE_MAGIC, kind, magic.ItemId);
        AchievementService.Instance.Report(AchievementConditionType.ChargeMagic, level.Id);
        AchievementService.Instance.RefreshMagicState(this);
    }

    public List<LearnedMagic> Capture() =>
        learned.ConvertAll(m => new LearnedMagic(m.Kind, m.ItemId, m.ItemCount, m.RechargeTime));

    /// <summary>Replaces all that was learned with what a save holds, and tells nobody.</summary>
    public void Restore(IEnumerable<LearnedMagic> saved)
    {
        Reset();
        foreach (var magic in saved)
        {
            learned.Add(CreateItemMagicModel(magic.ItemId, magic.Charges));
            recharges[magic.Kind] = magic.RechargeTime;
        }
    }

    public void Reset()
    {
        learned.Clear();
        recharges.Clear();
    }

    protected override void OnCreate() => cache = true;

    void Learn(ItemMagicModel magic)
    {
        int firstHigher = learned.FindIndex(other => other.Kind > magic.Kind);
        learned.Insert(firstHigher < 0 ? learned.Count : firstHigher, magic);
        AchievementService.Instance.RefreshMagicState(this);
        PostNotification(NOTI_GET_MAGIC, magic.Kind, magic.ItemId);
    }
}
