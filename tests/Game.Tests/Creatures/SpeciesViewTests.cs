using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

public sealed class SpeciesViewTests : CreatureStage
{
    [Fact]
    public void APooledViewIsDressedAnewForEachGhoul()
    {
        AddPlayer(20);
        Frames(60);
        var heads = new HashSet<string?>();
        for (int born = 0; born < 8; born++)
        {
            var ghoul = Add(GHOUL, 28);
            FramesUntil(() => Units.GetGameObject(ghoul.Entity) is not null);
            string? head = Units.GetGameObject(ghoul.Entity)!.Get<CreatureSurfaceController>()!.Renderer.Figure.Outfit["Head"];
            Assert.Equal($"Head_{ghoul.Get<GhoulUnitComponent>().headVariety + 1}", head);
            heads.Add(head);
            ghoul.Add<UnitDestroyComponent>();
            Frames(2);
        }

        Assert.True(heads.Count > 1);
    }

    [Fact]
    public void AWorldCanBeLeftInTheFrameInWhichTheGuardianMakesANoise()
    {
        AddPlayer(20);
        var guardian = Born(Units.CreateLocalCreature(new(40, Floor), default, KindOf(FORTRESS_GUARDIAN)));
        FramesUntil(() => Units.GetGameObject(guardian) is not null);
        Frames(2);
        var figure = Units.GetGameObject(guardian)!.Get<CreatureSurfaceController>()!.Renderer.Figure;
        var noisy = figure.Rig.Clips.Values.First(clip => clip.Events.Any(passed => passed.Name == "Audio"));
        figure.Clock.Play(noisy.Track, noisy.Name)!.Time = noisy.Events.First(passed => passed.Name == "Audio").Time - 0.001f;

        Main.Instance!.ResetGame();
        Assert.Null(Record.Exception(() => Frames()));
    }

    [Theory, InlineData(ALPACA), InlineData(ICE_ALPACA), InlineData(LAVA_CHEST), InlineData(STONE_ALPACA)]
    public void WhatIsTurnedToStoneStandsStillAndLooksLikeIt(int species)
    {
        AddPlayer(20);
        var me = Add(species, 26);
        FramesUntil(() => Units.GetGameObject(me.Entity) is not null);
        var figure = Units.GetGameObject(me.Entity)!.Get<CreatureSurfaceController>()!.Renderer;
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(me.Entity, (uint)BuffId.Petrification, 1, timer: 1);
        Frames(5);
        float time = figure.Figure.Clock[0]!.Time;
        Frames(10);
        Assert.Equal((time, 1), (figure.Figure.Clock[0]!.Time, figure.Values.GetFloat("_Petrify")));

        Frames(60);
        Assert.NotEqual(time, figure.Figure.Clock[0]!.Time);
    }

    [Fact]
    public void AnOnionMonstersLineIsOutOnlyWhileItPulls()
    {
        AddPlayer(20);
        Frames(60);
        var onion = Add(ONIONMONSTER, 29);
        FramesUntil(() => Units.GetGameObject(onion.Entity) is not null);
        var line = Units.GetGameObject(onion.Entity)!.Get<OnionMonsterSurfaceController>()!.Line;
        Assert.Equal(0, line.PaidOut);

        Enraged(onion);
        FramesUntil(() => Entities.UnitBox(Player).Center.X > 24, 90);
        Assert.Equal(1, line.PaidOut);
        Assert.True(Entities.UnitBox(Player).Grow(0.5f).Contains(line.End));

        Hit(onion, 1000);
        Frames(12);
        Assert.Equal(0, line.PaidOut);
    }

    [Theory, InlineData("is petrified"), InlineData("dies")]
    public void TheDarkRidersSparkGoesOutWhenHe(string fate)
    {
        AddPlayer(20);
        Frames(60);
        var rider = Add(DARK_ALPACA_RIDER, 26);
        FramesUntil(() => Units.GetGameObject(rider.Entity) is not null);
        Frames(2);
        var spark = Units.GetGameObject(rider.Entity)!.Get<DarkAlpacaRiderSurfaceController>()!.Spark;
        Assert.True(spark.Active);

        if (fate == "dies") Hit(rider, 10_000);
        else rider.Add<BuffPetrificationCpt>();
        Frames(20);
        Assert.False(spark.Active);
    }

    [Theory, InlineData(1, 0), InlineData(1, 6), InlineData(-1, 0), InlineData(-1, 6)]
    public void AnArchersArrowLiesOnTheLineToHisTarget(int side, int above)
    {
        Put(Grid[Floor + above - 1, 30], Stone);
        AddPlayer(new Vector2(30.5f, Floor + above));
        Frames(60);
        var archer = Add(SKELETON_ARCHER, 30.5f - 7 * side);
        FramesUntil(() => archer.Get<SkeletonArcherUnitComponent>() is { isAiming: 1, aimTimer: < 0.2f }, 120);

        var bow = archer.Get<SkeletonArcherUnitComponent>();
        var view = Units.GetGameObject(archer.Entity)!.Get<CreatureSurfaceController>()!;
        var shoulder = view.Renderer.AddFollower("Rotator_Arm").Position;
        Vector2 From(float x, float y) => Vector2.Normalize(new(x - shoulder.X, y - shoulder.Y));
        Assert.InRange(Vector2.Dot(From(bow.projectorPosX, bow.projectorPosY), From(bow.aimTargetX, bow.aimTargetY)), 0.97, 1);
    }
}
