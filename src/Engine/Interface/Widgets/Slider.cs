namespace Engine.Interface;

/// <summary>A value between two ends, from the left edge of its node to the right one.</summary>
public sealed class Slider : Control, IPressHandler, IDragHandler
{
    float current;

    /// <summary>Only on a real change, whether by the player or by code.</summary>
    public event Action<float>? ValueChanged;

    /// <summary>Anchored at the left edge; it is made as wide as the value.</summary>
    public LayoutBox? Fill { get; set; }

    /// <summary>Anchored at the left edge; it is moved to the value.</summary>
    public LayoutBox? Handle { get; set; }

    public float Min { get; set; }
    public float Max { get; set; } = 1;

    public float Value
    {
        get => current;
        set
        {
            if (SetQuietly(value)) ValueChanged?.Invoke(current);
        }
    }

    /// <summary>Sets the value and tells no listener; false when it had that value already.</summary>
    public bool SetQuietly(float value)
    {
        if (!Change(ref current, Math.Max(Min, Math.Min(Max, value)))) return false;
        Show();
        return true;
    }

    public void OnPointerDown(PointerEvent pointer) => OnDrag(pointer);

    public void OnPointerUp(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer)
    {
        if (Answers && Box.ScreenToLocal(pointer.Position) is { } point)
            Value = Scalar.Lerp(Min, Max, Scalar.InverseLerp(Box.Rect.Left, Box.Rect.Right, point.X));
    }

    protected override void OnEnable() => Show();

    // Its ends and its width may change as well.
    protected internal override void OnLateUpdate() => Show();

    void Show()
    {
        float way = Box.Size.X * Scalar.InverseLerp(Min, Max, Value);
        Fill?.SizeDelta = Fill.SizeDelta with { X = way };
        Handle?.AnchoredPosition = Handle.AnchoredPosition with { X = way };
    }
}
