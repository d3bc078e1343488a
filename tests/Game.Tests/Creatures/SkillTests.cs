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

    static List<CreatureData> KindsWith(Predicate<CreatureSkillData> fits) =>
        [.. ConfigManager.Instance.CreatureDataMap.Values
            .Where(row => row.SkillId > 0 && fits(ConfigManager.Instance.CreatureSkillDataMap[row.SkillId]))];
}
