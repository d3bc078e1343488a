using Engine.Entities;
using Engine.Graphics;
using Engine.Scene;
using Engine.Time;
using ThornveilCreatureComponent;
using ThornveilRenderCameraComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using static Thornveil.PlayerFigure;

namespace Thornveil.Tests;

/// <summary>What needs the whole game: the bag, the camera and the pools.</summary>
public class UnitsInTheGameTests : GameFixture
{
    readonly Entity player;

    public UnitsInTheGameTests() : base(height: 32, width: 128)
    {
        EnterEmptyWorld();
        player = Born(Units.CreateLocalPlayer(new(20, 0), Units.BuildLocalPlayerModelSpawnInfo()));
        RenderManager.Instance.CameraPlace = new(20, 9);
    }

    [Fact]
    public void ATouchedPileIsInTheBagAFrameLaterAndFliesForHalfASecond()
    {
        var pile = Drop(20.5f, 3);
        FramesUntil(() => Bag.GetItemCount(Apple) == 3, maxFrames: 2);
        Frames(15);
        Assert.InRange(Units.GetGameObject(pile)!.LocalScale.X, 0.4f, 0.6f);
        Frames(16);
        Assert.False(Entities.Exists(pile));
        Assert.Equal(3, Bag.GetItemCount(Apple));
    }

    [Fact]
    public void APileThatDoesNotFitStaysWholeAndIsTriedAgainLater()
    {
        int stack = ConfigManager.Instance.ItemDataMap[Apple].StackMax;
        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++)
            Bag.SetItem(slot, ItemProxy.CreateItem(Apple, slot == 0 ? stack - 4 : stack));
        var pile = Drop(20.5f, 5);
        Frames(5);
        Bag.RemoveItem(1);

        Seconds(1);
        Assert.Equal(5, Entities.Get<ItemUnitComponent>(pile).count);
        Seconds(1);
        Assert.False(Entities.Exists(pile));
    }

    [Fact]
    public void WheneverThePlayerArrivesAtAMergeNothingIsLostOrDoubled()
    {
        foreach (float arrival in (float[])[29.5f, 31, 32.5f])
            for (int framesAfterTheDrop = 0; framesAfterTheDrop < 6; framesAfterTheDrop++)
            {
                Entities.PlaceUnit(player, new(20, 0));
                Bag.ClearItemList();
                Drop(30.2f, 5);
                Seconds(1.1f);
                Units.CreateLocalItem(new(31.8f, 0.4f), UnitManager.GetDropItemInfo(Apple, 2));
                Frames(framesAfterTheDrop);
                Entities.PlaceUnit(player, new(arrival, 0));
                Seconds(0.7f);
                Entities.PlaceUnit(player, new(31, 0));
                Seconds(0.7f);
                Assert.Equal((7, 1), (Bag.GetItemCount(Apple), Units.Units.Count));
            }
    }

    [Fact]
    public void APileOnItsWayIntoTheBagAbsorbsNoneThatItPasses()
    {
        var old = Drop(17.5f, 5);
        Seconds(1.1f);
        Drop(20.8f, 2);
        Seconds(1);
        Assert.Equal((2, 5), (Bag.GetItemCount(Apple), Entities.GetOrDefault<ItemUnitComponent>(old).count));
    }

    [Fact]
    public void AUnitHasAViewWhileItsBoxReachesIntoTheCamerasWindow()
    {
        var pile = Drop(100, 1);
        Seconds(2);
        var camera = RenderManager.Instance.CameraEntity;
        float edge = Entities.Get<RenderCameraSizeComponent>(camera).WindowAround(Entities.Get<Position>(camera).XY).Right;

        foreach (var (x, isSeen) in new[] { (edge + 0.45f, false), (edge + 0.35f, true), (edge + 0.45f, false) })
        {
            Entities.PlaceUnit(pile, new(x, 0.4f));
            Frames();
            Assert.Equal(isSeen, Units.GetGameObject(pile) is { Active: true } view
                && view.Get<SpriteRenderer>()!.Sprite is not null);
        }

        Units.ApplyMapEntityPersistence(pile);
        Frames();
        Assert.NotNull(Units.GetGameObject(pile));
    }

    [Fact]
    public void TheViewsOfAHerdWaitWhileItLivesAndGoSomeTimeAfterIt()
    {
        Entity[] herd = [.. Enumerable.Range(0, 6).Select(n => Born(Units.CreateLocalCreature(new(100 + n, 0), default, 0)))];
        Assert.All(herd, beast => Assert.Null(Units.GetGameObject(beast)));
        WaitForTwoSweeps();
        Assert.Equal(6, ViewsMade());

        foreach (var beast in herd[2..]) Entities.Add<UnitDestroyComponent>(beast);
        WaitForTwoSweeps();
        Assert.Equal((2, 2), (herd.Count(Entities.Exists), ViewsMade()));

        static int ViewsMade() => SceneTree.Roots.Count(root => root.Get<CreatureComponentFollowEntity>() is not null);

        static void WaitForTwoSweeps() => Frames((int)(2 * PoolSweepSystem.SecondsBetween / Clock.FixedStep) + 10);
    }

    [Fact]
    public void APooledViewKeepsNothingOfItsLastOwner()
    {
        var plain = Born(Units.CreateLocalCreature(new(24, 0), default, 0));
        var dark = Born(Units.CreateLocalCreature(
            new(26, 0), CreatureBlob.Write(9, saddleId: ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE), 0));
        var view = Units.GetGameObject(dark)!;
        Assert.NotEqual(LookOf(Units.GetGameObject(plain)!), LookOf(view));
        view.Get<CreatureSurfaceController>()!.ApplySurfaceStateImmediate(1, 1, 1);
        Entities.Get<CreatureSpineComponent>(dark).injured = true;
        Entities.Add(dark, new UnitDisappearComponent(0.1f, 0.1f));
        FramesUntil(() => !Entities.Exists(dark));

        var next = Born(Units.CreateLocalCreature(new(26, 0), default, 0));
        Assert.Same(view, Units.GetGameObject(next));
        Assert.Equal(LookOf(Units.GetGameObject(plain)!), LookOf(view));

        static string LookOf(SceneObject view)
        {
            var surface = view.Get<CreatureSurfaceController>()!;
            var figure = surface.Renderer.Figure;
            var slots = Enumerable.Range(0, figure.Rig.Slots.Length).Select(slot => figure.Outfit.Shown(slot));
            return $"{surface.Opacity} {surface.BurnAmount} {surface.FreezeAmount} {surface.Renderer.Speed} "
                + string.Concat(slots);
        }
    }

    /// <summary>He began before anybody saw him. Breathing moves no bone farther than the slack.</summary>
    [Theory]
    [InlineData(AnimationType.Interaction_Bed), InlineData(AnimationType.Interaction_Chair), InlineData(AnimationType.Die)]
    [InlineData(AnimationType.Idle, ArmAction.dig), InlineData(AnimationType.Idle, ArmAction.magic_summon_start)]
    [InlineData(AnimationType.Idle, ArmAction.none, ItemIDConst.ITEM_ID_LEATHER_SADDLE)]
    public void WhoComesIntoViewIsInTheMidstOfWhatHeDoes(AnimationType pose, ArmAction work = ArmAction.none, int saddle = 0)
    {
        const int Slack = 8;
        var friend = Born(Units.CreateRemotePlayer(10001, new(90, 0), new PlayerBlob(1, 100, 60, default).Write()));
        ref var figure = ref Entities.Get<PlayerSpineComponent>(friend);
        figure.loopAnima = pose;
        figure.preArmAction = figure.curArmAction = work;
        figure.touchWorldPos = work == ArmAction.none ? null : new(100, 10);
        Entities.Mark<UnitDieComponent>(friend, pose == AnimationType.Die);
        if (saddle != 0) Entities.Add(friend, new PlayerNetMountPersistComponent { saddleId = saddle });

        Entities.PlaceUnit(player, new(86, 0));
        Frames(2);
        var view = Units.GetGameObject(friend)!.Get<PlayerSurfaceController>()!;
        var (bones, dissolved) = (BonesOf(view), view.Disove);
        Seconds(0.5f);
        Assert.Equal(view.Disove, dissolved);
        Assert.All(bones.Zip(BonesOf(view)), bone => Assert.True(Vector2.Distance(bone.First, bone.Second) < Slack, $"{bone}"));
    }

    [Fact]
    public void WhoGotOffUnseenStandsOnHisFeet()
    {
        const int Slack = 8;
        var friend = Born(Units.CreateRemotePlayer(10001, new(90, 0), new PlayerBlob(1, 100, 60, default).Write()));
        var onFoot = ComeAndLook();
        Entities.Add(friend, new PlayerNetMountPersistComponent { saddleId = ItemIDConst.ITEM_ID_LEATHER_SADDLE });
        Assert.True(FarthestMove(onFoot, ComeAndLook()) > Slack);
        Entities.Remove<PlayerNetMountPersistComponent>(friend);
        Assert.True(FarthestMove(onFoot, ComeAndLook()) < Slack);

        Vector2[] ComeAndLook()
        {
            Entities.PlaceUnit(player, new(86, 0));
            Frames(2);
            var bones = BonesOf(Units.GetGameObject(friend)!.Get<PlayerSurfaceController>()!);
            Entities.PlaceUnit(player, new(20, 0));
            Frames(2);
            Assert.Null(Units.GetGameObject(friend));
            return bones;
        }

        static float FarthestMove(Vector2[] from, Vector2[] to) => from.Zip(to).Max(bone => Vector2.Distance(bone.First, bone.Second));
    }

    [Fact]
    public void AStatueStandsInThePoseInWhichItWasTurnedToStone()
    {
        var statues = new[] { CreatureFigure.AnimationType.Idle, CreatureFigure.AnimationType.Run }.Select(pose =>
            Born(Units.CreateLocalCreature(new(24, 0), UnitManager.GetCreatureStatueCreateInfo((byte)pose, faceLeft: false), 6)));
        var bones = statues.Select(statue => BonesOf(Units.GetGameObject(statue)!.Get<CreatureSurfaceController>()!)).ToList();
        Assert.NotEqual(bones[0], bones[1]);
    }

    [Fact]
    public void APlayersViewWearsWhatHeBroughtAlong()
    {
        int hat = ConfigManager.Instance.ItemDataMap.Values.First(item => item.Tag == ItemData.ItemTagType.Hat).Id;
        var look = new PlayerBlob(1, 100, 60, new() { hairColorType = HairColorType.Red }) { Hat = new(hat, 9) };
        var guest = Born(Units.CreateRemotePlayer(10001, new(23, 0), look.Write()));
        var view = Units.GetGameObject(guest)!.Get<PlayerSurfaceController>()!;

        for (int frame = 0; frame < 4; frame++, Frames())
            Assert.Equal((hat, look.Look.hairColorType), (view.Hat.Id, view.HairColor));
        Assert.Equal(0, Units.GetLocalPlayerSurfaceController()!.Hat.Id);
    }

    [Fact]
    public void AnArrowsTrailFliesAmongTheCreaturesAndLetsGoWhenTheArrowEnds()
    {
        var arrow = Born(Units.CreateLocalBullet(
            0, new(24, 5), 30, UnitManager.BuildCreatureBulletInfo(1, TargetType.All), player, 0));
        Frames(2);
        var trail = SceneTree.Roots.Select(root => root.Get<EffectFollowEntity>()).OfType<ArrowEffectFollowEntity>().Single();
        Assert.Equal(GameLayers.CREATURE_LAYER, trail.Object.LocalPosition.Z, 0.01f);
        Assert.Equal(Entities.Get<Position>(arrow).Value.X, trail.Object.LocalPosition.X);
        Assert.Equal(30, trail.Object.LocalRotation, 1f);

        Entities.Add<UnitDestroyComponent>(arrow);
        Frames(2);
        Assert.True(trail.Entity.IsNone);
        FramesUntil(() => !trail.Object.Active);
    }

    [Fact]
    public void AHundredThousandBirthsAndDeathsLeaveNothingBehind()
    {
        const int Waves = 200, WaveSize = 500, Warmup = 10;
        (int Registered, int Views, int ViewsWithIdle, int Entities) before = default;

        for (int wave = -Warmup; wave < Waves; wave++)
        {
            if (wave == 0) before = Census();
            for (int n = 0; n < WaveSize; n++) Order(n);
            Frames(2);
            Assert.Equal(WaveSize + 1, Units.Units.Count);
            foreach (var unit in Units.Units.Values.Where(unit => unit != player)) Entities.Add<UnitDestroyComponent>(unit);
            Frames(2);
        }

        Assert.Equal(before, Census());
        Assert.Equal((1, 1), (before.Registered, before.Views));
        Assert.Empty(Complaints);

        (int, int, int, int) Census() => (Units.Units.Count, Units.ViewCount, SceneTree.Roots.Count(IsUnitView), Entities.Count);

        static bool IsUnitView(SceneObject root) => root.Get<ComponentFollowEntity>() is not (null or EffectFollowEntity);

        // A fifth of them in sight, the others far off.
        static uint Order(int n)
        {
            var place = n % 5 == 0 ? new Vector2(24 + n % 9, 5) : new(70 + n % 50, 2 + n / 20);
            return (n % 3) switch
            {
                0 => Units.CreateLocalItem(place, UnitManager.GetDropItemInfo(Apple, 1)),
                1 => Units.CreateLocalCreature(place, default, (short)(n % 47)),
                _ => Units.CreateLocalBullet(
                    0, place + new Vector2(0, 3), 90, UnitManager.BuildCreatureBulletInfo(0, TargetType.All), default, 0),
            };
        }
    }

    static Vector2[] BonesOf(SurfaceController view) =>
        [.. view.Renderer.Rig.Bones.Select((_, bone) => view.Renderer.Figure.Skeleton[bone].Translation)];

    Entity Drop(float x, int count) => Born(Units.CreateLocalItem(new(x, 0.4f), UnitManager.GetDropItemInfo(Apple, count)));

    static Entity Born(uint unitId)
    {
        Frames(2);
        return Units.GetEntity(unitId);
    }
}
