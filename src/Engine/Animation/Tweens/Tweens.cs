using Engine.Scene;
using Engine.Time;

namespace Engine.Animation;

/// <summary>All running tweens. The frame moves them after the routines and before the late updates.</summary>
public static class Tweens
{
    static readonly List<Tween> running = [];

    public static int Count => running.Count(tween => tween.IsActive && !tween.IsInSequence);

    /// <summary>Kills what was bound to this owner.</summary>
    public static void Kill(object owner)
    {
        foreach (var tween in running)
            if (tween.Owner == owner) tween.Kill();
    }

    public static void KillAll() => running.ForEach(tween => tween.Kill());

    internal static void Add(Tween tween) => running.Add(tween);

    internal static void Update()
    {
        // What a callback starts now takes its first step in the next frame.
        for (int i = 0, count = running.Count; i < count; i++) Advance(running[i]);
        running.RemoveAll(tween => !tween.IsActive || tween.IsInSequence);
    }

    static void Advance(Tween tween)
    {
        if (tween.Owner is SceneThing owner && !owner.Alive()) tween.Kill();
        if (!tween.IsPlaying || tween.IsInSequence) return;
        try
        {
            tween.Advance(tween.IsUnscaled ? Clock.UnscaledDelta : Clock.Delta);
        }
        catch (Exception e) when (Log.Survives(e, tween))
        {
            tween.Kill();
        }
    }
}
