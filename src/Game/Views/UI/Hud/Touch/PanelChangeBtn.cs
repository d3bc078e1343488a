using Engine.Interface;
using Engine.Scene;
using static Thornveil.SceneMainButtonLayoutStore;

namespace Thornveil;

/// <summary>
/// The layout editor: copies of the HUD's lower controls, to be dragged, resized and faded. The HUD changes only on saving.
/// </summary>
public sealed class PanelChangeBtn : ViewBase
{
    readonly List<EditableButton> editableButtons = [];
    Slider sizeSlider = null!, alphaSlider = null!;
    EditableButton? selectedButton;

    IEnumerable<SceneMainButtonLayoutTarget> Targets => editableButtons.Select(button => button.Target);

    protected override void OnInitDone()
    {
        sizeSlider = Find<Slider>("SizeSlider");
        sizeSlider.ValueChanged += value =>
            selectedButton?.Entry = selectedButton.Entry with { scale = SliderValueToScale(value) };
        alphaSlider = Find<Slider>("ScaleSlider");
        alphaSlider.Min = SceneMainButtonLayoutTarget.MinAlpha;
        alphaSlider.ValueChanged += value => selectedButton?.Entry = selectedButton.Entry with { alpha = value };
    }

    protected override void OnAppearStart()
    {
        foreach (var target in GetView<SceneMain>()?.GetBottomButtonLayoutTargets() ?? []) editableButtons.Add(Copy(target));
        Select(null);
        Defer(ClearEditableButtons);
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnBack": HideSelf(); break;
            case "[CLK]BtnSave" when editableButtons.Count > 0: SaveCurrentLayout(); break;
            case "[CLK]BtnReturn" when editableButtons.Count > 0: ResetCurrentLayout(); break;
        }
    }

    /// <summary>Leaves a node only its looks, and has it catch pointers as a whole.</summary>
    static void MakeInert(SceneObject copy)
    {
        foreach (var node in copy.Walk().ToArray())
        {
            foreach (var handler in node.Behaviours.Where(each => each is IPointerHandler).ToArray()) handler.DestroyNow();
            node.Get<Graphic>()?.Enabled = true;
            if (node.Parent == copy && node.Get<OpacityGroup>() is { } group) group.Alpha = 1;
        }
        copy.Active = true;
        foreach (var part in copy.Children) part.Active = true;
        (copy.Get<Graphic>() ?? copy.Add<TouchArea>()).TakesPointers = true;
    }

    EditableButton Copy(SceneMainButtonLayoutTarget target)
    {
        var ownGroup = target.Control.Object.Parent!;
        var group = Find(ownGroup.Name).Box();
        group.AnchoredPosition = ownGroup.Box().AnchoredPosition;
        var copy = target.Control.Object.Instantiate(group.Object);
        MakeInert(copy);

        var button = new EditableButton(target, copy.Box()) { Entry = target.Entry };
        var grip = Vector2.Zero;
        var pointer = UIPointerUtil.Get(copy);
        pointer.onPointerDown = press =>
        {
            Select(button);
            grip = group.ScreenToLocal(press.Position)!.Value - new Vector2(button.Entry.x, button.Entry.y);
        };
        pointer.onDrag = drag =>
        {
            var offset = group.ScreenToLocal(drag.Position)!.Value - grip;
            if (skin.Box().ContainsScreenPoint(drag.Position)) button.Entry = button.Entry with { x = offset.X, y = offset.Y };
        };
        return button;
    }

    void Select(EditableButton? button)
    {
        selectedButton = button;
        sizeSlider.Object.Active = alphaSlider.Object.Active = button is not null;
        if (button is null) return;
        sizeSlider.SetQuietly(ScaleToSliderValue(button.Entry.scale));
        alphaSlider.SetQuietly(button.Entry.alpha);
    }

    void SaveCurrentLayout()
    {
        foreach (var button in editableButtons) button.Target.Apply(button.Entry);
        Save(Targets);
        TipsManager.GetInstance().AddTips("按钮设置已保存");
    }

    void ResetCurrentLayout()
    {
        Reset(Targets);
        foreach (var button in editableButtons) button.Entry = button.Target.Entry;
        Select(selectedButton);
        TipsManager.GetInstance().AddTips("按钮设置已还原");
    }

    void ClearEditableButtons()
    {
        foreach (var button in editableButtons) button.Copy.Object.Destroy();
        editableButtons.Clear();
    }

    sealed record EditableButton(SceneMainButtonLayoutTarget Target, LayoutBox Copy)
    {
        /// <summary>As edited so far.</summary>
        public required SceneMainButtonLayoutEntry Entry
        {
            get;
            set
            {
                field = value;
                Target.Preview(value, on: Copy);
            }
        }
    }
}
