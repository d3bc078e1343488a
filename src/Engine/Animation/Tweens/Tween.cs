namespace Engine.Animation;

public enum LoopStyle { Restart, BackAndForth }

/// <summary>
/// A change over time. It runs from the moment it is made, is set up by chained calls, and is gone when it is complete:
/// <c>Tween.To(0, 1, 0.3f, a => group.Alpha = a).Eased(Ease.OutBack).Unscaled().OnComplete(Close)</c>.
/// </summary>
public abstract partial class Tween
{
    public const int Forever = -1;

    /// <summary>Frame times do not add up exactly; without this slack half a second would take 31 frames.</summary>
    const double Slack = 1e-5;

    float delay;
    int loops = 1, loopsDone;
    LoopStyle loopStyle;
    bool isKept;
    double elapsed;
    Action? completed, loopCompleted;

    private protected Tween() => Tweens.Add(this);

    /// <summary>Of one loop, without the delay.</summary>
    public abstract float Duration { get; }

    /// <summary>Not killed, and not yet removed after its end.</summary>
    public bool IsActive { get; private set; } = true;

    public bool IsPaused { get; private set; }
    public bool IsComplete { get; private set; }
    public bool IsPlaying => IsActive && !IsPaused && !IsComplete;

    internal object? Owner { get; private set; }
    internal bool IsUnscaled { get; private set; }

    /// <summary>Its sequence moves it, not the clock.</summary>
    internal bool IsInSequence { get; set; }

    internal float WholeDuration => loops == Forever ? float.PositiveInfinity : delay + Duration * loops;

    private protected Ease Ease { get; private set; } = Ease.OutQuad;

    public Tween Eased(Ease ease)
    {
        Ease = ease;
        return this;
    }

    public Tween Delayed(float seconds)
    {
        delay = seconds;
        return this;
    }

    public Tween Looped(int times = Forever, LoopStyle style = LoopStyle.Restart)
    {
        loops = times;
        loopStyle = style;
        return this;
    }

    /// <summary>Goes on while the game is paused.</summary>
    public Tween Unscaled()
    {
        IsUnscaled = true;
        return this;
    }

    /// <summary>Stays after its end, so that it can be restarted. Kill it, or bind it to an owner.</summary>
    public Tween Kept()
    {
        isKept = true;
        return this;
    }

    /// <summary>Dies with a scene object or behaviour, and with <see cref="Tweens.Kill"/> of any owner.</summary>
    public Tween BoundTo(object owner)
    {
        Owner = owner;
        return this;
    }

    public Tween OnComplete(Action action)
    {
        completed += action;
        return this;
    }

    public Tween OnLoopComplete(Action action)
    {
        loopCompleted += action;
        return this;
    }

    public Tween Pause()
    {
        IsPaused = true;
        return this;
    }

    public Tween Play()
    {
        IsPaused = false;
        return this;
    }

    /// <summary>Plays again from the start, delay included.</summary>
    public void Restart()
    {
        Rewind();
        IsPaused = false;
        Seek(0);
    }

    /// <summary>Jumps to the end and tells the listeners. An endless tween has no end to jump to.</summary>
    public void Complete()
    {
        if (loops != Forever) Seek(WholeDuration);
    }

    /// <summary>Stops where it is and tells nobody.</summary>
    public void Kill() => IsActive = false;

    internal void Advance(float seconds) => Seek(elapsed + seconds);

    internal void Rewind()
    {
        elapsed = 0;
        loopsDone = 0;
        IsComplete = false;
    }

    internal void Seek(double time)
    {
        if (!IsActive || IsComplete) return;
        elapsed = time;
        double running = time - delay;
        if (running < -Slack) return;

        int loopsDue = Duration > 0 ? (int)((running + Slack) / Duration) : loopsDone + 1;
        while (loopsDone < loopsDue)
        {
            Show(Along(1));
            loopsDone++;
            IsComplete = loopsDone == loops;
            loopCompleted?.Invoke();
            if (IsComplete) Finish();
            bool wasRestarted = elapsed != time;
            if (IsComplete || !IsActive || wasRestarted) return;
        }
        if (Duration > 0) Show(Along(Scalar.Clamp01((float)(running / Duration - loopsDone))));
    }

    /// <summary>Applies the state at this share of <see cref="Duration"/>.</summary>
    private protected abstract void Show(float share);

    float Along(float share) => loopStyle == LoopStyle.BackAndForth && loopsDone % 2 == 1 ? 1 - share : share;

    void Finish()
    {
        completed?.Invoke();
        if (IsComplete && !isKept && !IsInSequence) Kill();
    }
}
