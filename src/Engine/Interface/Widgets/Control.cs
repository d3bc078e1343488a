namespace Engine.Interface;

/// <summary>A widget that the player works, unless it or a group above it is locked.</summary>
public abstract class Control : Widget
{
    public bool Interactable { get; set; } = true;

    protected bool Answers
    {
        get
        {
            for (var node = Object; node is not null; node = node.Parent)
                if (node.Get<OpacityGroup>() is { Enabled: true, Interactable: false }) return false;
            return Interactable;
        }
    }
}

public sealed class Button : Control, IClickHandler
{
    public event Action? Clicked;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Answers) Clicked?.Invoke();
    }
}
