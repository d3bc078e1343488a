namespace Engine.Input;

/// <summary>Which of a family of buttons are down, and which went down in this frame.</summary>
sealed class Buttons<TButton> where TButton : struct, Enum
{
    public readonly HashSet<TButton> Down = [], Pressed = [];

    public void Set(TButton button, bool isDown)
    {
        if (!isDown) Down.Remove(button);
        else if (Down.Add(button)) Pressed.Add(button);
    }

    public void ReleaseAll() => Down.Clear();

    public void BeginFrame() => Pressed.Clear();
}
