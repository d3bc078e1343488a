using Engine.Time;

namespace Thornveil;

// Cooldowns belong to item ids, so all stacks of an item share one.
public sealed partial class ItemProxy
{
    /// <summary>As a timer: the cooldown that the item table gives.</summary>
    public const float TableCooldown = -1;

    readonly Dictionary<int, float> cooldowns = [];
    readonly List<int> cooling = [];

    /// <summary>Every frame, with the item id and the seconds left; the last time with 0.</summary>
    public event Action<int, float>? onItemCDTiemrUpdate;

    public float GetCurCD(int itemId) => cooldowns.GetValueOrDefault(itemId);

    public void SetCurCD(int itemId, float timer = TableCooldown) =>
        cooldowns[itemId] = timer == TableCooldown ? ConfigManager.Instance.GetItemDataByItemId(itemId).CD : timer;

    protected override void OnUpdate()
    {
        // A listener may start another cooldown, so the ids are walked in a copy.
        cooling.Clear();
        cooling.AddRange(cooldowns.Keys);
        foreach (int itemId in cooling)
        {
            float left = cooldowns[itemId] = Math.Max(0, cooldowns[itemId] - Clock.Delta);
            if (left == 0) cooldowns.Remove(itemId);
            onItemCDTiemrUpdate?.Invoke(itemId, left);
        }
    }
}
