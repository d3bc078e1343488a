namespace Thornveil;

/// <summary>The physics layers of units.</summary>
public static class UnitLayers
{
    public const int Player = 0, Creature = 1, Item = 2, Bullet = 3;

    /// <summary>From this layer on a unit passes through tiles and knows nothing of liquids or burial.</summary>
    public const int Phantom = 6;
}
