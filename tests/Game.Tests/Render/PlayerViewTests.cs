using Engine.Animation;
using Engine.Hosting;
using Engine.Resources;
using Engine.Scene;
using ThornveilCreatureComponent;
using static Thornveil.PlayerFigure;

namespace Thornveil.Tests;

public sealed class PlayerViewTests : GameFixture
{
    readonly PlayerSurfaceController view;

    public PlayerViewTests() => view = ViewOf<PlayerSurfaceController>("PF_Player");

    Figure Figure => view.Renderer.Figure;

    static T ViewOf<T>(string template) where T : class =>
        Assets.Load<SceneObject>(UnitFigureTemplates.Folder + template)!.Instantiate().Get<T>()!;

    static EquipmentData Piece(string template) =>
        ConfigManager.Instance.EquipmentDataMap.Values.First(row => row.PrefabUrl == template);

    string? ClipOn(int track) => Figure.Clock[track]?.Clip.Name;

    void AssertAllPicturesExist()
    {
        foreach (var slot in Figure.Rig.Slots.Where(slot => slot.Cuts is null))
            if (Figure.Outfit[slot.Name] is { } picture) Assert.True(view.Renderer.Painter.HasPicture(picture), picture);
    }

    [Fact]
    public void EveryLookAndEveryPieceOfEquipmentHasItsPictures()
    {
        foreach (var style in Enum.GetValues<HairstyleType>().Where(style => (int)style % 100 != 0))
        {
            view.Hairstyle = style;
            view.Gender = (GenderType)((int)style / 100);
            view.EyeColor = (EyeColorType)((int)style % 8);
            AssertAllPicturesExist();
        }
        foreach (var piece in ConfigManager.Instance.EquipmentDataMap.Values)
        {
            if (ConfigManager.Instance.GetItemDataByItemId(piece.Id).Tag == ItemData.ItemTagType.Weapon) view.Weapon = piece;
            else view.Cloth = piece;
            Assert.NotNull(view.WeaponTip);
            AssertAllPicturesExist();
        }
    }

    [Fact]
    public void WhatIsTakenOffLeavesHerAsSheWas()
    {
        view.Gender = GenderType.F;
        view.Hairstyle = HairstyleType.F_4;
        view.Hat = Piece("PF_IronHelmet");
        view.Cloth = Piece("PF_BearCoat");
        Assert.Equal(("Hat/Iron", "Arm/Bear", null), Worn());
        view.Hat = view.Cloth = Table<EquipmentData>.None;
        Assert.Equal((null, "Arm/Naked F", "Tail/F_4_F"), Worn());

        (string?, string?, string?) Worn() => (Figure.Outfit["Hat"], Figure.Outfit["Arm_Back"], Figure.Outfit["Tail_F4_F"]);
    }

    [Theory]
    [InlineData(ArmAction.none, ArmAction.dig, "Magic_Spell_Start", true)]
    [InlineData(ArmAction.dig, ArmAction.none, "Magic_Spell_End", false)]
    [InlineData(ArmAction.none, ArmAction.attack, "Attack", false)]
    [InlineData(ArmAction.none, ArmAction.magic_summon_end, "Magic_Summon_Start", true)]
    [InlineData(ArmAction.magic_summon_start, ArmAction.none, "Magic_Summon_End_Launch", false)]
    [InlineData(ArmAction.attack, ArmAction.none, null, false)]
    [InlineData(ArmAction.none, ArmAction.summon, null, false)]
    public void TheArmsWorkChoosesItsClipAndOnlyBeginningsAreHeld(ArmAction pre, ArmAction cur, string? clip, bool isHeld)
    {
        view.SetHandle(pre, cur);
        Assert.Equal(clip, ClipOn(2));
        Frames(90);
        Assert.Equal(isHeld ? clip : null, ClipOn(2));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void TheArmPointsAtTheTargetAndSlowFramesDoNotOvershoot(int facing)
    {
        view.Facing = facing;
        view.SetHandle(ArmAction.none, ArmAction.dig);
        view.Target = new(facing * 100, 101);
        for (int frame = 0; frame < 4; frame++)
        {
            App.Step(0.3);
            Assert.Equal(-45, view.ArmAngle, 1f);
        }
    }

    [Theory]
    [InlineData(AnimationType.Idle, 0)]
    [InlineData(AnimationType.Run, 0)]
    [InlineData(AnimationType.Run, 60)]
    [InlineData(AnimationType.Swim_Forward, -40)]
    public void ABowPointsWhereItsArrowFlies(AnimationType gait, float degrees)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        view.Weapon = Piece("PF_HuntingBow");
        view.LoopAnimation = gait;
        view.SetHandle(ArmAction.none, ArmAction.shoot_pointTo);
        view.Target = new Vector2(cos, sin) * 1000;
        Frames(60);
        for (int frame = 0; frame < 30; frame++)
        {
            Frames(1);
            var bow = Figure.Skeleton[Figure.Rig.IndexOfBone("Weapon")];
            Assert.Equal(degrees, float.RadiansToDegrees(MathF.Atan2(bow.M12, bow.M11)), 2f);
        }
    }

    [Fact]
    public void ABowIsWavedToDigAndHeldStillToShoot()
    {
        view.Weapon = Piece("PF_HuntingBow");
        (ArmAction Pre, ArmAction Cur, string Clip)[] works =
        [
            (ArmAction.none, ArmAction.dig, "Magic_Spell_Start"), (ArmAction.dig, ArmAction.shoot_pointTo, "Aim_Bow"),
            (ArmAction.shoot_pointTo, ArmAction.dig, "Magic_Spell_Start"), (ArmAction.dig, ArmAction.none, "Magic_Spell_End"),
        ];
        foreach (var (pre, cur, clip) in works)
        {
            // What another player does is reported less often than it is shown.
            for (int frame = 0; frame < 4; frame++, Frames(1)) view.SetHandle(pre, cur);
            Assert.Equal((clip, true), (ClipOn(2), Figure.Clock[2]!.Time > 0.05f));
        }
    }

    [Fact]
    public void WhoGoesToBedLiesDownWholeAndThenOnlyTheHeadLooksOutOfTheBlanket()
    {
        bool HasBody() => Figure.Outfit.Shown(Figure.Rig.IndexOfSlot("Body")).Picture is not null;
        for (int night = 0; night < 2; night++)
        {
            view.LoopAnimation = AnimationType.Interaction_Bed;
            for (int frame = 0; frame < 12; frame++, Frames(1)) Assert.True(HasBody());
            Frames(6);
            for (int frame = 0; frame < 500; frame++, Frames(1)) Assert.False(HasBody());
            view.LoopAnimation = AnimationType.Idle;
            Frames(2);
        }
    }

    [Fact]
    public void FoodIsHeldUntilItIsEaten()
    {
        view.Consume(ConfigManager.Instance.ConsumableDataMap.Values.First(row => row.Anima == ConsumableData.AnimaType.Eat).Id);
        Frames(30);
        Assert.NotNull(Figure.Outfit["Held"]);
        AssertAllPicturesExist();
        Frames(35);
        Assert.Equal((null, AnimationType.None), (Figure.Outfit["Held"], view.BackHandAnimation));
    }

    [Fact]
    public void TheDeadDissolveAndComeBackWithEyesAndWeapon()
    {
        view.LoopAnimation = AnimationType.Die;
        Frames(60);
        Assert.Equal(0.5f, view.Disove, 0.02f);
        Assert.Equal(("Eye/Die", null), (Figure.Outfit["Eye"], Figure.Outfit["Weapon_Front"]));

        view.Resurrection();
        view.LoopAnimation = AnimationType.Idle;
        Frames(2);
        Assert.Equal((0, "Eye/Default_M", "Weapon/tree-branch"),
            (view.Disove, Figure.Outfit["Eye"], Figure.Outfit["Weapon_Front"]));
    }

    [Fact]
    public void WhoStandsAboutFidgetsAndIdlesAgain()
    {
        FramesUntil(() => ClipOn(0)!.StartsWith("Idle_Action_"), 800);
        FramesUntil(() => ClipOn(0) == "Idle", 200);
    }

    [Fact]
    public void RiderAndMountPlayTheirOwnClips()
    {
        view.Mount = ViewOf<CreatureSurfaceController>("PF_Creature_Alpaca");
        view.LoopAnimation = AnimationType.Walk_Backward;
        Assert.Equal(("Walk_Alpaca", "Walk_Backward"), (ClipOn(0), view.Mount.Renderer.Figure.Clock[0]!.Clip.Name));
    }

    [Fact]
    public void RiderAndMountStopLandingWhenTheyJumpAgain()
    {
        view.Mount = ViewOf<CreatureSurfaceController>("PF_Creature_Alpaca");
        view.ActAnimation = AnimationType.Land;
        var mount = view.Mount.Renderer.Figure.Clock;
        Assert.Equal(("Land_Alpaca", "Land"), (ClipOn(1), mount[1]?.Clip.Name));
        view.LoopAnimation = AnimationType.Air_Up;
        Assert.Equal((null, null), (ClipOn(1), mount[1]));
    }

    [Fact]
    public void ABubbleStaysUntilASecondAfterItsLastCause()
    {
        var bubble = view.Bubbles.Object.Children[(int)StatusBubbles.Kind.BagFull];
        for (int call = 0; call < 3; call++)
        {
            view.ShowItemFullDialog();
            Frames(50);
            Assert.Equal(Vector2.One, bubble.LocalScale);
        }
        Frames(45);
        Assert.False(bubble.Active);
    }

    [Fact]
    public void AFlashFadesAndStoneStandsStillUnlessItIsTheUnitsNature()
    {
        view.IndicateInjure();
        view.PetrifyAmount = 0.5f;
        Frames(50);
        Assert.True(view.Renderer.Values.GetFloat("_OverlayStrength") > 0);
        Assert.Equal(0, Figure.Clock[0]!.Time);

        view.SetElementAppearanceOverride(
            UnitBaseSurfaceController.ElementAppearanceOverride.Petrify, keepAnimationWhenPetrified: true);
        Frames(2);
        Assert.Equal((0, 1), (view.Renderer.Values.GetFloat("_OverlayStrength"), view.Renderer.Values.GetFloat("_Petrify")));
        Assert.True(Figure.Clock[0]!.Time > 0);
    }

    [Fact]
    public void EachSaddleHasAPictureOfItsOwn()
    {
        var alpaca = ViewOf<CreatureSurfaceController>("PF_Creature_BrownAlpaca");
        string? Wear(int saddleId)
        {
            alpaca.SetSaddle(saddleId);
            return alpaca.Renderer.Figure.Outfit["Saddle"];
        }

        string[] worn = [Wear(ItemIDConst.ITEM_ID_LEATHER_SADDLE)!, Wear(ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE)!];
        Assert.Distinct(worn);
        Assert.All(worn, picture => Assert.True(alpaca.Renderer.Painter.HasPicture(picture), picture));
        Assert.Null(Wear(0));
    }

    [Fact]
    public void AnAlpacaThatIsStabledKeepsItsOutlineAndThenStaysInTheStablesLayer()
    {
        var alpaca = ViewOf<CreatureSurfaceController>("PF_Creature_Alpaca");
        alpaca.Highlighted = true;
        alpaca.IsPrisoned = true;
        Assert.Equal(RenderLayers.CreatureHighLight, alpaca.Renderer.Object.Layer);

        alpaca.Highlighted = false;
        Assert.Equal(RenderLayers.Tile_Back, alpaca.Renderer.Object.Layer);
    }

    [Theory, InlineData("PF_Creature_HermitCrab", "Show"), InlineData("PF_Creature_Alpaca", null)]
    public void WhoLeavesItsHidingPlaceIsSeenToComeOut(string template, string? act)
    {
        var creature = ViewOf<CreatureSurfaceController>(template);
        creature.LoopAnimation = CreatureFigure.AnimationType.Hided;
        creature.LoopAnimation = CreatureFigure.AnimationType.Walk;
        Assert.Equal(act, creature.Renderer.Figure.Clock[1]?.Clip.Name);
    }

    [Fact]
    public void ATreeSpiritIdlesWithItsBranchFromTheStartAndTheNextOneWithout()
    {
        var spirit = ViewOf<CreatureSurfaceController>("PF_Creature_TreeSpirit");
        foreach (var (hasWeapon, clip) in new[] { (1, "Idle_Weapon"), (0, "Idle") })
        {
            spirit.Dress(Entities, Entities.Create(new TreeSpiritUnitComponent(variety: 1, (byte)hasWeapon)));
            Assert.Equal(clip, spirit.Renderer.Figure.Clock[0]!.Clip.Name);
        }
    }

    [Fact]
    public void EveryCreatureIdlesWithAllItsPictures()
    {
        foreach (var species in ConfigManager.Instance.CreatureDataMap.Values)
        {
            var renderer = ViewOf<CreatureSurfaceController>(species.PrefabUrl).Renderer;
            Assert.True(renderer.Figure.Clock[0] is not null, species.PrefabUrl);
            Assert.All(renderer.Rig.Slots,
                slot => Assert.True(slot.Picture is null || renderer.Painter.HasPicture(slot.Picture)));
        }
    }
}
