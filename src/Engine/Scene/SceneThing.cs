using System.Diagnostics.CodeAnalysis;

namespace Engine.Scene;

/// <summary>What objects and behaviours share: they can be destroyed while others still refer to them.</summary>
public abstract class SceneThing
{
    internal bool IsDestroyed { get; private set; }

    bool isBeingDestroyed;

    /// <summary>At the end of this frame, or of the frame in which the delay is over.</summary>
    public void Destroy(float afterSeconds = 0, bool unscaled = false)
    {
        if (afterSeconds <= 0) SceneTree.DestroyLater(this, null);
        else SceneTree.DestroyLater(this, unscaled ? Wait.RealSeconds(afterSeconds) : Wait.Seconds(afterSeconds));
    }

    public void DestroyNow()
    {
        if (isBeingDestroyed) return;
        isBeingDestroyed = true;
        TearDown();
        IsDestroyed = true;
    }

    private protected abstract void TearDown();
}

public static class SceneThingExtensions
{
    /// <summary>The one test for "is there": a destroyed thing that is still referenced counts as absent.</summary>
    public static bool Alive([NotNullWhen(true)] this SceneThing? thing) => thing is { IsDestroyed: false };
}
