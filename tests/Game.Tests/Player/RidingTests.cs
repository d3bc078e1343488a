using Engine.Entities;
using Engine.Physics;
using Thornveil.Network;
using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

public sealed class RidingTests : CreatureStage
{
    const int LeatherSaddle = 55000001, DarkSaddle = 55000000, Stable = 200012;

    public RidingTests() => AddPlayer(20);

    Entity Ridden => Entities.Get<PlayerSpineComponent>(Player).mountEntity;

    [Theory]
    [InlineData(3.5f, LeatherSaddle, true)]
    [InlineData(3.6f, LeatherSaddle, false)]
    [InlineData(1, 0, false)]
    public void OnlyASaddledAlpacaWithinReachIsMounted(float distance, int saddle, bool isMounted)
    {
        var alpaca = Saddled(ALPACA, saddle);
        Entities.PlaceUnit(alpaca, Entities.Get<Position>(Player).XY + new Vector2(distance, 0));
        PressRide();
        Assert.Equal(isMounted, Ridden == alpaca);
    }

    [Fact]
    public void TheRiderGetsHisOwnBodyBackAndTheMountKeepsItsEnergy()
    {
        var own = Entities.Get<Collider>(Player);
        var alpaca = Saddled(FLY_ALPACA, DarkSaddle);
        PressRide();
        Assert.Equal(1.4f, Entities.UnitBox(Player).Width, 0.01f);
        Assert.True(Entities.Has<BuffDarkAlpacaRideCpt>(Player));

        Entities.PlaceUnit(Player, new(40, 30));
        Entities.Add(Player, new FlyingAlpacaRideStateCpt(flyEnergy: 30, isFlying: true));
        PressRide();
        Assert.Equal(own, Entities.Get<Collider>(Player));
        Assert.False(Entities.Has<BuffDarkAlpacaRideCpt>(Player));
        Assert.Equal(40, Entities.Get<Position>(alpaca).XY.X, 0.5f);

        PressRide();
        Assert.Equal(30, Entities.Get<FlyingAlpacaRideStateCpt>(Player).flyEnergy, tolerance: 0.5f);
    }

    [Theory, InlineData(2, 0, false), InlineData(3, 0, true), InlineData(2, Stone, true)]
    public void ARiderDrownsOnlyWhereHisOwnHeadHasNoAir(int depth, int above, bool isUnder)
    {
        Saddled(ALPACA, LeatherSaddle);
        PressRide();
        foreach (var cell in Grid.Box(Floor, 0, depth, Grid.Width)) cell.Pour(LiquidKind.Water, byte.MaxValue);
        foreach (var cell in Grid.Box(Floor + depth, 0, 1, Grid.Width)) Put(cell, above);
        Frames(10);
        Assert.Equal(isUnder, Entities.Has<UnitUnderWaterComponent>(Player));
    }

    [Fact]
    public void WhereTheMountWasMountedNoGlowStaysAndNoFoe()
    {
        var alpaca = Saddled(ALPACA, LeatherSaddle);
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(alpaca, (uint)BuffId.Stun, level: 1, timer: 9);
        var boar = Add(BOAR, 30);
        boar.MindOnly(alpaca, 1_000_000);
        Frames(5);
        Assert.Equal((alpaca, 1), (boar.Target, Glows()));

        PressRide();
        Assert.Equal((Entity.None, 0), (boar.Target, Glows()));

        int Glows() => Entities.Query().All<BuffEffectFollowEntityComponent>().ToList().Count;
    }

    [Fact]
    public void AMountThatTreadsWaterDoesNotLandInIt()
    {
        Draw([.. Enumerable.Repeat($"{new string('#', 12)}{new string('~', 16)}#", 5)]);
        Saddled(ALPACA, LeatherSaddle);
        PressRide();
        GameAction.Up.Press();
        FramesUntil(() => !Entities.Has<UnitInWaterComponent>(Player));
        for (int frame = 0; frame < 300; frame++)
        {
            Frames(1);
            Assert.NotEqual(PlayerFigure.AnimationType.Land, Units.GetLocalPlayerSurfaceController()!.ActAnimation);
        }
    }

    [Fact]
    public void RiderAndMountKeepOneBeatBelowAStep()
    {
        Saddled(ALPACA, LeatherSaddle);
        PressRide();
        Frames(60);
        Entities.PlaceUnit(Player, new(20, Floor + 0.5f));
        Frames(60);
        var view = Units.GetLocalPlayerSurfaceController()!;
        Assert.Equal(view.Mount!.AnimationTime, view.Renderer.Figure.Clock[0]!.Time, 0.001f);
    }

    [Fact]
    public void RiderAndMountKeepOneBeatWhenHeAimsBackForAMoment()
    {
        Saddled(ALPACA, LeatherSaddle);
        PressRide();
        GameAction.Right.Press();
        InputManager.Instance!.OnAttackJoyStickDown();
        foreach (var (side, frames) in ((int, int)[])[(1, 20), (-1, 3), (1, 3)])
        {
            InputManager.Instance.AttackJoyStickVector(new(side, 0));
            Frames(frames);
        }

        var view = Units.GetLocalPlayerSurfaceController()!;
        Assert.Equal("Walk_Alpaca", view.Renderer.Figure.Clock[0]!.Clip.Name);
        Assert.Equal(view.Mount!.AnimationTime, view.Renderer.Figure.Clock[0]!.Time, 0.001f);
    }

    [Fact]
    public void NobodyLiesDownInTheSaddle()
    {
        Put(Grid[Floor, 18], Ids.Bed);
        var alpaca = Saddled(ALPACA, LeatherSaddle);
        PressRide();
        TileManager.Instance.UseOrTurn(Grid[Floor, 18]);
        Frames(3);
        Assert.True(Entities.Has<InteractivingComponent>(Player));
        Assert.Equal((Entity.None, false), (Ridden, Entities.Has<Disabled>(alpaca)));
    }

    [Fact]
    public void AStableTakesOneMountAndOnlyFromNearby()
    {
        TileManager.Instance.PlaceTile(Floor, 20, Stable);
        var first = Saddled(ALPACA, LeatherSaddle);
        PressRide();
        Assert.False(ShutInFrom(25));
        Assert.True(ShutInFrom(24));
        Assert.True(Entities.Has<PrisonedInContainerComponent>(first));

        var second = Saddled(ALPACA, LeatherSaddle);
        Riding.MountLocalKeepingWorldMount(Player, second);
        Assert.False(ShutInFrom(24));
        Assert.Equal(second, Ridden);

        bool ShutInFrom(float x)
        {
            Entities.PlaceUnit(Player, new(x, Floor));
            return CreatureContainerUtil.TryShutInFromStableInteraction(Grid[Floor + 1, 21]);
        }
    }

    [Fact]
    public void AStableTellsWhoComesOnFootWhatItIsFor()
    {
        TileManager.Instance.PlaceTile(Floor, 20, Stable);
        Frames(5);
        TileManager.Instance.UseOrTurn(Grid[Floor, 20]);
        Frames(2);
        Assert.StartsWith("骑着羊驼过来", LastTip);
    }

    [Theory, InlineData(false, 0), InlineData(true, 1)]
    public void AStableIsHeardWhenItTakesAMount(bool rides, int sounds)
    {
        TileManager.Instance.PlaceTile(Floor, 20, Stable);
        Saddled(ALPACA, LeatherSaddle);
        if (rides) PressRide();
        Frames(5);
        int before = Entities.Store<Sound3DCreateEvent>().Count;
        TileManager.Instance.UseOrTurn(Grid[Floor, 20]);
        Assert.Equal(sounds, Entities.Store<Sound3DCreateEvent>().Count - before);
    }

    [Fact]
    public void InARoomTheRiddenMountIsOnlyARecordAndIsSavedAllTheSame()
    {
        var alpaca = Saddled(ICE_ALPACA, LeatherSaddle);
        Entities.Get<CreatureInfomationComponent>(alpaca).hp = 17;
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        PressRide();
        Assert.False(Entities.Exists(alpaca));

        var saved = Assert.Single(SavedCreature.AllOf(Entities));
        Assert.Equal((KindOf(ICE_ALPACA), 17, LeatherSaddle), (saved.Kind, saved.Hp, saved.SaddleId));
    }

    /// <summary>The saddle is under him, so no second one may lie about.</summary>
    [Fact]
    public void WhatIsMountedInARoomAsItDiesDropsNothing()
    {
        var alpaca = Saddled(ALPACA, LeatherSaddle);
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        Entities.Get<CreatureInfomationComponent>(alpaca).hp = 0;
        PressRide();
        Assert.True(Entities.IsRiding(Player));
        Assert.Empty(Entities.Query().All<ItemUnitComponent>().ToList());
    }

    [Fact]
    public void APooledViewGivesUpItsMount()
    {
        Saddled(ALPACA, LeatherSaddle);
        PressRide();
        var pool = new UnitViewPool();
        var view = pool.Take(UnitType.PLAYER, Player)!;
        view.Active = true;
        Frames(1);
        Assert.NotNull(view.Get<PlayerSurfaceController>()!.Mount);

        pool.Return(UnitType.PLAYER, view);
        Assert.Null(view.Get<PlayerSurfaceController>()!.Mount);
    }

    [Theory, InlineData(ALPACA, true), InlineData(BROWNALPACA, false)]
    public void TheDarkSaddleColoursAWhiteAlpacaBeforeItIsMounted(int kind, bool isDark) => Assert.Equal(
        isDark, Entities.Has<DarkAlpacaAppearanceComponent>(Saddled(kind, ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE)));

    [Fact]
    public void WhatHangsOverHisHeadDoesSoInTheSaddleToo()
    {
        const float Tolerance = 0.3f;
        Saddled(ALPACA, LeatherSaddle);
        FramesUntil(() => Units.GetLocalPlayerSurfaceController() is not null);
        Frames(30);
        var (bubbles, top) = OverHisHead();

        PressRide();
        Frames(30);
        Assert.InRange(OverHisHead().Bubbles, bubbles - Tolerance, bubbles + Tolerance);
        Assert.InRange(OverHisHead().Top, top - Tolerance, top + Tolerance);

        (float Bubbles, float Top) OverHisHead()
        {
            var view = Units.GetLocalPlayerSurfaceController()!;
            float head = view.RotatorHead.Position.Y;
            return (view.Bubbles.Object.Position.Y - head, view.Object.Position.Y + Entities.FigureSize(Player).Y - head);
        }
    }

    Entity Saddled(int creatureId, int saddle)
    {
        var alpaca = Born(Units.CreateLocalCreature(new(21, Floor), default, KindOf(creatureId)));
        CreatureContainerUtil.EnsureSaddle(alpaca, saddle);
        return alpaca;
    }

    static void PressRide()
    {
        InputManager.Instance!.TryMountThisFrame = true;
        Frames(4);
    }
}
