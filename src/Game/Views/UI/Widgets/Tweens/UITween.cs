using Engine.Animation;
using Engine.Scene;

namespace Thornveil;

/// <summary>Gives a node two states, in and out, each with a value of something, and moves it between them.</summary>
public abstract class UITween<T>(T inValue, T outValue) : Behaviour where T : struct
{
    public T inValue = inValue, outValue = outValue;
    public float timeIn, timeOut, delayIn, delayOut;
    public Ease easeTypeIn = Ease.InCubic, easeTypeOut = Ease.OutCubic;
    public bool startState = true;
    public bool activeWhenIn, destroyWhenOut, disactiveWhenOut;

    bool? state;
    T current;

    public event Action? onInComplete, onOutComplete;

    /// <summary>True is in, or on the way there. A change sets out from where the value stands.</summary>
    [NotCopied]
    public bool State
    {
        get => state ?? startState;
        set
        {
            if (value == State) return;
            var from = state is null ? ValueOf(startState) : current;
            state = value;
            if (value && activeWhenIn) Object.Active = true;
            Tweens.Kill(this);
            Set(from);
            Tween.To(0, 1, value ? timeIn : timeOut, share => Set(Mix(from, ValueOf(value), share)))
                .Delayed(value ? delayIn : delayOut).Eased(value ? easeTypeIn : easeTypeOut)
                .BoundTo(this).OnComplete(() => Arrive(value));
        }
    }

    /// <summary>Whether <see cref="In"/> and <see cref="Out"/> go the whole way even when they interrupt each other.</summary>
    protected virtual bool GoesTheWholeWay => true;

    public void In() => GoTo(true);

    public void Out() => GoTo(false);

    public void Switch() => GoTo(!State);

    /// <summary>At once, and without telling anyone.</summary>
    public void ForceSetState(bool isIn)
    {
        Tweens.Kill(this);
        state = isIn;
        Set(ValueOf(isIn));
    }

    /// <summary>Comes in from the start, even when it is in already.</summary>
    public void ForceIn() => Replay(true);

    public void ForceOut() => Replay(false);

    protected abstract T Mix(T from, T to, float share);

    protected abstract void Show(T value);

    protected virtual void Arrive(bool isIn)
    {
        if (!isIn && destroyWhenOut) Object.Destroy();
        if (!isIn && disactiveWhenOut) Object.Active = false;
        (isIn ? onInComplete : onOutComplete)?.Invoke();
    }

    protected override void OnStart()
    {
        if (state is null) ForceSetState(startState);
    }

    T ValueOf(bool isIn) => isIn ? inValue : outValue;

    void Set(T value)
    {
        current = value;
        Show(value);
    }

    void GoTo(bool isIn)
    {
        if (GoesTheWholeWay && isIn != State) Replay(isIn);
        else State = isIn;
    }

    void Replay(bool isIn)
    {
        ForceSetState(!isIn);
        State = isIn;
    }
}
