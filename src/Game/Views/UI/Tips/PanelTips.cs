using System.Collections;
using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>Short words that rise and go.</summary>
public class PanelTips : ViewBase<TipArgs>
{
    const float queueTimeSpan = 0.7f, BackgroundMargin = 200;
    const int MaxItemsKept = 5;

    /// <summary>The newest is shown first.</summary>
    readonly Stack<string> tipsQueue = [];
    readonly List<SceneObject> tipsItemList = [];
    OriginalPool itemOriginalPool = null!;

    /// <summary>It stands still, so the next long text takes its place.</summary>
    SceneObject? longItem;

    bool rollEnd = true;

    protected virtual string PoolName => "PanelTips.Item";
    protected virtual string LongTimeline => "toast-long";

    /// <summary>This many letters can be read in passing. Where a material comes from takes more.</summary>
    protected virtual int LettersInPassing => 16;

    protected override void OnInitDone() =>
        itemOriginalPool = OriginalPoolFacade.Instance.CreatePool(PoolName, skin.Children[0], MaxItemsKept);

    protected override void OnAppearDone()
    {
        if (Args.Content is not { Length: > 0 } content) return;
        if (!Args.InQueue)
        {
            OnShowTips(content);
            return;
        }
        tipsQueue.Push(content);
        if (rollEnd) StartRoutine(ShowTipsQueue());
    }

    protected override void OnDisappearStart()
    {
        StopAllRoutines();
        rollEnd = true;
    }

    protected override void OnDisappearDone()
    {
        foreach (var item in tipsItemList) itemOriginalPool.Push(item);
        tipsItemList.Clear();
        longItem = null;
    }

    IEnumerator ShowTipsQueue()
    {
        rollEnd = false;
        while (tipsQueue.TryPop(out string? content))
        {
            OnShowTips(content);
            yield return Wait.RealSeconds(queueTimeSpan);
        }
        rollEnd = true;
    }

    void OnShowTips(string content)
    {
        var item = itemOriginalPool.Get(skin)!;
        tipsItemList.Add(item);

        var label = item.Find("Text")!.Get<Label>()!;
        label.Text = char.IsPunctuation(content[^1]) ? content : $"{content}。";
        item.Find("ImageBg")!.Box().SetWidth(2 * (label.PreferredWidth + BackgroundMargin));

        bool isLong = content.Length > LettersInPassing;
        var animation = item.GetOrAdd<AnimationController>();
        animation.PlayOver = () => OnTweenFinished(item);
        animation.Play(isLong ? LongTimeline : "toast");
        if (!isLong) return;
        if (longItem is not null) OnTweenFinished(longItem);
        longItem = item;
    }

    void OnTweenFinished(SceneObject item)
    {
        if (item == longItem) longItem = null;
        tipsItemList.Remove(item);
        itemOriginalPool.Push(item);
        if (tipsQueue.Count == 0 && tipsItemList.Count == 0) HideSelf();
    }
}

/// <summary>The same, in answer to a click in a panel that blurs all else.</summary>
public sealed class PanelTipsBlur : PanelTips
{
    /// <summary>Clear of the materials, which the player watches while he makes one thing after another.</summary>
    const float HigherOverPanels = 80;

    protected override string PoolName => "PanelTips.ItemBlur";

    /// <summary>What stays for long stands below the panel, where it covers nothing.</summary>
    protected override string LongTimeline => IsOverPanel ? "toast-long-below" : base.LongTimeline;

    /// <summary>Down there a shorter one may stay as well.</summary>
    protected override int LettersInPassing => 9;

    static bool IsOverPanel => Views!.UIRootCanvas.Blur > 0;

    protected override void OnAppearStart() => skin.Box().SetAnchoredPosY(IsOverPanel ? HigherOverPanels : 0);
}
