namespace Thornveil.Tests;

public class FrameTests : GameFixture
{
    /// <summary>A system that names no group lands among the groups, wherever its name happens to sort it.</summary>
    [Fact]
    public void EverySystemOfTheSimulationStandsInAGroup()
    {
        var members = World.DescribeOrder().Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .SkipWhile(line => line.TrimEnd() != "SimulationGroup").Skip(1).TakeWhile(line => line.StartsWith(' '))
            .Where(line => !line.StartsWith("   ")).Select(line => line.Trim()).Except(["EndOfSimulationCommands"]).ToList();

        Assert.Contains(nameof(TileGroup), members);
        GameSource.AssertNone(members.Where(name => !name.EndsWith("Group")), "Give it one of Rules/FrameGroups.cs by [In<…>].");
    }

    /// <summary>The other way round, each of these would act a frame late, or on a unit that is gone.</summary>
    [Fact]
    public void WhatHappensToAUnitHappensInItsOrder()
    {
        (string First, string Then)[] pairs =
        [
            ("UnitAttackCheckSystem", "CreatureAIGroup"),
            ("CreatureHpBarSystem", "CreatureControlGroup"),
            ("CreatureControlGroup", "CollectUnitTriggerEventSystem"),
            ("CreatureDeathFxSystem", "UnitDisappearSystem"),
            ("BuffRootSystemGroup", "UnitDestroySystem"),
        ];
        var order = World.DescribeOrder().Split('\n', StringSplitOptions.TrimEntries).ToList();

        Assert.All(pairs, pair => Assert.InRange(order.IndexOf(pair.First), 0, order.IndexOf(pair.Then)));
    }
}
