namespace Thornveil;

/// <summary>A manager of which the game has one at a time. Leaving a world replaces it, so nobody keeps it.</summary>
public abstract class Manager<T> where T : Manager<T>
{
    /// <summary>Null before the start and while a world is being left; for what may run then.</summary>
    [ResetWithGame]
    public static T? Current { get; internal set; }

    public static T Instance => Current ?? throw new InvalidOperationException($"There is no {typeof(T).Name} now.");
}
