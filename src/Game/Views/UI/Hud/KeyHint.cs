using Engine.Scene;

namespace Thornveil;

/// <summary>Marks a label of the HUD that names the key of an action, and that a player using fingers does not see.</summary>
public sealed class KeyHint : Behaviour
{
    public GameAction action;
}
