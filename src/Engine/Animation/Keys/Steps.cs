namespace Engine.Animation;

/// <summary>Values that jump from one to the next, written <c>0:Leg_Folded; .15:Leg_Long</c>.</summary>
sealed class Steps<T>(IEnumerable<(float Time, T Value)> steps)
{
    readonly (float Time, T Value)[] steps = [.. steps.OrderBy(step => step.Time)];

    public static Steps<T> Parse(string text, Func<string, T> read) =>
        new(text.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(step => step.Split(':', 2) is [var time, var value]
                ? (AnimationXml.Number(time), read(value))
                : throw new FormatException($"\"{step}\" is not a step.")));

    /// <summary>Before the first step there is no value, and <paramref name="otherwise"/> holds.</summary>
    public T At(float time, T otherwise)
    {
        for (int i = steps.Length - 1; i >= 0; i--)
            if (steps[i].Time <= time) return steps[i].Value;
        return otherwise;
    }

    public Steps<T> Retimed(Retiming timing) => new(steps.Select(step => (timing.Of(step.Time), step.Value)));
}
