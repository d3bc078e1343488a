using System.Xml.Linq;
using Engine.Animation;

namespace Engine.Tests.Animation;

public sealed class FigureTests
{
    const float Frame = 1f / 60;

    static readonly Rig Puppet = new Rigs(
        XElement.Parse("""
            <rigs><rig name="Puppet">
              <bone name="Root"/>
              <bone name="Leg" in="Root" at="0,30" soles="0,-30"/>
              <bone name="Arm" in="Root" at="0,50"/>
              <bone name="Tail" in="Root" at="0,40" tip="0,-20" follow="130,8"/>
              <slot name="Back" bone="Root" show="A"/><slot name="Middle" bone="Root"/><slot name="Front" bone="Root"/>
              <skin name="Plain"/><skin name="Winter"><slot name="Back" show="Snow"/></skin>
            </rig></rigs>
            """).Elements(),
        XElement.Parse("""
            <clips for="Puppet">
              <clip name="Stand" length="1" loop="yes" floor="yes">
                  <bone name="Leg" turn="0:60"/><bone name="Arm" turn="0:170"/></clip>
              <clip name="Point" length="1" fade=".5">
                  <bone name="Arm" turn="0:-170"/><slot name="Back" show=".2:B" above=".2:Middle"/></clip>
              <clip name="Flinch" length="1" fade="0" add="yes"><bone name="Leg" turn="0:-15"/></clip>
              <clip name="Open" length="1" fade="0"><bone name="Arm" turn="0:0/line 1:80"/><event at=".25" name="Creak"/></clip>
              <clip name="Close" from="Open" speed="-2"/>
              <clip name="Hold" length=".5" loop=".3"><event at=".1" name="Once"/><event at=".4" name="Again"/></clip>
            </clips>
            """).Elements())["Puppet"];

    readonly Figure figure = new(Puppet);

    float TurnOf(string bone)
    {
        var place = figure.Skeleton[Puppet.IndexOfBone(bone)];
        return float.RadiansToDegrees(MathF.Atan2(place.M12, place.M11));
    }

    static List<string> Listen(ClipClock clock)
    {
        List<string> heard = [];
        clock.EventPassed += (_, passed) => heard.Add(passed.Name);
        clock.Completed += entry => heard.Add($"end of {entry.Clip.Name}");
        return heard;
    }

    [Fact]
    public void ClipsStartWithoutGarbageAndNeverTakeOverTheOneThatIsEnding()
    {
        var clock = figure.Clock;
        clock.Play(0, "Stand")!.Rate = 2;
        clock.Completed += _ =>
        {
            foreach (string clip in (string[])["Open", "Point", "Hold"]) clock.Play(0, clip);
        };
        var heard = Listen(clock);
        clock.Advance(0.6f);
        Assert.Equal(["end of Stand"], heard);

        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int times = 0; times < 10; times++)
            if (clock.Play(0, "Open")!.Rate != 1) Assert.Fail("A clip has kept the rate of an earlier one.");
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void HigherTracksReplaceTheShortWayRoundOrAdd()
    {
        figure.Clock.Play(0, "Stand");
        figure.Clock.Play(1, "Flinch");
        figure.Clock.Play(2, "Point");
        figure.Advance(0.125f);
        Assert.Equal(175, TurnOf("Arm"), 0.1f);
        Assert.Equal(45, TurnOf("Leg"), 0.1f);
    }

    [Fact]
    public void ALoopThatIsLeftForAFrameGoesOnWithoutAJump()
    {
        figure.Clock.Play(0, "Stand");
        figure.Advance(0.5f);
        figure.Clock.Play(0, "Point");
        figure.Advance(Frame);
        figure.Clock.Play(0, "Stand");
        figure.Advance(Frame);
        Assert.Equal(170, TurnOf("Arm"), 1f);
        Assert.Equal(0.5f + Frame, figure.Clock[0]!.Time, 0.001f);
    }

    [Fact]
    public void ABentLegStillStandsOnTheFloor()
    {
        figure.Clock.Play(0, "Stand");
        figure.Advance(Frame);
        Assert.Equal(15, figure.Skeleton[Puppet.IndexOfBone("Leg")].Translation.Y, 0.01f);
    }

    [Fact]
    public void ATailTrailsBehindWithinItsLimitAndComesToRest()
    {
        figure.Skeleton.Velocity = new(5000, 0);
        figure.Advance(2);
        Assert.Equal(-75, TurnOf("Tail"), 0.1f);
        figure.Skeleton.Velocity = default;
        figure.Advance(4);
        Assert.Equal(0, TurnOf("Tail"), 0.1f);
    }

    [Fact]
    public void AClipPlayedBackwardsMirrorsItsKeysAndEvents()
    {
        figure.Clock.Play(0, "Close");
        figure.Advance(0.125f);
        Assert.Equal(60, TurnOf("Arm"), 0.1f);
        Assert.Equal(0.375f, Puppet.Clips["Close"].Events.Single().Time);
    }

    [Fact]
    public void AClipBorrowsASlotAndGivesItBack()
    {
        figure.Outfit["Middle"] = "Hat";
        figure.Outfit.PutOn("Winter");
        figure.Clock.Play(2, "Point");
        figure.Advance(0.3f);
        Assert.Equal("B", figure.Outfit.Shown(0).Picture);
        Assert.Equal([1, 0, 2], figure.Outfit.Order.ToArray());

        figure.Clock.Stop(2);
        figure.Outfit.PutOn("Plain");
        figure.Advance(Frame);
        Assert.Equal(("A", "Hat"), (figure.Outfit.Shown(0).Picture, figure.Outfit.Shown(1).Picture));
        Assert.Equal([0, 1, 2], figure.Outfit.Order.ToArray());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(115)]
    public void NoEventIsLostOrDoubledHoweverTheTimeIsCut(int frames)
    {
        var heard = Listen(figure.Clock);
        figure.Clock.Play(0, "Open");
        figure.Clock.Queue(0, "Hold");
        for (int i = 0; i < frames; i++) figure.Advance(1.85f / frames);
        Assert.Equal(["Creak", "end of Open", "Once", "Again", "end of Hold", "Again", "Again"], heard);
    }

    [Fact]
    public void EveryClipTellsTheSameWithAndWithoutABody()
    {
        foreach (var rig in Rigs.Content.All)
            foreach (var clip in rig.Clips.Values)
            {
                var seen = new Figure(rig);
                var unseen = new ClipClock(rig);
                var shown = Listen(seen.Clock);
                var told = Listen(unseen);
                seen.Clock.Play(clip.Track, clip.Name, loops: false);
                unseen.Play(clip.Track, clip.Name, loops: false);
                while (!unseen[clip.Track]!.IsComplete)
                {
                    seen.Advance(2 * Frame);
                    unseen.Advance(2 * Frame);
                    Assert.Equal(told.Count, shown.Count);
                }
                Assert.Equal([.. clip.Events.Select(passed => passed.Name), $"end of {clip.Name}"],
                    told.Take(clip.Events.Length + 1));
                Assert.True(float.IsFinite(seen.Skeleton[rig.Bones.Length - 1].M31), $"{rig.Name} {clip.Name}");
            }
    }

    [Fact]
    public void BlowsLandAndJumpsPushOffWhenTheEyeExpectsIt()
    {
        var mistimed =
            from rig in Rigs.Content.All
            from clip in rig.Clips.Values
            from passed in clip.Events
            where passed is { Name: "Jump", Time: < 0.1f or > 0.2f }
                || (passed is { Name: "Attack", Time: < 0.25f or > 0.35f } && clip.Name != "Attack_Step_End")
            select $"{rig.Name} {clip.Name} {passed.Time}";
        Assert.Empty(mistimed);
    }

    [Theory]
    [InlineData("Walk", 2.5f)]
    [InlineData("Run", 6.3f)]
    public void GroundSpeedFollowsFromTheFeet(string gait, float tilesASecond)
    {
        var player = Rigs.Content["Player"];
        Assert.Equal(tilesASecond, Figure.GroundSpeed(player, player.Clips[gait]) / Graphics.Sprite.PixelsPerUnit, 0.2f);
    }
}
