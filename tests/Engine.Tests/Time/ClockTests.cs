using Engine.Hosting;
using Engine.Time;

namespace Engine.Tests.Time;

public class ClockTests : RunningApp
{
    [Theory]
    [InlineData(0.0145, 1, Clock.FixedStep, Clock.FixedStep)]
    [InlineData(0.0190, 1, Clock.FixedStep, Clock.FixedStep)]
    [InlineData(0.0325, 1, 2 * Clock.FixedStep, 2 * Clock.FixedStep)]
    [InlineData(0.0250, 2, 0.05f, 0.025f)]
    [InlineData(0.0250, 0, 0, 0.025f)]
    [InlineData(5.0, 1, 1f / 3, 5)]
    [InlineData(50_000, 1, 1f / 3, 60)]
    public void AFrameCountsAs(double seconds, float scale, float scaled, float unscaled)
    {
        Clock.Scale = scale;

        App.Step(seconds);

        Assert.Equal((scaled, unscaled), (Clock.Delta, Clock.UnscaledDelta));
    }

    [Fact]
    public void TheLimiterDoesNotRunAhead()
    {
        var limiter = new FrameLimiter();

        Assert.True(Enumerable.Range(0, 20).Sum(_ => limiter.NextFrame(200)) >= 0.1);
    }

    [Fact]
    public async Task WorkPostedFromAnotherThreadRunsInTheNextFrame()
    {
        int ranInFrame = -1;
        await Task.Run(() => MainThread.Post(() => ranInFrame = Clock.Frame));

        Frames(2);

        Assert.Equal(1, ranInFrame);
    }
}
