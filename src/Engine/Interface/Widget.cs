using Engine.Scene;

namespace Engine.Interface;

/// <summary>A behaviour of an interface node, whose settings show on the canvas.</summary>
public abstract class Widget : Behaviour
{
    public LayoutBox Box => field ??= Object.Box();

    /// <summary>For setters: tells the canvas when the value is a new one.</summary>
    protected bool Change<T>(ref T current, T value)
    {
        if (EqualityComparer<T>.Default.Equals(current, value)) return false;
        current = value;
        Invalidate();
        return true;
    }

    /// <summary>Has it laid out and drawn anew.</summary>
    public virtual void Invalidate() => Object?.MarkChanged();
}

/// <summary>Fades, locks or lets pointers through everything at and below its node.</summary>
public sealed class OpacityGroup : Widget
{
    public float Alpha { get; set => Change(ref field, Scalar.Clamp01(value)); } = 1;

    /// <summary>Whether the buttons, sliders and input fields inside react.</summary>
    public bool Interactable { get; set; } = true;

    public bool TakesPointers { get; set => Change(ref field, value); } = true;
}

public enum MaskShape
{
    /// <summary>The node's rectangle; pointers outside miss as well.</summary>
    Box,
    /// <summary>The oval in that rectangle.</summary>
    Round,
    /// <summary>Where the node's own picture is.</summary>
    Picture,
}

/// <summary>Shows only the part of its node and all below that lies inside a shape.</summary>
public sealed class Mask : Widget
{
    public MaskShape Shape { get; set => Change(ref field, value); }
}

/// <summary>Takes a branch out of the order of the tree: by layer first, then by order, higher on top.</summary>
public sealed class CanvasOrder : Widget
{
    public int Layer { get; set => Change(ref field, value); }
    public int Order { get; set => Change(ref field, value); }
}
