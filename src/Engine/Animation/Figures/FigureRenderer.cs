using Engine.Graphics;
using Engine.Scene;
using Engine.Time;

namespace Engine.Animation;

/// <summary>
/// Moves a figure after all updates of the frame and draws it where its object stands. Mirror the object to turn it round.
/// </summary>
public sealed class FigureRenderer : Renderer
{
    /// <summary>
    /// A figure that moves farther than this in one frame was put there: nothing trails behind. In its own units, which on a
    /// panel that slides in are far smaller than the world's.
    /// </summary>
    const float LongestStep = 3;

    const float SlowestGait = 0.7f, FastestGait = 1.6f;

    /// <summary>Pixels a second; a clip that is slower than this only shifts its weight.</summary>
    const float MinGroundSpeed = 20;

    /// <summary>Shared by all: one figure is drawn after the other. The light's picture has a size of its own.</summary>
    static readonly FlattenedQuads faded = new(), fadedLight = new();

    readonly List<(SceneObject Follower, int Bone)> followers = [];
    Vector2? lastPlace;

    public Rig Rig { get; set; } = null!;

    /// <summary>What "{key}" stands for in the names of the rig's pictures.</summary>
    public string Key { get; set; } = "";

    public float Speed { get; set; } = 1;
    public Color Color { get; set; } = Color.White;

    /// <summary>Goes on while the game is paused.</summary>
    public bool Unscaled { get; set; }

    /// <summary>Gaits play as fast as the object moves, so that feet do not slide.</summary>
    public bool MatchesGait { get; set; }

    /// <summary>Sorts it at this depth, wherever its object is.</summary>
    public float? SortingDepth { get; set; }

    public Figure Figure => field ??= new(Rig);

    public FigurePainter Painter => field ??= new(Figure, Key);

    public override SortKey SortKey => new(SortingDepth ?? Object.Position.Z, SortingOrder);

    /// <summary>A new child object that stays on a bone and turns with it.</summary>
    public SceneObject AddFollower(string bone)
    {
        int index = Rig.IndexOfBone(bone);
        if (index == Bone.None) throw new ArgumentException($"{Rig.Name} has no bone \"{bone}\".");
        followers.Add((new(bone, Object) { Layer = Object.Layer }, index));
        PlaceFollowers();
        return followers[^1].Follower;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        lastPlace = null;
    }

    protected internal override void OnLateUpdate()
    {
        float seconds = Unscaled ? Clock.UnscaledDelta : Clock.Delta;
        if (seconds > 0) MeasureVelocity(seconds);
        if (MatchesGait) MatchGait();
        Figure.Advance(seconds * Speed);
        PlaceFollowers();
    }

    protected override void Draw(Batch batch)
    {
        if (Color.A < 1)
        {
            var whole = batch.Stage == DrawStage.Matter ? faded : fadedLight;
            Painter.Draw(whole, Object.LocalToWorld, Color.WithAlpha(1));
            whole.Draw(batch, Values, Color.A);
        }
        else Painter.Draw(batch, Object.LocalToWorld, Color);
    }

    void MeasureVelocity(float seconds)
    {
        var place = Object.LocalToWorld.Translation;
        var step = lastPlace is { } last ? -Object.ToLocal(last) : Vector2.PositiveInfinity;
        bool hasLeapt = step.Length() > LongestStep;
        if (hasLeapt) Figure.Skeleton.Settle();
        Figure.Skeleton.Velocity = hasLeapt ? default : step * Sprite.PixelsPerUnit / seconds;
        lastPlace = place;
    }

    void MatchGait()
    {
        if (Figure.Clock[0] is not { } gait) return;
        float usualSpeed = Math.Abs(Figure.GroundSpeed(Rig, gait.Clip));
        if (usualSpeed > MinGroundSpeed)
            gait.Rate = Math.Clamp(Math.Abs(Figure.Skeleton.Velocity.X) / usualSpeed, SlowestGait, FastestGait);
    }

    void PlaceFollowers()
    {
        foreach (var (follower, bone) in followers)
        {
            var place = Figure.Skeleton[bone];
            follower.LocalPosition = new(place.Translation / Sprite.PixelsPerUnit, follower.LocalPosition.Z);
            follower.LocalRotation = float.RadiansToDegrees(MathF.Atan2(place.M12, place.M11));
        }
    }
}
