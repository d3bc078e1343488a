using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>The skills of the game's own table, each cast by the kind that has it.</summary>
public sealed class SkillTests : CreatureStage
{
    public SkillTests() => AddPlayer(30);

    [Fact]
    public void EveryShotCarriesAsFarAsItsSkillReachesToEitherSide()
    {
        var shooters = KindsWith(skill => skill.BulletID > 0);
        Assert.NotEmpty(shooters);
        foreach (var (row, side) in shooters.SelectMany(row => new[] { (row, -1), (row, 1) }))
        {
            // A swimmer's shot would stall in the liquid that it is fired in.
            Assert.NotNull(Bestiary.Find(row.Id)!.Liquid);
            PlayerHp = 100;
            Entities.PlaceUnit(Player, new(30, Floor));
            float reach = MathF.Min(ConfigManager.Instance.CreatureSkillDataMap[row.SkillId].DistanceMax, row.AlarmRange);
            var shooter = Enraged(Add(row.Id, 30 + (reach - 1) * side));
            Hit(shooter, 0, stun: 10);
            Frames(100);
            Assert.True(PlayerHp < 100, row.PrefabUrl);
            Assert.False(shooter.TouchesTarget);
            Assert.True(shooter.Get<CreatureSkillRuntimeComponent>().cooldownTimer > 1);
            shooter.Add<UnitDestroyComponent>();
            Frames(2);
        }
    }

    [Fact]
    public void NobodyShootsAtAnotherCreature()
    {
        var frog = Add(GIANT_FROG, 60);
        Hit(frog, 0, by: Add(ALPACA, 67).Entity, stun: 10);
        Frames(30);
        Assert.False(frog.Target.IsNone);
        Assert.Equal(0, frog.Get<CreatureSkillRuntimeComponent>().cooldownTimer);
    }

    [Fact]
    public void ABuffIsCastOnlyWhenItsCasterIsWeakAndHealsHim()
    {
        var casters = KindsWith(skill => skill.BuffID > 0).ConvertAll(row => Add(row.Id, 80));
        Assert.NotEmpty(casters);
        foreach (var caster in casters) caster.Vitals.hp = 0.5f * caster.Vitals.hpMax;
        Frames(90);
        Assert.All(casters, caster => Assert.Equal(0.5f * caster.Vitals.hpMax, caster.Vitals.hp));

        foreach (var caster in casters) caster.Vitals.hp = 0.3f * caster.Vitals.hpMax;
        Frames(150);
        Assert.All(casters, caster => Assert.True(caster.Vitals.hp > 0.3f * caster.Vitals.hpMax, caster.Row.PrefabUrl));
    }

    [Theory]
    [InlineData(false, false, 1), InlineData(true, false, 1), InlineData(false, true, 0)]
    public void ASkillForOnceStaysUsedAfterALoadUnlessTheSaveIsAnOlderOne(bool livesInAStructure, bool isOlder, byte triggered)
    {
        const int OlderLength = 29;
        var giant = Add(ANCIENT_SLIME, 40);
        if (livesInAStructure) Units.MarkMapEntityPersistent(giant.UnitId);
        giant.Vitals.hp = 0.3f * giant.Vitals.hpMax;
        FramesUntil(() => giant.Get<CreatureSkillRuntimeComponent>().triggered == 1, 60);
        giant.Vitals.hp = giant.Vitals.hpMax;

        var saved = SavedCreature.AllOf(Entities).Single(creature => creature.Kind == KindOf(ANCIENT_SLIME));
        byte[] record = BytePackage.Encode(file => SavedCreature.Write(file, saved));
        Array.Resize(ref record, isOlder ? OlderLength : record.Length);
        Array.Resize(ref record, SaveConst.CREATURE_EACH_BYTE_COUNT);
        giant.Add<UnitDestroyComponent>();
        Frames(3);

        SavedCreature.Read(new(record)).Restore(Units);
        FramesUntil(() => World.GetSystem<CreatureScene>().All(ANCIENT_SLIME).Length == 1, 60);
        var loaded = World.GetSystem<CreatureScene>().Find(World.GetSystem<CreatureScene>().All(ANCIENT_SLIME)[0])!.Value;
        Assert.Equal(triggered, loaded.Get<CreatureSkillRuntimeComponent>().triggered);
    }

    static List<CreatureData> KindsWith(Predicate<CreatureSkillData> fits) =>
        [.. ConfigManager.Instance.CreatureDataMap.Values
            .Where(row => row.SkillId > 0 && fits(ConfigManager.Instance.CreatureSkillDataMap[row.SkillId]))];
}
