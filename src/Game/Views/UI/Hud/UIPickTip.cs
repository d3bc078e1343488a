using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>The list of what was just picked up, over the player's head. More of the same adds to the newest row.</summary>
public sealed class UIPickTip : Behaviour
{
    const int PickSounds = 4;

    /// <summary>While the player says something, the list stands above his bubble. In cells, and cells a second.</summary>
    const float BubbleHeight = 0.9f, LiftSpeed = 6;

    static UIPickTip? instance;

    readonly Queue<(string Name, int Count)> infos = [];

    /// <summary>Oldest first.</summary>
    readonly List<UIPickTipItem> activeItems = [];
    float sinceLastEntry, lift;

    public string pickItemPrefab = "";

    /// <summary>From the head, in cells.</summary>
    public Vector2 posOffset;

    /// <summary>Seconds between two entries, and after the last one until all rows leave.</summary>
    public float addTime, stayTime;

    public static void EnsureOnTransform(SceneObject parent) =>
        instance = parent.GetInChildren<UIPickTip>() ?? Instantiate<UIPickTip>("UI Pick Tip", parent);

    public static void AddPick(string name, int count)
    {
        if (!instance.Alive() || count < 1 || name == "") return;
        instance.infos.Enqueue((name, count));
        SoundFacade.Instance.PlaySound($"Thornveil/Audio/UI/UI_Item_Pick_{1 + Chance.Shared.NextInt(PickSounds)}");
    }

    protected override void OnUpdate()
    {
        sinceLastEntry += Clock.Delta;
        if ((sinceLastEntry >= addTime || activeItems.Count == 0) && infos.TryDequeue(out var info)) Show(info.Name, info.Count);
        else if (sinceLastEntry > stayTime)
        {
            activeItems.ForEach(row => row.Out());
            activeItems.Clear();
        }
    }

    protected override void OnLateUpdate()
    {
        if (Object.Children.Count == 0 || Camera.Main is not { } camera) return;
        if (UnitManager.Instance?.GetLocalPlayerSurfaceController() is not { } player) return;
        lift = Scalar.MoveTowards(lift, player.Bubbles.IsAnyShown ? BubbleHeight : 0, LiftSpeed * Clock.Delta);
        var overHead = camera.WorldToScreen(player.RotatorHead.Position.AsVector2() + posOffset + new Vector2(0, lift));
        if (Object.Parent!.Rect().ScreenToLocal(overHead) is { } place) Object.Rect().AnchoredPosition = place;
    }

    static T Instantiate<T>(string skin, SceneObject parent) where T : class =>
        ResFacade.Load<SceneObject>($"Thornveil/UI/{skin}")!.Instantiate(parent).Get<T>()!;

    void Show(string name, int count)
    {
        sinceLastEntry = 0;
        if (activeItems is [.., var newest] && newest.Name == name)
        {
            newest.Add(count);
            return;
        }

        activeItems.ForEach(row => row.Back());
        activeItems.RemoveAll(row => row.IsLeaving);
        activeItems.Add(Instantiate<UIPickTipItem>(pickItemPrefab, Object));
        activeItems[^1].In(name, count);
    }
}
