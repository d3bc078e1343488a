using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using Engine.Time;

namespace Engine.Animation;

/// <summary>
/// One effect while it plays, in pixels and degrees. It moves in fixed steps: the same seed gives the same picture.
/// </summary>
public sealed partial class PlayingEffect
{
    /// <summary>The value that holds the width and height of whoever the effect follows.</summary>
    public const string SizeValue = "Size";

    public const int MaxPieces = 200;

    const float Step = Clock.FixedStep, StepSlack = 1e-5f;

    /// <summary>Nearly one, so that a stream's first piece comes at once.</summary>
    const float OwedAtFirst = 0.99f;

    /// <summary>The pieces of one line, oldest first, and how far the line has got with their births.</summary>
    sealed class Emitter
    {
        public readonly List<Piece> Pieces = [];
        public int Born, Bursts;
        public float Owed = OwedAtFirst;
    }

    readonly EffectStage stage;
    readonly uint seed;
    readonly List<Emitter> emitters = [];
    readonly List<TrailPoint> path = [];
    Effect effect;
    Vector4[] values = [];
    int windValue;
    EffectLine? trail;
    Vector2? lastPoint;
    float time, unstepped;
    float? stopTime;
    bool isCleared;

    public PlayingEffect(Effect effect, EffectStage stage, uint seed)
    {
        this.stage = stage;
        this.seed = seed;
        Become(effect);
    }

    public Vector2 Point { get; set; }

    /// <summary>Where forward is.</summary>
    public float Angle { get; set; }

    public float Scale { get; set; } = 1;

    /// <summary>Where a beam ends.</summary>
    public Vector2 Target { get; set; }

    /// <summary>Places for lines that are born on a surface.</summary>
    public IReadOnlyList<Vector2> Points { get; set; } = [];

    /// <summary>Far off the screen an effect goes on but makes no new pieces.</summary>
    public bool IsUnseen { get; set; }

    /// <summary>
    /// With a width, a piece that strays out of this band around the point comes in again on the other side. This way
    /// weather keeps up with a moving camera.
    /// </summary>
    public float WrapWidth { get; set; }

    /// <summary>The cells, by column and row, in which pieces end without a trace.</summary>
    public Func<int, int, bool>? IsSheltered { get; set; }

    /// <summary>Where the pieces that the effect itself has made are, in world units.</summary>
    public IEnumerable<Vector2> Places =>
        from line in effect.Lines
        where !line.IsOffspring
        from piece in emitters[line.Index].Pieces
        select piece.Position / Graphics.Sprite.PixelsPerUnit;

    public int PieceCount { get; private set; }

    public bool IsStopped => stopTime is not null;

    /// <summary>Nothing lives, and nothing more will be born.</summary>
    public bool IsOver
    {
        get
        {
            if (PieceCount > 0 || path.Count > 0) return false;
            foreach (var line in effect.Lines)
                if (!IsSpent(line)) return false;
            return true;
        }
    }

    /// <summary>Null for a name that this effect does not know.</summary>
    public float? NumberOf(string name)
    {
        int index = Array.FindIndex(effect.Values, value => value.Name == name);
        return index >= 0 ? values[index].X : null;
    }

    public void Set(string name, float number) => Set(name, new Vector4(number));

    public void Set(string name, Vector2 pair) => Set(name, new Vector4(pair, 0, 0));

    public void Set(string name, Color color) => Set(name, color.ToVector());

    /// <summary>Ends what it plays and goes to the start of another effect, in the memory that it has.</summary>
    [MemberNotNull(nameof(effect))]
    public void Become(Effect next)
    {
        Clear();
        effect = next;
        MakeSpaceFor(next);
        for (int index = 0; index < next.Values.Length; index++) values[index] = next.Values[index].Start;
        windValue = Array.FindIndex(next.Values, value => value.Name == "WindX");
        trail = Array.Find(next.Lines, line => line.Kind == LineKind.Trail);
        Restart();
    }

    /// <summary>Afterwards it can <see cref="Become"/> that effect without allocating.</summary>
    public void MakeSpaceFor(Effect other)
    {
        while (emitters.Count < other.Lines.Length) emitters.Add(new());
        if (values.Length < other.Values.Length) Array.Resize(ref values, other.Values.Length);
    }

    /// <summary>Plays from the start; what still lives, lives on.</summary>
    public void Restart()
    {
        time = 0;
        stopTime = null;
        lastPoint = null;
        isCleared = false;
        path.Clear();
        foreach (var emitter in emitters)
        {
            emitter.Bursts = 0;
            emitter.Owed = OwedAtFirst;
        }
    }

    /// <summary>It makes no new pieces but those that wait for this; what lives, lives on.</summary>
    public void Stop() => stopTime ??= time;

    /// <summary>
    /// Ends it at once. Whoever drops an effect before it is over calls this, to give its pieces back to the stage.
    /// </summary>
    public void Clear()
    {
        stopTime = float.NegativeInfinity;
        isCleared = true;
        foreach (var emitter in emitters) emitter.Pieces.Clear();
        path.Clear();
        Count(-PieceCount);
    }

    public void Advance(float seconds)
    {
        if (isCleared) return;
        for (unstepped += seconds; unstepped >= Step - StepSlack; unstepped -= Step)
        {
            foreach (var line in effect.Lines) Emit(line);
            foreach (var line in effect.Lines) MovePieces(line);
            if (trail is not null) ExtendPath(trail);
            lastPoint = Point;
            time += Step;
        }
    }

    /// <summary>A name that this effect does not know is not an error.</summary>
    void Set(string name, Vector4 value)
    {
        for (int i = 0; i < effect.Values.Length; i++)
        {
            var known = effect.Values[i];
            if (known.Name == name) values[i] = Vector4.Clamp(value, new(known.Least), new(known.Most));
        }
    }

    bool IsSpent(EffectLine line)
    {
        if (line.IsOffspring || line.Quality > stage.Quality) return true;
        if (line.Kind is LineKind.Beam or LineKind.Light) return AgeShareOf(line) >= 1;
        if (line.StartsAtStop) return time > stopTime || (!IsStopped && !effect.IsEndless);
        return IsStopped || (!line.IsEndless && time > line.Start + (line.Duration ?? 0) + Step);
    }

    /// <summary>How far a beam or light is through its life; below 0 before it begins.</summary>
    float AgeShareOf(EffectLine line)
    {
        float life = line.Life.From, share = (time - line.Start) / life;
        if (!line.Stays) return share;
        return stopTime is { } stopped ? 0.5f + (time - stopped) / life : Math.Min(share, 0.5f);
    }

    void ExtendPath(EffectLine line)
    {
        while (path.Count > 0 && time - path[0].Time > line.Life.From) path.RemoveAt(0);
        if (!IsStopped) path.Add(new(Point, time));
    }

    void Count(int pieces)
    {
        PieceCount += pieces;
        stage.PieceCount += pieces;
    }

    internal Span<Piece> PiecesOf(EffectLine line) => CollectionsMarshal.AsSpan(emitters[line.Index].Pieces);

    static Vector2 Towards(float degrees)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        return new(cos, sin);
    }

    static Vector2 Turned(Vector2 way, float degrees) =>
        Vector2.TransformNormal(way, Matrix3x2.CreateRotation(float.DegreesToRadians(degrees)));

    static float AngleOf(Vector2 way) => float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
}
