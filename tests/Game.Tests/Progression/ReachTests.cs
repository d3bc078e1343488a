using CheckContent;

namespace Thornveil.Tests;

public sealed class ReachTests() : GameFixture(WorldSize.Standard.Height, WorldSize.Standard.Width)
{
    const int IceStone = 20003;

    /// <summary>One test, because the worlds take seconds to make.</summary>
    [Fact]
    public void AllThatIsAskedCanBeReachedAndTheCheckerSeesWhenItCannot()
    {
        var worlds = WorldStock.OfSomeWorlds();
        Assert.Equal("", Problems());

        // A ghost that lives only in the empty sky; spells that never reach their third level.
        Assert.Contains("CollectionData.xml", Problems("NatureCreateData", "200041</id><biomeId>4|8", "200041</id><biomeId>8"));
        Assert.Contains("AchievementConditionData.xml", Problems("MagicData", "<lv>3<", "<lv>2<"));

        worlds[1].Cells.Remove(IceStone);
        Assert.EndsWith("row 36, column \"value\": cannot be reached in the world of seed 2", Problems());

        string Problems(string table = "", string text = "", string spoilt = "") => string.Join('\n', Inspection
            .Of(name => name == table ? TableFile.TextOf(name)!.Replace(text, spoilt) : TableFile.TextOf(name))
            .AndWorlds(worlds).Problems);
    }
}
