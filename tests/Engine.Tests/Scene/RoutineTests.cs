using System.Collections;
using Engine.Scene;
using Engine.Time;

namespace Engine.Tests.Scene;

public class RoutineTests : RunningApp
{
    sealed class Owner : Behaviour;

    readonly List<int> frames = [];

    IEnumerator NoteFramesAround(params Func<object?>[] waits)
    {
        frames.Add(Clock.Frame);
        foreach (var wait in waits)
        {
            yield return wait();
            frames.Add(Clock.Frame);
        }
    }

    static IEnumerator TwoFrames()
    {
        yield return null;
        yield return null;
    }

    [Fact]
    public void EachWaitTakesItsTime()
    {
        var owner = new SceneObject("owner").Add<Owner>();
        var routine = owner.StartRoutine(NoteFramesAround(
            () => null, () => Wait.EndOfFrame, () => Wait.Seconds(0.49f), () => Wait.Until(() => Clock.Frame >= 40), TwoFrames,
            () => owner.StartRoutine(TwoFrames())));
        Assert.Equal([0], frames);

        Frames(50);

        Assert.Equal([0, 1, 1, 31, 40, 42, 45], frames);
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void APauseHoldsOnlyScaledWaits()
    {
        Clock.Scale = 0;
        var owner = new SceneObject("owner").Add<Owner>();
        var early = new SceneObject("early");
        var late = new SceneObject("late");
        owner.StartRoutine(NoteFramesAround(() => Wait.RealSeconds(0.09f), () => Wait.Seconds(0.01f)));
        early.Destroy(0.1f, unscaled: true);
        late.Destroy(0.1f);

        Frames(30);

        Assert.Equal([0, 6], frames);
        Assert.Equal((false, true), (early.Alive(), late.Alive()));
    }

    [Theory]
    [InlineData("stop"), InlineData("stop all"), InlineData("deactivate"), InlineData("destroy")]
    public void ARoutineEndsForGood(string how)
    {
        var owner = new SceneObject("owner").Add<Owner>();
        var routine = owner.StartRoutine(NoteFramesAround(() => null));

        if (how == "stop") routine.Stop();
        if (how == "stop all") owner.StopAllRoutines();
        if (how == "deactivate") owner.Object.Active = false;
        if (how == "destroy") owner.DestroyNow();
        owner.Object.Active = true;
        Frames(3);

        Assert.Equal([0], frames);
    }
}
