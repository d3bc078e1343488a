namespace ThornveilPlayerSystem;

/// <summary>The hub's sticks, as the player's body understands them.</summary>
/// <param name="Attack">The way of the blow that he asks for; zero when he asks for none.</param>
readonly record struct PlayerIntent(Vector2 Move, bool Jump, Vector2 Attack, Vector2 Item, Vector2 Tile)
{
    const float TapOffset = 0.5f;

    public bool Swings => Attack != Vector2.Zero;

    /// <param name="attackWasHeld">A tap, which is a press without a direction, strikes once, the way he faces.</param>
    public static PlayerIntent Of(InputManager hub, bool attackWasHeld, bool faceLeft)
    {
        bool isTap = hub.AttackVector == Vector2.Zero && hub.AttackPointerDown && !attackWasHeld;
        var tap = new Vector2(faceLeft ? -TapOffset : TapOffset, 0);
        var attack = isTap ? tap : hub.AttackVector;
        return new(hub.MoveVector, hub.Jump, attack, hub.ItemVector, hub.TileVector);
    }

    /// <param name="side">-1 for left, 1 for right.</param>
    public bool AimsTo(int side) => Attack.X * side > 0 || Item.X * side > 0 || Tile.X * side > 0;
}
