using Engine.Animation;
using Engine.Entities;
using Engine.Hosting;
using Engine.Scene;
using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilEffectComponent;
using ThornveilEffectSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using static Thornveil.BuffId;

namespace Thornveil.Tests;

public class BuffTests : PlayerAtTheControls
{
    void Grant(BuffId buff, float seconds, int level = 1, bool local = true) =>
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(Player, (uint)buff, level, seconds, local);

    void End(BuffId buff, bool local = true) => World.GetSystem<BuffDestroySystem>().AddBuffToUnit(Player, (uint)buff, local);

    [Fact]
    public void AfterTenThousandRandomRequestsEveryStatIsWhereItBegan()
    {
        Vitals.def = 0.26f;
        var before = Stats();
        var random = new XorShift32(5);
        var buffs = Enum.GetValues<BuffId>();
        for (int request = 0; request < 10_000; request++)
        {
            uint buff = (uint)buffs[random.NextInt(buffs.Length)];
            bool local = random.NextInt(4) > 0;
            BuffGrantSystem granting =
                random.NextInt(2) == 0 ? World.GetSystem<BuffCreateSystem>() : World.GetSystem<BuffDelayCreateSystem>();
            int turn = random.NextInt(40);
            if (turn == 0) World.GetSystem<BuffClearSystem>().AddBuffClearToUnit(Player);
            else if (turn < 15) End((BuffId)buff, local);
            else granting.AddBuffToUnit(Player, buff, random.NextInt(1, 5), turn < 20 ? -1 : random.NextFloat(0, 0.2f), local);
            if (random.NextInt(10) > 0) continue;
            Vitals.hp = 100;
            Frames();
        }
        Frames();
        Assert.NotEqual(before, Stats());

        World.GetSystem<BuffClearSystem>().AddBuffClearToUnit(Player);
        foreach (var buff in buffs) End(buff, local: false);
        Frames(3);
        Assert.Equal(before, Stats());
        Assert.Empty(Entities.GetList<BuffStatModifier>(Player));
        Assert.Equal(0, Entities.Store<BuffEffectFollowEntityComponent>().Count);

        object Stats() => (Vitals with { hp = 0, mp = 0 },
            Entities.Get<UnitMoveSpeedFactorCpt>(Player), Entities.Get<UnitAttackFactorCpt>(Player),
            Entities.Get<UnitDefendFactorCpt>(Player), Entities.Get<UnitElementFactorCpt>(Player),
            Entities.Get<UnitStunCounterCpt>(Player), Entities.Has<UnitInvincibleComponent>(Player),
            Entities.Has<BuffBurnCpt>(Player), Entities.Has<BuffFrostCpt>(Player), Entities.Has<BuffWindBlessCpt>(Player));
    }

    [Fact]
    public void RegenerationGivesTheDeadNoHealth()
    {
        Grant(HP_Regen, 9);
        Frames(2);
        Vitals.hp = 0;
        Entities.Add<UnitDieComponent>(Player);
        Seconds(2);
        Assert.Equal(0, Vitals.hp);
    }

    [Fact]
    public void BuffsOfOneFrameAllActAndARefreshChangesTheLevelButNotTheBeat()
    {
        Vitals.hp = 50;
        Grant(Cold, 2);
        Grant(SpeedAdd, 9);
        Grant(SpeedAdd, 2, level: 4);
        Grant(HP_Regen, 9, level: 4);
        Grant(Poisoned, 9);
        Frames(30);
        Assert.Equal((1.25f, 54f), (Entities.Get<UnitMoveSpeedFactorCpt>(Player).value, Vitals.hp));

        Grant(HP_Regen, 9, level: 3);
        Frames(25);
        Assert.Equal(54, Vitals.hp);
        Frames(10);
        Assert.Equal(56, Vitals.hp);
        Frames(60);
        Assert.Equal(1, Entities.Get<UnitMoveSpeedFactorCpt>(Player).value);
    }

    [Fact]
    public void ABuffThatEndsAndIsGrantedLaterInTheSameFrameKeepsItsTag()
    {
        Grant(WindBless, -1);
        Frames();
        End(WindBless);
        World.GetSystem<BuffDelayCreateSystem>().AddBuffToUnit(Player, (uint)WindBless, 1, 5);
        Frames(3);
        Assert.True(Entities.Has<BuffWindBlessCpt>(Player));
    }

    [Fact]
    public void WaterPutsOutAFireAndItsFlames()
    {
        var view = Units.GetLocalPlayerSurfaceController()!;
        Grant(Burn, 60);
        Frames(2);
        Assert.Equal((1, 98), (view.BurnAmount, Vitals.hp));

        Grant(Water, 1);
        Frames(3);
        Assert.Equal(0, view.BurnAmount);
        FramesUntil(() => World.GetSystem<EffectPoolSystem>().LiveCount == 0, maxFrames: 60);
    }

    [Fact]
    public void WaterCoolsTheBodyThatHasCaughtFireInTheHeat()
    {
        World.GetSystem<TemperatureSystem>().Enabled = true;
        var bears = Entities.Get<TemperatureResistComponent>(Player);
        Entities.Add(Player, new TemperatureResistComponent(resistHeat: 90, bears.resistCold));
        Entities.Add(Player, new TemperatureComponent(160, 0, 0));
        Frames(3);
        Assert.True(Entities.Has<BuffBurnCpt>(Player));

        Grant(Water, 1);
        Frames(4);
        for (int frame = 0; frame < 30; frame++, Frames()) Assert.False(Entities.Has<BuffBurnCpt>(Player));
    }

    [Fact]
    public void RaisedMaximaAreFilledButNeverSavedAndNoMealTakesAwayWhatIsLeftOfThem()
    {
        Grant(HPMax, 60);
        Grant(MPMax, 60);
        Vitals.mp = 97;
        Frames(700);
        Assert.Equal((140, 100), (Data.PlayerModel!.HPMax, Vitals.mp));
        Assert.Equal((100, 60), (Data.GetRoleInfomation().hpMax, Data.GetRoleInfomation().mpMax));

        Vitals.hp = 130;
        End(HPMax);
        End(MPMax);
        Frames(3);
        Grant(HP_Regen, 9);
        Grant(MP_Regen, 9);
        Frames(130);
        Assert.Equal((130, 100), (Vitals.hp, Vitals.hpMax));
        Assert.Equal((100, 60), (Vitals.mp, Vitals.mpMax));
    }

    [Fact]
    public void WhomTheWindCarriesTurnsToWhereHeStrikes()
    {
        Grant(WindBless, 9);
        Hold(GameAction.Up, frames: 20);
        PointAt(Feet + new Vector2(-5, 1));
        Hold(GameAction.Dig, frames: 3);
        Assert.True(Figure.faceLeft);
    }

    [Fact]
    public void PoisonFlashesTheScreenAtEachTickAndHealingNever()
    {
        var flash = PostEffectManager.Instance!.HertEffect;
        Grant(BuffId.HP_Regen, 5);
        Frames(4);
        Assert.Equal(0, flash.Presence);
        Grant(BuffId.Poisoned, 5);
        Frames(4);
        Assert.Equal(1, flash.Presence);
        Frames(20);
        Assert.Equal(0, flash.Presence);
    }

    /// <summary>More can trigger seizures.</summary>
    [Theory, InlineData(18, 18), InlineData(15, 28), InlineData(15, 37)]
    public void HitsFlashTheScreenAtMostThreeTimesASecond(int framesAfterOne, int framesAfterTheNext)
    {
        var flash = PostEffectManager.Instance!.HertEffect;
        List<int> flashes = [];
        for (int hit = 0, frame = 0; hit < 10; hit++)
        {
            if (flash.Presence == 0) flashes.Add(frame);
            flash.Play();
            int wait = hit % 2 == 0 ? framesAfterOne : framesAfterTheNext;
            Frames(wait);
            frame += wait;
        }
        Assert.All(flashes.Zip(flashes.Skip(3)), pair => Assert.True(pair.Second - pair.First >= App.FullFrameRate));
    }

    [Fact]
    public void PoisonAndDivingShowOnTheFigureWhileTheyLast()
    {
        var view = Units.GetLocalPlayerSurfaceController()!;
        Grant(Poisoned, 0.5f);
        Frames(3);
        Assert.Equal((true, false), (view.Poisoned, view.IsHeadInWater));

        foreach (var cell in Grid.Box((int)Entities.UnitBox(Player).Bottom, 0, 6, Grid.Width)) cell.WriteLiquids(255, 0);
        Frames(40);
        Assert.Equal((false, true), (view.Poisoned, view.IsHeadInWater));
    }

    [Fact]
    public void WhoDiesWhileAimingDoesNotGoOnLoweringHisArm()
    {
        Entities.Get<PlayerSpineComponent>(Player).curArmAction = ArmAction.shoot_pointTo;
        Vitals.hp = 0;
        Seconds(1);

        var view = Units.GetLocalPlayerSurfaceController()!;
        for (int frame = 0; frame < 30; frame++)
        {
            Frames();
            Assert.Equal("Die None", $"{view.LoopAnimation} {view.FrontHandAnimation}");
        }
    }

    [Fact]
    public void AFlinchPlaysToItsEnd()
    {
        Entities.Harm(Player, 1, DamageType.Fixed, PlayerDeathCause.Normal);
        Frames(15);
        Assert.Equal("Injure_Front", Units.GetLocalPlayerSurfaceController()!.ActAnimation.ToString());
        Frames(15);
        Assert.Equal("None", Units.GetLocalPlayerSurfaceController()!.ActAnimation.ToString());
    }

    /// <summary>This world lies in hell, where the air is at 54 degrees.</summary>
    [Theory]
    [InlineData(54, -8, (BuffId)0, 0)]
    [InlineData(-46.9f, -99, Burn, 1)]
    [InlineData(-47, -99, Burn, 2)]
    [InlineData(99, 55, Cold, 1)]
    public void BeyondWhatItBearsABodyBurnsOrFreezes(float heat, float cold, BuffId expected, int level)
    {
        World.GetSystem<TemperatureSystem>().Enabled = true;
        Entities.Add(Player, new TemperatureComponent { temperature = 54 });
        Entities.Add(Player, new TemperatureResistComponent(heat, cold));
        Frames(5);
        var buff = Entities.EnsureList<BuffComponent_Local>(Player).SingleOrDefault();
        Assert.Equal(((uint)expected, level), (buff.id, buff.level));

        Entities.Add(Player, new TemperatureResistComponent(99, -99));
        Frames(5);
        Assert.Empty(Entities.GetList<BuffComponent_Local>(Player));
    }

    [Fact]
    public void TheFireOfASpellBurnsOnInTheColdAndTheColdDoesNotFlicker()
    {
        World.GetSystem<TemperatureSystem>().Enabled = true;
        Entities.Add(Player, new TemperatureResistComponent(199, 99));
        Grant(Burn, 9);
        Frames(3);
        for (int frame = 0; frame < 20; frame++, Frames())
            Assert.True(Entities.Has<BuffBurnCpt>(Player) && Entities.Has<BuffFrostCpt>(Player));
    }

    [Fact]
    public void AThousandEffectsShareAFewObjectsAndLeaveNoneBehind()
    {
        const int Burning = 500, Beam = 251;
        var effects = World.GetSystem<EffectCreateSystem>();
        int before = Objects();
        for (int n = 0; n < 500; n++)
        {
            var endless = effects.CreateEffectAndPlay(EffectCreateEvent.At(Burning, Feet));
            EffectCreateEvent.Beam(Beam, Feet, Feet + Vector2.One, 45).Post(Entities);
            App.Step(0.1);
            effects.StopForeverEffectByKey(endless);
        }
        Assert.InRange(Objects() - before, 2, 40);

        for (int frame = 0; frame < 220; frame++) App.Step(0.1);
        Assert.Equal((before, 0), (Objects(), EffectStage.Shared.PieceCount));

        static int Objects() => SceneTree.Roots.Count(root => root.Get<EffectRenderer>() is not null);
    }
}
