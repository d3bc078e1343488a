namespace Engine.Animation;

enum LineKind { One, Burst, Stream, Trail, Beam, Light }

enum Area { Point, Ring, Disc, Line, Box, Beam, Points }

/// <summary>Whether a piece starts off by its line's angle, or away from or towards the middle.</summary>
enum Heading { Angle, Out, In }

enum OnHit { No, Die, Stick, Bounce }

enum Flip { No, Yes, Any }

/// <summary>
/// One line of an effect: pieces that are born, live and end by the same rules. The names are the file's words.
/// </summary>
sealed class EffectLine
{
    public LineKind Kind;
    public int Index;
    public EffectLine[] AtEnd = [], AtHit = [];

    /// <summary>It plays only where a piece of another line ends or hits.</summary>
    public bool IsOffspring;

    /// <summary>From the &lt;use&gt; lines that led here.</summary>
    public float Scale;

    // Birth
    public float Start;
    public bool StartsAtStop;
    public float? Duration, Step;
    public float Every;
    public Amount Count, Rate;
    public (Amount X, Amount Y) Place, AreaSize;
    public Area Area;
    public int Quality;

    // Life
    public Amount Life;
    public bool Stays, Follows;

    // Motion
    public Amount Speed, Angle, Orbit;
    public Heading Heading;
    public float Gravity, Drag, Wind, Bounce;
    public Vector2 Sway;
    public Keys? Reach;
    public float? Flat;
    public OnHit OnHit;

    // Look; a line without a picture shows the effect's text.
    public EffectPicture? Picture;
    public required EffectColors Colors;
    public required Keys Grow, Fade;
    public Amount Size, Turn, Spin;
    public Color Tint;
    public int? TintValue;
    public Vector2 Pulse;
    public Flip Flip;
    public float Stretch, Tail, Glow, Width;
    public bool FacesWay, Adds, IsBehind, Melts, IsUpright;

    public bool HasPieces => Kind is LineKind.One or LineKind.Burst or LineKind.Stream;

    public bool IsEndless => Stays || Every > 0 || Kind == LineKind.Trail || (Kind == LineKind.Stream && Duration is null);
}
