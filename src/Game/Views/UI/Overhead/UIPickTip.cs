using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// The list of what was just picked up, and of short words to the player, over his head. More of the same adds to the newest row.
/// </summary>
public sealed class UIPickTip : Behaviour
{
    public enum Mode { Pick, Kill, Word }

    const int PickSounds = 4;

    /// <summary>While the player says something, the list moves above his bubble. In cells a second.</summary>
    const float LiftSpeed = 6;

    [ResetWithGame] static UIPickTip? instance;

    readonly Queue<(Mode Mode, string Name, int Count)> infos = [];

    /// <summary>Oldest first.</summary>
    readonly List<UIPickTipItem> activeItems = [];
    float sinceLastEntry, lift;

    public string pickItemPrefab = "";

    /// <summary>From the head, in cells.</summary>
    public Vector2 posOffset;

    /// <summary>Seconds between two entries, and after the last one until all rows leave.</summary>
    public float addTime, stayTime;

    public static void EnsureOnTransform(SceneObject parent) =>
        instance = parent.GetInChildren<UIPickTip>() ?? Overhead.Make<UIPickTip>("UI Pick Tip", parent);

    public static void AddPick(string name, int count)
    {
        if (!instance.Alive() || count < 1 || name == "") return;
        instance.infos.Enqueue((Mode.Pick, name, count));
        SoundFacade.Instance.PlaySound($"Thornveil/Audio/UI/UI_Item_Pick_{1 + Chance.Shared.NextInt(PickSounds)}");
    }

    public static void AddKill(string name)
    {
        if (instance.Alive() && name != "") instance.infos.Enqueue((Mode.Kill, name, 1));
    }

    public static void AddWord(string word)
    {
        if (instance.Alive()) instance.infos.Enqueue((Mode.Word, word, 0));
    }

    protected override void OnUpdate()
    {
        sinceLastEntry += Clock.Delta;
        if ((sinceLastEntry >= addTime || activeItems.Count == 0) && infos.TryDequeue(out var info))
            Show(info.Mode, info.Name, info.Count);
        else if (sinceLastEntry > stayTime)
        {
            activeItems.ForEach(row => row.Out());
            activeItems.Clear();
        }
    }

    protected override void OnLateUpdate()
    {
        if (Object.Children.Count == 0) return;
        if (UnitManager.Current?.GetLocalPlayerSurfaceController() is not { } player) return;
        lift = Scalar.MoveTowards(lift, player.Bubbles.Height, LiftSpeed * Clock.Delta);
        Overhead.Place(Object, player.SteadyHead + posOffset + new Vector2(0, lift));
    }

    void Show(Mode mode, string name, int count)
    {
        sinceLastEntry = 0;
        if (activeItems is [.., var newest] && newest.Mode == mode && newest.Name == name)
        {
            newest.Add(count);
            return;
        }

        activeItems.ForEach(row => row.Back());
        activeItems.RemoveAll(row => row.IsLeaving);
        if (Overhead.Make<UIPickTipItem>(pickItemPrefab, Object) is not { } added) return;
        activeItems.Add(added);
        added.In(mode, name, count);
    }
}
