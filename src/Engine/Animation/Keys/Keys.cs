namespace Engine.Animation;

/// <summary>How a value travels from one key to the next.</summary>
public enum Way { Flow, Line, In, Out, Hold, Spring }

public readonly record struct Key(float Time, Vector2 Value, Way Way = Way.Flow);

/// <summary>
/// One or two numbers over time, written <c>0:28/out .26:-28</c>. Unless a key names another way the curve flows:
/// it rounds off at turning points, runs through the keys between them and never swings past one.
/// </summary>
public sealed class Keys
{
    const float SpringFading = 5, SpringSwing = 11;

    readonly Key[] keys;
    readonly Vector2[] slopes;

    /// <summary>After this time the curve is back at its first key; 0 when it ends with its last.</summary>
    readonly float cycle;

    public Keys(IEnumerable<Key> keys, float cycle = 0)
    {
        this.cycle = cycle;
        this.keys = [.. keys.Select(key => key with { Time = Wrapped(key.Time) }).OrderBy(key => key.Time)];
        if (this.keys.Length == 0) throw new FormatException("A curve needs a key.");
        slopes = [.. this.keys.Select((_, index) => SlopeAt(index))];
    }

    /// <summary>A single number stands for both.</summary>
    public static Keys Parse(string text) => Parse(text, 0, number => new(number));

    /// <param name="widen">Says which pair a single number stands for.</param>
    public static Keys Parse(string text, float cycle, Func<float, Vector2> widen) =>
        new(text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(key => ParseKey(key, widen)), cycle);

    public Vector2 At(float time)
    {
        int next = 0;
        while (next < keys.Length && keys[next].Time <= time) next++;
        if (keys.Length == 1 || (cycle == 0 && next == 0)) return keys[0].Value;
        if (cycle == 0 && next == keys.Length) return keys[^1].Value;

        int from = next == 0 ? keys.Length - 1 : next - 1, to = next == keys.Length ? 0 : next;
        float span = SpanAfter(from), passed = time - keys[from].Time + (next == 0 ? cycle : 0);
        float share = span > 0 ? passed / span : 1;
        return keys[from].Way == Way.Flow
            ? Flow(keys[from].Value, keys[to].Value, slopes[from] * span, slopes[to] * span, share)
            : Vector2.Lerp(keys[from].Value, keys[to].Value, Progress(keys[from].Way, share));
    }

    internal Keys Retimed(Retiming timing, float newCycle) =>
        new(keys.Select((key, index) =>
            new Key(timing.Of(key.Time), key.Value, timing.IsBackwards ? WayBack(index) : key.Way)), newCycle);

    internal Keys Strengthened(float amount, Vector2 rest) =>
        new(keys.Select(key => key with { Value = rest + (key.Value - rest) * amount }), cycle);

    static Key ParseKey(string text, Func<float, Vector2> widen) => text.Split(':', '/') switch
    {
        [var time, var value] => new(AnimationXml.Number(time), AnimationXml.Pair(value, widen)),
        [var time, var value, var way] =>
            new(AnimationXml.Number(time), AnimationXml.Pair(value, widen), AnimationXml.Choice<Way>(way)),
        _ => throw new FormatException($"\"{text}\" is not a key."),
    };

    static float Progress(Way way, float share) => way switch
    {
        Way.Hold => 0,
        Way.In => Ease.InCubic.At(share),
        Way.Out => Ease.OutCubic.At(share),
        Way.Spring => 1 - MathF.Exp(-SpringFading * share) * MathF.Cos(SpringSwing * share) * (1 - share),
        _ => share,
    };

    internal static Vector2 Flow(Vector2 from, Vector2 to, Vector2 leaving, Vector2 arriving, float t)
    {
        float t2 = t * t, t3 = t2 * t;
        return from + (to - from) * (3 * t2 - 2 * t3) + leaving * (t3 - 2 * t2 + t) + arriving * (t3 - t2);
    }

    Way WayBack(int index) => keys[Before(index)].Way switch { Way.In => Way.Out, Way.Out => Way.In, var way => way };

    /// <summary>Level at turning points; elsewhere a mean of both sides that favours the slower, so nothing overshoots.</summary>
    Vector2 SlopeAt(int index)
    {
        if (cycle == 0 && (index == 0 || index == keys.Length - 1)) return Vector2.Zero;
        float before = SpanAfter(Before(index)), after = SpanAfter(index);
        if (before <= 0 || after <= 0) return Vector2.Zero;
        var arriving = (keys[index].Value - keys[Before(index)].Value) / before;
        var leaving = (keys[(index + 1) % keys.Length].Value - keys[index].Value) / after;
        return new(Mean(arriving.X, leaving.X), Mean(arriving.Y, leaving.Y));

        float Mean(float a, float b) =>
            a * b <= 0 ? 0 : 3 * (before + after) / ((2 * after + before) / a + (after + 2 * before) / b);
    }

    int Before(int index) => (index + keys.Length - 1) % keys.Length;

    float SpanAfter(int index)
    {
        float next = index + 1 < keys.Length ? keys[index + 1].Time : cycle + keys[0].Time;
        return next - keys[index].Time;
    }

    float Wrapped(float time) => cycle > 0 ? Scalar.Repeat(time, cycle) : time;
}

/// <summary>Converts times to another speed and start. A negative speed runs backwards from the start.</summary>
readonly record struct Retiming(float Speed, float Start)
{
    public bool IsBackwards => Speed < 0;

    public float Of(float time) => Start + time / Speed;
}
