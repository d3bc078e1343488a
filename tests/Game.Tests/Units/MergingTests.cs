using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests.Units;

public class MergingTests : UnitStage
{
    const int LifeBranch = 50000023;

    IEnumerable<int> Counts =>
        Units.Units.OrderBy(unit => unit.Key).Select(unit => Entities.Get<ItemUnitComponent>(unit.Value).count);

    [Theory]
    [InlineData(Apple, 2, 1), InlineData(Apple, 3.5f, 2), InlineData(LifeBranch, 2, 2)]
    public void A_fresh_pile_absorbs_an_older_one_nearby_if_its_item_stacks(int item, float distance, int piles)
    {
        Pile(10, 1.4f, 5000, item);
        Step(70);
        Pile(10 + distance, 1.4f, 5000, item);
        Step(120);
        Assert.Equal((piles, 10000), (Counts.Count(), Counts.Sum()));
    }

    [Fact]
    public void Of_two_claimants_the_lower_id_wins_and_they_leave_each_other_alone()
    {
        Pile(10, 1.4f, 5);
        Step(70);
        Units.CreateLocalItemWithExplicitUnitId(9, new(9, 1.4f), UnitManager.GetDropItemInfo(Apple, 1));
        Units.CreateLocalItemWithExplicitUnitId(7, new(11, 1.4f), UnitManager.GetDropItemInfo(Apple, 1));
        Step(120);
        Assert.Equal([6, 1], Counts);
    }

    [Fact]
    public void Piles_that_hold_different_statues_stay_apart()
    {
        Born(Units.CreateLocalItem(new(10, 1.4f), UnitManager.GetDropItemInfo(Apple, 1, statueCreatureKind: 3)));
        Step(70);
        Born(Units.CreateLocalItem(new(11, 1.4f), UnitManager.GetDropItemInfo(Apple, 1, statueCreatureKind: 4)));
        Step(5);
        Assert.Equal([1, 1], Counts);
    }

    [Fact]
    public void A_pile_whose_claimant_vanished_can_be_claimed_again()
    {
        var old = Pile(10, 1.4f, 5);
        Step(70);
        Entities.Add<UnitDestroyComponent>(Pile(11, 1.4f));
        Step(5);
        Assert.True(Entities.Exists(old));
        Pile(11, 1.4f);
        Step(5);
        Assert.Equal([6], Counts);
    }

    [Fact]
    public void A_minute_clears_all_piles_but_those_of_a_map()
    {
        Pile(10, 1.4f, 1);
        Units.ApplyMapEntityPersistence(Pile(11, 1.4f, 2));
        Step(59 * 60);
        Assert.Equal([1, 2], Counts);
        Step(130);
        Assert.Equal([2], Counts);
    }

    [Fact]
    public void A_creature_eats_only_the_pile_it_came_for()
    {
        var (wanted, alpaca) = (Pile(10, 1.4f, 1), Creature(10, 1, CreatureIDConst.ALPACA));
        Pile(10, 1.4f, 2);
        Entities.Add(alpaca, new CreaturePickUpItemComponent(wanted));
        Step(4);
        Assert.Equal((false, 2), (Entities.Exists(wanted), Units.Units.Count));
        Assert.False(Entities.Has<CreaturePickUpItemComponent>(alpaca));
    }
}
