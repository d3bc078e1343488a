using Engine.Animation;
using Engine.Interface;
using Engine.Time;
using Vesk.Utils.Components;

namespace Thornveil.Tests;

public class SelfMovingWidgetTests : WidgetFixture
{
    [Theory]
    [InlineData(24, 0)]
    [InlineData(90, 1)]
    public void TheFrameRateIsCountedInAPauseTooAndIsRedWhenLow(int warnFps, float red)
    {
        var label = Node(100, 40).Add<Label>();
        label.Object.Add(new FPSUtil { warnFps = warnFps });
        Clock.Scale = 0;
        Frames(40);
        Assert.StartsWith("FPS:60.00\nM:", label.Text);
        Assert.Equal(red, label.Color.R);
    }

    [Fact]
    public void ANodeSpinsAHundredDegreesASecondAtSpeedOne()
    {
        var node = Node(10, 10).Add<Rotate>().Object;
        Seconds(1);
        Assert.Equal(100, node.LocalRotation, tolerance: 2);
    }

    [Fact]
    public void AFigureBeginsItsClipAnewWhenItIsShownAgain()
    {
        var holder = Node(10, 10).Add<SkeletonAnimationAutoPlay>().Object;
        var clock = Node(10, 10, holder).Add(new FigureImage { Rig = Rigs.Content["Slime"] }).Figure.Clock;
        clock.Play(0, "Idle");
        Seconds(0.5f);
        holder.Active = false;
        holder.Active = true;
        Assert.Equal(("Idle", 0, true), (clock[0]!.Clip.Name, clock[0]!.Time, clock[0]!.Loops));
    }
}
