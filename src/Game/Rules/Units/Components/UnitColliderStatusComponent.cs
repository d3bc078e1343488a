namespace ThornveilUnitComponent;

/// <summary>
/// On which sides tiles stop the unit: the low four bits in this physics step, the high four in the one before.
/// </summary>
public struct UnitColliderStatusComponent : IComponent
{
    const int RightBit = 1, LeftBit = 2, BottomBit = 4, TopBit = 8;
    const int OneStepAgo = 4;

    public byte colliderStatus;

    public readonly bool Right => Is(RightBit);
    public readonly bool Left => Is(LeftBit);
    public readonly bool Bottom => Is(BottomBit);
    public readonly bool Top => Is(TopBit);

    public readonly bool PreRight => Is(RightBit << OneStepAgo);
    public readonly bool PreLeft => Is(LeftBit << OneStepAgo);
    public readonly bool PreBottom => Is(BottomBit << OneStepAgo);
    public readonly bool PreTop => Is(TopBit << OneStepAgo);

    public readonly bool JustLanded => Bottom && !PreBottom;

    /// <summary>Once a step, by the physics that owns the unit.</summary>
    public void SetStatus(bool top, bool bottom, bool left, bool right)
    {
        int now = (top ? TopBit : 0) | (bottom ? BottomBit : 0) | (left ? LeftBit : 0) | (right ? RightBit : 0);
        colliderStatus = (byte)(colliderStatus << OneStepAgo | now);
    }

    readonly bool Is(int bit) => (colliderStatus & bit) != 0;
}
