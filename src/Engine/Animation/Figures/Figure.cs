namespace Engine.Animation;

/// <summary>A rig in motion: a clock, the bones it moves, and what they wear. Drawing it is the renderer's business.</summary>
public sealed class Figure
{
    public Figure(Rig rig)
    {
        Rig = rig;
        Clock = new(rig);
        Skeleton = new(rig);
        Outfit = new(rig);
        Advance(0);
        Skeleton.Settle();
    }

    public Rig Rig { get; }
    public ClipClock Clock { get; }
    public Skeleton Skeleton { get; }
    public Outfit Outfit { get; }

    public void Advance(float seconds)
    {
        Clock.Advance(seconds);
        Skeleton.Follow(Clock, seconds);
        Outfit.Follow(Clock);
    }

    /// <summary>Pixels a second at which a gait's standing feet do not slide; 0 for a clip that goes nowhere.</summary>
    public static float GroundSpeed(Rig rig, Clip clip) => clip.GroundSpeed ??= MeasureGroundSpeed(rig, clip);

    static float MeasureGroundSpeed(Rig rig, Clip clip)
    {
        const int Samples = 96;
        const float OffTheFloor = 0.8f;
        if (clip.Stride != 0 || !clip.OnFloor || clip.LoopStart is null) return clip.Stride / clip.Length;

        var figure = new Figure(rig);
        figure.Clock.Play(0, clip.Name);
        float step = clip.Length / Samples, way = 0, time = 0;
        (int Number, Vector2 Place)? before = null;
        for (int i = 0; i < Samples; i++)
        {
            figure.Advance(step);
            var sole = figure.Skeleton.LowestSole();
            if (sole is { Place.Y: < OffTheFloor } standing && before?.Number == standing.Number)
            {
                way += before.Value.Place.X - standing.Place.X;
                time += step;
            }
            before = sole;
        }
        return time > 0 ? way / time : 0;
    }
}
