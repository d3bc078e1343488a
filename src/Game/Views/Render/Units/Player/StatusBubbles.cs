using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// What a player says without being asked. The children of its object are the bubbles, in the order of their kinds.
/// </summary>
public sealed class StatusBubbles : Behaviour
{
    public enum Kind { Heat, Cold, BagFull, CannotDig }

    const string Words = "textT";
    const float PopSeconds = 0.5f, BriefSeconds = 1, BubbleHeight = 0.9f;

    /// <summary>Beyond this column, near the right edge of the world, bubbles stand to the left.</summary>
    const float LastColumnWithSpace = 2550;

    readonly Tween?[] waits = new Tween?[Enum.GetValues<Kind>().Length];
    readonly HashSet<SceneObject> hiding = [];
    Vector2 ownScale;

    /// <summary>How much of the space over his head they take now. In cells.</summary>
    public float Height => Object.Children.Any(bubble => bubble.Active) ? BubbleHeight : 0;

    public void Show(Kind kind, bool isShown)
    {
        var bubble = Object.Children[(int)kind];
        if (isShown) Pop(bubble);
        else if (bubble.Active) Hide(bubble);
    }

    /// <summary>Stays until a second after the last call.</summary>
    public void ShowBriefly(Kind kind, string? text = null)
    {
        var bubble = Object.Children[(int)kind];
        if (text is not null) bubble.Find(Words)!.Get<Label>()!.Text = text;
        if (!bubble.Active || hiding.Contains(bubble)) Pop(bubble);
        waits[(int)kind]?.Kill();
        waits[(int)kind] = Tween.After(BriefSeconds, () => Hide(bubble)).BoundTo(this);
    }

    protected override void OnCreate() => ownScale = Object.LocalScale;

    /// <summary>Seen from afar the words keep their size on the screen.</summary>
    protected override void OnLateUpdate()
    {
        if (RenderManager.Current is { } picture) Object.LocalScale = ownScale * MathF.Max(1, picture.ViewScale);
    }

    /// <summary>The next player to get this view has said nothing yet.</summary>
    protected override void OnDisable()
    {
        Tweens.Kill(this);
        foreach (var bubble in Object.Children) bubble.Active = false;
    }

    void Pop(SceneObject bubble)
    {
        var mirror = new Vector2(Object.Position.X > LastColumnWithSpace ? -1 : 1, 1);
        // Mirrored twice, the words stay readable.
        bubble.Find(Words)!.LocalScale = mirror;
        bubble.LocalScale = Vector2.Zero;
        bubble.Active = true;
        hiding.Remove(bubble);
        Grow(bubble, mirror).Eased(Ease.OutBack);
    }

    void Hide(SceneObject bubble)
    {
        if (hiding.Add(bubble)) Grow(bubble, Vector2.Zero).OnComplete(() => bubble.Active = false);
    }

    static Tween Grow(SceneObject bubble, Vector2 to)
    {
        Tweens.Kill(bubble);
        return Tween.To(() => bubble.LocalScale, to, PopSeconds, scale => bubble.LocalScale = scale).BoundTo(bubble);
    }
}
