using ThornveilTileComponent;

namespace Thornveil.Tests;

public sealed class SavedTilesTests : WorldFixture
{
    const int Row = 500, FirstColumn = 20;

    [Fact]
    public void FourCabinetsSideBySideKeepTheirOwnContentsThroughSaveAndRepair()
    {
        int[] columns = [.. Enumerable.Range(0, 4).Select(k => FirstColumn + 2 * k)];
        foreach (int j in columns) Tiles.PlaceTile(Row, j, TileWorld.Cabinet, force: true);
        Frames(8);

        // The contents are still waiting to be applied when the save reads them.
        World.GetSystem<ThornveilTileSystem.TileExtraDataChangeSystem>().Enabled = false;
        foreach (int j in columns) Tiles.SetTileExtraData(Row, j, Bricks(count: j));
        Save();
        Assert.True(Grid[Row, FirstColumn].Has<TileExtraDataChangeComponent>());
        Reenter();

        Tiles.RepairCrossTileLinksAround(Row, FirstColumn + 5);
        Assert.All(columns, j => Assert.Equal(Bricks(count: j), Grid[Row + 1, j + 1].ExtraData));
    }

    static byte[] Bricks(int count)
    {
        var contents = new TileChestData();
        contents.AddItem(Brick, count, index: 0);
        return contents.InCode();
    }
}
