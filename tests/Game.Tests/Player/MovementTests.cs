using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using ThornveilBuffComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using static Thornveil.GameAction;

namespace Thornveil.Tests;

public sealed class MovementTests : PlayerAtTheControls
{
    [Theory]
    [InlineData(Key.A, -1, 0), InlineData(Key.D, 1, 0), InlineData(Key.W, 0, 1), InlineData(Key.Space, 0, 1)]
    public void AKeyMovesHisPictureInTheFrameInWhichItIsPressed(Key key, int right, int up)
    {
        var view = UnitManager.Instance.GetLocalPlayerGo()!;
        var before = view.Position;
        InputFeed.Press(key);
        Frames();
        Assert.Equal((right, up), (MathF.Sign(view.Position.X - before.X), MathF.Sign(view.Position.Y - before.Y)));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AJumpEndsInTheLandingClipUnlessHeRunsOn(bool runs)
    {
        var view = UnitManager.Instance.GetLocalPlayerGo()!.GetInChildren<PlayerSurfaceController>()!;
        if (runs) Right.Press();
        InputFeed.Press(Key.Space);
        Frames(3);
        InputFeed.Release(Key.Space);
        FramesUntil(() => Stands);
        Frames(3);
        Assert.Equal(!runs, view.ActAnimation == PlayerFigure.AnimationType.Land);
        Frames(30);
        Assert.Equal(PlayerFigure.AnimationType.None, view.ActAnimation);
    }

    [Fact]
    public void HeRunsEvenlyAndKeepsHisPlaceInThePictureThoughTheFramesJitter()
    {
        Right.Press();
        Frames(8);
        var camera = Camera.Main!;
        var view = UnitManager.Instance.GetLocalPlayerGo()!;
        var onScreen = camera.WorldToScreen(view.LocalToWorld.Translation);
        for (int frame = 0; frame < 60; frame++)
        {
            float before = Feet.X;
            App.Step(frame % 3 == 0 ? 0.0185 : 0.0152);
            Assert.Equal(6.5f / 60, Feet.X - before, 0.0001f);
            Assert.True(Vector2.Distance(onScreen, camera.WorldToScreen(view.LocalToWorld.Translation)) < 0.01f);
        }

        float released = Feet.X;
        Right.Release();
        Frames();
        Assert.Equal(released, Feet.X);
    }

    [Theory]
    [InlineData(30), InlineData(60), InlineData(144)]
    public void AJumpClearsThreeBlocksAtEveryFrameRateAndCannotBeRepeatedInTheAir(int framesASecond)
    {
        float peak = 0;
        for (int frame = 0; frame < framesASecond * 0.8; frame++)
        {
            if (frame % 4 == 0) Up.Press();
            else Up.Release();
            App.Step(1.0 / framesASecond);
            peak = MathF.Max(peak, Feet.Y - 10);
        }
        Assert.InRange(peak, 2.9f, 3.1f);
    }

    [Theory]
    [InlineData(2), InlineData(3), InlineData(4), InlineData(5)]
    public void AJumpCanBeSteeredOntoASinglePost(int distance)
    {
        Put(10, 32 + distance, Stone);
        Up.Press();
        for (int frame = 0; frame == 0 || !Stands; frame++)
        {
            var (towards, away) = Feet.X < 32.5f + distance ? (Right, Left) : (Left, Right);
            away.Release();
            towards.Press();
            Frames();
        }
        Assert.Equal(11, Feet.Y, 0.01f);
    }

    [Fact]
    public void TheFrogSuitMakesHimLeapHigher()
    {
        World.GetSystem<ThornveilBuffSystem.BuffCreateSystem>().AddBuffToUnit(Player, (uint)BuffId.FrogSuit, level: 1, timer: -1);
        Frames();
        Hold(Up);
        FramesUntil(() => Speed.Y <= 0);
        Assert.Equal(3 * 1.3f * 1.3f, Feet.Y - 10, 0.2f);
    }

    [Fact]
    public void OneHeldKeyTakesHimUpAFlightOfSingleBlocks()
    {
        for (int step = 0; step < 4; step++) Put(10 + step, 34 + step, Stone, columns: 20);
        Hold(Right, 200);
        Assert.Equal(14, Feet.Y, 0.01f);
    }

    /// <summary>The step is in row 10 and column 33; the other block lies where the case says.</summary>
    [Theory]
    [InlineData(1, 0, 14, 33, true), InlineData(1, 0, 13, 33, false), InlineData(1, 0, 12, 32, false)]
    [InlineData(-1, 0, 14, 33, false), InlineData(0.1f, 0, 14, 33, false), InlineData(0.1f, 0.3f, 14, 33, true)]
    public void AHopOntoAStepNeedsAPushTowardsItAndRoomAbove(float x, float y, int i, int j, bool hops)
    {
        Put(10, 33, Stone);
        Put(i, j, Stone);
        Assert.Equal(hops, ThornveilPlayerSystem.PlayerAutoJumpUtil.ShouldAutoJump(new(x, y), new(32.1f, 10, 0.9f, 1.8f), Grid));
    }

    [Fact]
    public void HeJumpsUpThroughAPlatformAndDropsDownThroughIt()
    {
        Put(11, 31, Plank, columns: 3);
        Hold(Up, 60);
        Assert.Equal(12, Feet.Y, 0.01f);
        Hold(Down, 4);
        Frames(40);
        Assert.Equal(10, Feet.Y, 0.01f);
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(2)]
    public void HeSwimsUpAndAcrossAndClimbsTheBank(int blocksAboveTheWater)
    {
        Put(10, 30, Stone, rows: 5);
        Put(10, 38, Stone, rows: 5 + blocksAboveTheWater, columns: 20);
        foreach (var cell in Grid.Box(10, 31, 5, 7)) cell.Pour(LiquidKind.Water, byte.MaxValue);
        Frames(10);
        Up.Press();
        Right.Press();
        Frames(60);
        Assert.Equal(PlayerFigure.AnimationType.Swim_Forward, Figure.loopAnima);
        Assert.True(Feet is { X: > 34, Y: > 12 }, $"{Feet}");
        FramesUntil(() => Stands && Feet.X > 38, 180);
    }

    [Fact]
    public void AimingBehindHimHeWalksBackwardsAndDoesNotRun()
    {
        PointAt(Feet + new Vector2(-6, 3));
        Dig.Press();
        Right.Press();
        Frames(20);
        float before = Feet.X;
        Seconds(1);
        Assert.Equal((PlayerFigure.AnimationType.Walk_Backward, true), (Figure.loopAnima, Figure.faceLeft));
        Assert.Equal(3.5f, Feet.X - before, 0.01f);
    }

    [Theory]
    [InlineData(true, 19.5f), InlineData(false, 6.5f)]
    public void TheInvincibleAndTheWindBlessedFlyAndHangInTheAir(bool isInvincible, float speed)
    {
        Entities.Mark<UnitInvincibleComponent>(Player, isInvincible);
        Entities.Mark<BuffWindBlessCpt>(Player, !isInvincible);
        Hold(Up, 30);
        Frames(30);
        Assert.Equal(10 + speed / 2, Feet.Y, 0.01f);
    }

    /// <summary>If he swayed there, the whole picture would tremble. A bucket that is filled leaves the surface uneven.</summary>
    [Theory, InlineData(false, 12.88f, 12.9f), InlineData(true, 14, 99)]
    public void ASwimmerRestsAtTheSurfaceAndTheWindLiftsHimOut(bool isWindBlessed, float lowest, float highest)
    {
        Put(10, 30, Stone, rows: 5);
        Put(10, 34, Stone, rows: 5);
        foreach (var cell in Grid.Box(10, 31, 4, 3)) cell.Pour(LiquidKind.Water, byte.MaxValue);
        Entities.Mark<BuffWindBlessCpt>(Player, isWindBlessed);
        Up.Press();
        Seconds(1.5f);
        foreach (var cell in Grid.Box(13, 31, 1, 3)) cell.Pour(LiquidKind.Water, -1);
        for (int frame = 0; frame < 30; frame++)
        {
            Frames();
            Assert.InRange(Feet.Y, lowest, highest);
        }
    }

    [Fact]
    public void AFlyingAlpacaCarriesHimWhileItsEnergyLastsAndRecoversOnTheGround()
    {
        Entities.Add(Player, new FlyingAlpacaRideStateCpt(flyEnergy: 5, isFlying: false));
        Hold(Up, 10);
        Assert.Equal(PlayerFigure.AnimationType.Air_Up, Entities.Get<PlayerSpineComponent>(Player).loopAnima);
        Hold(Up, 22);
        Assert.Equal(new(0, false), Entities.Get<FlyingAlpacaRideStateCpt>(Player));
        Assert.InRange(Feet.Y, 13, 13.6f);
        FramesUntil(() => Stands);
        Seconds(1);
        Assert.Equal(5, Entities.Get<FlyingAlpacaRideStateCpt>(Player).flyEnergy, 0.2f);
    }

    [Fact]
    public void ABlowThatStunsTheRiderDoesNotStopTheWings()
    {
        Entities.Add(Player, new FlyingAlpacaRideStateCpt(Riding.FullFlyEnergy, isFlying: true));
        Entities.Get<PlayerTimerComponent>(Player).beStunTimer = 1;
        Frames();
        Assert.Equal(PlayerFigure.AnimationType.Air_Up, Entities.Get<PlayerSpineComponent>(Player).loopAnima);
    }

    [Fact]
    public void KeysAreLettersWhileHeTypesAndNothingWhileTheWorldWarmsUp()
    {
        TextInput.Begin(default);
        Hold(Right, 5);
        Hold(BuildMode);
        TextInput.End();
        WorldEntryWarmupGate.Begin();
        Hold(Up, 5);
        WorldEntryWarmupGate.End();
        Frames(5);
        Assert.Equal((new Vector2(32.5f, 10), false), (Feet, Hub.BuildMode));
    }
}
