namespace Engine.Input;

/// <summary>Which of a family of buttons are down, and which changed in this frame.</summary>
sealed class Buttons<TButton> where TButton : struct, Enum
{
    public readonly HashSet<TButton> Down = [], Pressed = [], Released = [];

    public void Set(TButton button, bool isDown)
    {
        if (isDown && Down.Add(button)) Pressed.Add(button);
        if (!isDown && Down.Remove(button)) Released.Add(button);
    }

    public void ReleaseAll()
    {
        Released.UnionWith(Down);
        Down.Clear();
    }

    public void BeginFrame()
    {
        Pressed.Clear();
        Released.Clear();
    }
}
