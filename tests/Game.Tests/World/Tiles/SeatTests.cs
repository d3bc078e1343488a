using Engine.Entities;
using Engine.Physics;
using Engine.Scene;
using ThornveilBuffSystem;
using ThornveilPlayerComponent;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using static Thornveil.PlayerFigure;

namespace Thornveil.Tests;

public sealed class SeatTests : UseFixture
{
    const int Stool = 200000, Toilet = 200011;

    [Theory]
    [InlineData(Bed, 0, 1.335f, 0.688f, AnimationType.Interaction_Bed)]
    [InlineData(Bed, 128, 0.665f, 0.688f, AnimationType.Interaction_Bed)]
    [InlineData(Toilet, 128, 0.37f, 0.662f, AnimationType.Interaction_Toilet)]
    [InlineData(Stool, 128, 0.515f, 0.595f, AnimationType.Interaction_Chair)]
    public void FurnitureHoldsThePlayerUntilTheyGetUp(int tileId, byte shape, float x, float y, AnimationType pose)
    {
        var furniture = Build(tileId);
        var player = BringPlayer();
        furniture.Add(new TileShapeComponent(shape));
        Tiles.Reset();
        Tiles.Interactive(furniture.Entity);

        Assert.True(Vector2.Distance(furniture.Corner + new Vector2(x, y), Entities.Get<Position>(player).XY) < 0.001f);
        Assert.Equal((pose, shape != 0),
            (Entities.Get<PlayerSpineComponent>(player).loopAnima, Entities.Get<PlayerSpineComponent>(player).faceLeft));
        Frames(3);
        Assert.Equal(tileId == Bed, TileBedInteractiveEvent.HasBedHpRegenBuff(Entities, player));

        Tiles.AddTileInteractiveEndComponent(furniture.I, furniture.J);
        Frames(3);
        AssertIsUp(player);
    }

    /// <summary>Under the lowest he cannot stand, and must creep out.</summary>
    [Theory]
    [InlineData(3, 10, 12)]
    [InlineData(2, 10, 12)]
    [InlineData(1, 8, 9.5)]
    public void WhoeverJumpsOutOfBedInANicheStaysBelowItsCeiling(int height, float least, float most)
    {
        var bed = Build(Bed);
        var player = BringPlayer();
        foreach (var ceiling in Tiles.Grid.Box(height, 10, 1, 3)) ceiling.Write(2, 0);
        foreach (var wall in Tiles.Grid.Box(0, 13, 5, 1)) wall.Write(2, 0);
        Tiles.Interactive(bed.Entity);
        Frames(3);

        Tiles.AddTileInteractiveEndComponent(bed.I, bed.J);
        FramesUntil(() => !Entities.Has<InteractivingComponent>(player));
        Entities.Get<Velocity>(player).Linear.Y = ConfigManager.Instance.PlayerData.JumpVelocity;
        Frames(90);
        Assert.InRange(Entities.Get<Position>(player).XY.X, least, most);
        Assert.InRange(Entities.Get<Position>(player).XY.Y, 0, 0.01f);
        Assert.True(Entities.Get<UnitColliderStatusComponent>(player).Bottom);
    }

    /// <summary>As he does when a walking key is down while he clicks on it.</summary>
    [Fact]
    public void WhoeverGetsOutOfBedAtOnceDoesNotHeal()
    {
        var bed = Build(Bed);
        var player = BringPlayer();
        Tiles.Interactive(bed.Entity);
        Tiles.AddTileInteractiveEndComponent(bed.I, bed.J);
        Frames(3);
        AssertIsUp(player);
    }

    [Fact]
    public void WhoeverLiesInABedThatIsDugGetsUp()
    {
        var bed = Build(Bed);
        var player = BringPlayer();
        Tiles.Interactive(bed.Entity);
        Tiles.DigTile(bed.I, bed.J);
        Frames(6);
        AssertIsUp(player);
    }

    [Fact]
    public void LyingDownCountsForTheQuestOfSleep()
    {
        const byte SleepQuest = 10;
        var bed = Build(Bed);
        BringPlayer();
        QuestTaskProxy.Instance.Read([0, 0, 0, SleepQuest, 0, 0, 0, 0, 0]);
        Tiles.Interactive(bed.Entity);
        Assert.True(QuestTaskProxy.Instance.lastModel!.completed);
    }

    [Fact]
    public void WhoeverDiesInBedDoesNotStandUp()
    {
        var bed = Build(Bed);
        var player = BringPlayer();
        Tiles.Interactive(bed.Entity);
        Entities.Add<UnitDieComponent>(player);
        Entities.Get<PlayerSpineComponent>(player).loopAnima = AnimationType.Die;

        Tiles.AddTileInteractiveEndComponent(bed.I, bed.J);
        Frames(3);

        Assert.False(Entities.Has<InteractivingComponent>(player));
        Assert.Equal(AnimationType.Die, Entities.Get<PlayerSpineComponent>(player).loopAnima);
    }

    [Fact]
    public void WhoeverSitsOnAStoolThatSandCrushesGetsUp()
    {
        var stool = Build(Stool);
        var player = BringPlayer();
        Tiles.Interactive(stool.Entity);
        Tiles.PlaceTile(4, stool.J, TileIds.Sand);
        FramesUntil(() => stool.TileId == TileIds.Sand);
        Frames(2);
        AssertIsUp(player);
    }

    [Fact]
    public void GoingFromTheToiletStraightToBedEndsTheFirstUse()
    {
        var toilet = Build(Toilet);
        var bed = Build(Bed, column: 20);
        var player = BringPlayer();
        var view = new SceneObject("toilet").Add<Lid>();
        Tiles.AddTileGoAtTileIndex(toilet.Index, view.Object);
        Tiles.Interactive(toilet.Entity);
        Tiles.Interactive(bed.Entity);
        Assert.Equal([true, false], view.Shown);
        Assert.Equal(bed.Entity, Entities.Get<InteractivingComponent>(player).tileEntity);
    }

    [Fact]
    public void ASleepersHealingComesBackWhenSomethingHasClearedIt()
    {
        var bed = Build(Bed);
        var player = BringPlayer();
        bool Heals() => TileBedInteractiveEvent.HasBedHpRegenBuff(Entities, player);
        Tiles.Interactive(bed.Entity);
        FramesUntil(Heals);
        World.GetSystem<BuffDestroySystem>().AddBuffToUnit(player, (uint)BuffId.HP_Regen);
        FramesUntil(() => !Heals());
        FramesUntil(Heals, maxFrames: 5);
    }

    [Theory]
    [InlineData(Bed, false)]
    [InlineData(Bed, true)]
    [InlineData(Stool, false)]
    [InlineData(Stool, true)]
    public void AMealGoesOnHealingWhoeverSitsOrLiesOverIt(int tileId, bool eatsBefore)
    {
        var furniture = Build(tileId);
        var player = BringPlayer();
        if (eatsBefore) Eat();
        Tiles.Interactive(furniture.Entity);
        Frames(3);
        if (!eatsBefore) Eat();
        Tiles.AddTileInteractiveEndComponent(furniture.I, furniture.J);
        Frames(30);
        Assert.False(Entities.Has<InteractivingComponent>(player));
        Assert.True(Entities.HasLocalBuff(player, BuffId.HP_Regen));

        void Eat()
        {
            World.GetSystem<BuffCreateSystem>().AddBuffToUnit(player, (uint)BuffId.HP_Regen, level: 3, timer: 12);
            Frames(30);
        }
    }

    void AssertIsUp(Entity player)
    {
        Assert.False(Entities.Has<InteractivingComponent>(player) || TileBedInteractiveEvent.HasBedHpRegenBuff(Entities, player));
        Assert.Equal(ConfigManager.Instance.PlayerData.Gravity, Entities.Get<GravityFactor>(player).Value);
        Assert.Equal(GameLayers.PLAYER_LAYER, Entities.Get<Position>(player).Value.Z);
    }
}
