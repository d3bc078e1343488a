namespace Engine.Animation;

/// <summary>One small picture of an effect.</summary>
struct Piece
{
    /// <summary>Counts the births of its line; all its random numbers follow from this.</summary>
    public int Number;

    /// <summary>Where the effect was at its birth, its place in the area around that, and how far it has moved since.</summary>
    public Vector2 Home, Offset, Moved;

    public Vector2 Position, Velocity;
    public float Age, Life, Size, Turn, Spin, Heading, Orbit;
    public bool IsStuck;

    /// <summary>On the far half of a circle that lies on the ground.</summary>
    public bool IsFar;
}

/// <summary>What a random number is for. Each has its own, so that changing one word of a line disturbs no other.</summary>
enum Purpose
{
    Share, Life, Size, Round, Depth, Spot, SpotX, Speed, Turn, Spin, Orbit, Sway, Flip, Phase, Variant, PlaceX, PlaceY, Start,
}
