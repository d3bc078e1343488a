using Engine.Animation;
using Engine.Input;
using Engine.Interface;

namespace Thornveil;

// Which controls are shown, and where: it depends on the device last used, the player's own layout, and build mode.
public sealed partial class SceneMain
{
    const float BuildModeLayoutAnimationDuration = 0.5f;

    /// <summary>Stands in for the character's block, which build mode slides away: a builder can be bitten too.</summary>
    const string BuilderHpBar = "topRight/builderHpBar";

    static readonly string[] Groups =
        ["topLeft", "topCenter", "topRight", "rightCenter", "bottomLeft", "bottomRight", "bottomCenter"];

    static readonly string[] ForFingers = ["bottomLeft", "bottomRight", "rightCenter"], ForKeys = ["hands", "[CLK]crafting"];

    SceneMainButtonLayoutTarget[] layoutTargets = [];
    Tween? slide;

    /// <summary>How far to the right minimap and quest card stand, or are on their way to.</summary>
    float topRowShift;

    /// <summary>The sticks are shown, and no keys.</summary>
    public bool IsForFingers { get; private set; }

    /// <summary>Those that the player may rearrange.</summary>
    public IEnumerable<SceneMainButtonLayoutTarget> GetBottomButtonLayoutTargets() =>
        layoutTargets.Where(target => target.Default.id.StartsWith("bottom", StringComparison.Ordinal));

    /// <summary>How far a group that is tied to this edge or corner must move to clear notches and rounded corners.</summary>
    static Vector2 IntoSafeArea(Vector2 anchor)
    {
        var screen = ScreenAdapt.Instance;
        return new(
            anchor.X switch { 0 => screen.leftOffset, 1 => -screen.rightOffset, _ => 0 },
            anchor.Y switch { 0 => screen.bottomOffset, 1 => -screen.topOffset, _ => 0 });
    }

    void InitLayout()
    {
        foreach (var part in skin.Children.Select(child => child.Box()).Where(part => part.AnchorMin == part.AnchorMax))
            part.AnchoredPosition += IntoSafeArea(part.AnchorMin);

        var controls = Groups.SelectMany(group => Find(group).Children);
        layoutTargets = [.. controls.Select(node => new SceneMainButtonLayoutTarget(node.Box()))];
        SceneMainButtonLayoutStore.ApplySaved(GetBottomButtonLayoutTargets());
        Listen(input, nameof(input.onBuildModeChange), PlayBuildModeLayoutAnimation);
        SlideControls(input.BuildMode ? 1 : 0);
        ShowControlsFor(Touches.AreInUse);
    }

    void FollowDevice()
    {
        if (IsForFingers != Touches.AreInUse) ShowControlsFor(Touches.AreInUse);
    }

    void ShowControlsFor(bool fingers)
    {
        IsForFingers = fingers;
        foreach (string path in ForFingers) Find(path).Active = fingers;
        foreach (string path in ForKeys) Find(path).Active = !fingers;
        foreach (var hint in skin.AllInChildren<KeyHint>())
        {
            hint.Object.Get<Label>()!.Text = hint.action.Label();
            hint.Object.Active = !fingers;
        }
    }

    /// <summary>The minimap and the quest card step aside from the open bag; where that leaves no space they go.</summary>
    void MakeWayForDrawers()
    {
        var row = Find("topCenter").Box();
        float halfScreen = skin.Box().Size.X / 2, halfRow = row.Size.X / 2;
        float shift = InventoryIsOpen ? Math.Max(0, OpenHandleX + halfRow - halfScreen) : 0;
        float takenOnTheRight = IsInventoryLent ? TilePanelWidth : Find(Character).Box().Size.X;
        row.Object.Active = (shift == 0 && !IsInventoryLent) || shift + halfRow <= halfScreen - takenOnTheRight;
        if (shift != topRowShift) SlideTopRow(row, shift);
    }

    void SlideTopRow(LayoutBox row, float shift)
    {
        const float Seconds = 0.2f;
        topRowShift = shift;
        Tweens.Kill(row);
        Tween.To(row.AnchoredPosition.X, shift, Seconds, x => row.SetAnchoredPosX(x)).Unscaled().BoundTo(row);
    }

    void PlayBuildModeLayoutAnimation(bool buildMode)
    {
        slide?.Kill();
        slide = Tween.To(buildMode ? 0 : 1, buildMode ? 1 : 0, BuildModeLayoutAnimationDuration, SlideControls)
            .Eased(Ease.Linear).BoundTo(this);
    }

    void SlideControls(float share)
    {
        foreach (var target in layoutTargets) target.Slide = Scalar.SmoothStep(0, 1, share);
        Find(BuilderHpBar).Active = share > 0.5f;
    }
}
