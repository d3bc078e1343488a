using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class MergingTests : UnitStage
{
    IEnumerable<int> Counts =>
        Units.Units.OrderBy(unit => unit.Key).Select(unit => Entities.Get<ItemUnitComponent>(unit.Value).count);

    [Theory]
    [InlineData(Apple, 2, 1), InlineData(Apple, 3.5f, 2), InlineData(LifeBranch, 2, 2)]
    public void AFreshPileAbsorbsAnOlderOneNearbyIfItsItemStacks(int item, float distance, int piles)
    {
        Pile(10, 1.4f, 5000, item);
        Frames(70);
        Pile(10 + distance, 1.4f, 5000, item);
        Frames(120);
        Assert.Equal((piles, 10000), (Counts.Count(), Counts.Sum()));
    }

    [Fact]
    public void OfTwoClaimantsTheLowerIdWinsAndTheyLeaveEachOtherAlone()
    {
        Pile(10, 1.4f, 5);
        Frames(70);
        Units.CreateLocalItemWithExplicitUnitId(9, new(9, 1.4f), UnitManager.GetDropItemInfo(Apple, 1));
        Units.CreateLocalItemWithExplicitUnitId(7, new(11, 1.4f), UnitManager.GetDropItemInfo(Apple, 1));
        Frames(120);
        Assert.Equal([6, 1], Counts);
    }

    [Fact]
    public void PilesThatHoldDifferentStatuesStayApart()
    {
        Born(Units.CreateLocalItem(new(10, 1.4f), UnitManager.GetDropItemInfo(Apple, 1, statueCreatureKind: 3)));
        Frames(70);
        Born(Units.CreateLocalItem(new(11, 1.4f), UnitManager.GetDropItemInfo(Apple, 1, statueCreatureKind: 4)));
        Frames(5);
        Assert.Equal([1, 1], Counts);
    }

    [Fact]
    public void APileWhoseClaimantVanishedCanBeClaimedAgain()
    {
        var old = Pile(10, 1.4f, 5);
        Frames(70);
        Entities.Add<UnitDestroyComponent>(Pile(11, 1.4f));
        Frames(5);
        Assert.True(Entities.Exists(old));
        Pile(11, 1.4f);
        Frames(5);
        Assert.Equal([6], Counts);
    }

    [Fact]
    public void AMinuteClearsAllPilesButThoseOfAMap()
    {
        Pile(10, 1.4f, 1);
        Units.ApplyMapEntityPersistence(Pile(11, 1.4f, 2));
        Frames(59 * 60);
        Assert.Equal([1, 2], Counts);
        Frames(130);
        Assert.Equal([2], Counts);
    }

    [Fact]
    public void ACreatureEatsOnlyThePileItCameFor()
    {
        var wanted = Pile(10, 1.4f, 1);
        var alpaca = Creature(10, 1, CreatureIDConst.ALPACA);
        Pile(10, 1.4f, 2);
        Entities.Add(alpaca, new CreaturePickUpItemComponent(wanted));
        Frames(4);
        Assert.Equal((false, 2), (Entities.Exists(wanted), Units.Units.Count));
        Assert.False(Entities.Has<CreaturePickUpItemComponent>(alpaca));
    }
}
