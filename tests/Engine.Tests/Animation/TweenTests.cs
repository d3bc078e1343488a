using Engine.Animation;
using Engine.Time;

namespace Engine.Tests.Animation;

public sealed class TweenTests
{
    readonly List<string> heard = [];
    float value;

    public TweenTests()
    {
        Clock.Restart(scripted: true);
        Tweens.KillAll();
    }

    Tween Rise(float to, float seconds) => Tween.To(() => value, to, seconds, v => value = v).Eased(Ease.Linear);

    static void Frames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            Clock.Advance(Clock.FixedStep);
            Tweens.Update();
        }
    }

    [Fact]
    public void StartsFromWhatItFindsAfterTheDelayAndEndsOnTheFrameDue()
    {
        var tween = Rise(20, 0.5f).Delayed(0.5f).OnComplete(() => heard.Add("done"));
        Frames(29);
        value = 10;
        Frames(16);
        Assert.Equal(15, value, 0.01f);
        Frames(15);
        Assert.Equal((20, false), (value, tween.IsActive));
        Assert.Equal(["done"], heard);
    }

    [Fact]
    public void OnlyUnscaledTweensRunInAPause()
    {
        Clock.Scale = 0;
        Tween.After(0.1f, () => heard.Add("scaled"));
        Tween.After(0.1f, () => heard.Add("unscaled")).Unscaled();
        Frames(30);
        Assert.Equal(["unscaled"], heard);
    }

    [Fact]
    public void KillingTellsNobodyAndCompletingTellsOnce()
    {
        Rise(5, 1).BoundTo(this).OnComplete(() => heard.Add("killed"));
        Tweens.Kill(this);
        var tween = Rise(1, 1).OnComplete(() => heard.Add("completed"));
        tween.Complete();
        tween.Complete();
        Frames(90);
        Assert.Equal(1, value);
        Assert.Equal(["completed"], heard);
    }

    [Fact]
    public void ALoopListenerMayRestartWithTheDelay()
    {
        var tween = Rise(1, 0.5f).Delayed(1).Looped();
        tween.OnLoopComplete(() => { heard.Add($"{Clock.Frame}"); tween.Restart(); });
        Frames(200);
        Assert.Equal(["90", "180"], heard);
    }

    [Fact]
    public void EverySecondLoopGoesBack()
    {
        Rise(1, 1).Looped(2, LoopStyle.BackAndForth);
        Frames(75);
        Assert.Equal(0.75f, value, 0.01f);
        Frames(60);
        Assert.Equal(0, value);
    }

    [Fact]
    public void ASequenceHandsTheValueOnAndCallsOnceALoop()
    {
        new Sequence().Then(Rise(1, 0.5f)).Call(() => heard.Add($"{value}")).Wait(0.5f).Then(Rise(3, 1)).Looped(2);
        Frames(90);
        Assert.Equal(2, value, 0.01f);
        Frames(200);
        Assert.Equal(["1", "1"], heard);
        Assert.Equal((3, 0), (value, Tweens.Count));
    }
}
