namespace Thornveil.Tests;

public class MapTests() : GameFixture(height: 64, width: 200)
{
    static readonly MiniMapSystem.Color Water = new(0, 162, 232);

    MiniMapSystem Map => World.GetSystem<MiniMapSystem>();

    void Begin()
    {
        EnterEmptyWorld();
        MiniMapSystem.ResetColors();
    }

    static List<MapMarker> Markers()
    {
        var markers = new List<MapMarker>();
        MapMarkerManager.CollectAllMarkers(new(0, 0, Grid.Width, Grid.Height), markers);
        return markers;
    }

    static void Put(int i, int j, short type) => Grid.Types[Grid[i, j].Index].type = type;

    [Theory]
    [InlineData(10, 5, 0, 0)]
    [InlineData(100.5f, 30.5f, 33, 8)]
    [InlineData(199, 63, 65, 19)]
    public void TheWindowStaysInTheWorldAndOnlyWhatIsNearIsRemembered(float x, float y, int left, int bottom)
    {
        Begin();
        Map.LookAround(new(x, y));
        Assert.Equal(new(left, bottom, 135, 45), Map.Window);
        Assert.All(Grid.Box(bottom, left, 45, 135), cell =>
            Assert.Equal(Vector2.Distance(cell.Corner, new(x, y)) <= 30, MiniMapSystem.IsTileExplored(cell)));
    }

    [Fact]
    public void ABlockShowsThroughWaterAndASignDoesNot()
    {
        Begin();
        Put(5, 5, 1);
        Put(5, 6, 1);
        Put(5, 7, TileTypeConst.Sign);
        foreach (var cell in Grid.Box(5, 6, 1, 3)) cell.Add(new ThornveilTileComponent.LiquidWaterComponent { volume = 9 });
        Map.LookAround(new(5, 5));
        var row = MiniMapSystem.oldWorldColorArray.AsSpan(Grid[5, 5].Index, 4).ToArray();
        Assert.Equal([row[0], row[0], Water, Water], row);
        Assert.DoesNotContain(row[0], new[] { Water, MapPalette.Default });
    }

    [Fact]
    public void MarkersAreThoseOfThisWorldThatWereExploredWithOneForEachCluster()
    {
        Begin();
        CurrentWorld.Instance.ResetSpawnPoints(5, 5);
        MiniMapSystem.RecordDeath(8, 8);
        foreach (int j in new[] { 10, 13, 17, 150 }) Put(5, j, TileTypeConst.Sign);
        Map.LookAround(new(5, 5));
        Assert.Equal(
            [("出生点", 5), ("死亡点", 8), ("路标", 10), ("路标", 17)],
            Markers().Select(marker => (marker.Kind.Label, (int)marker.Position.X)));

        Begin();
        Map.LookAround(new(5, 5));
        Assert.Equal([MapMarkerKind.Spawn], Markers().Select(marker => marker.Kind));
    }
}

public class SmallWorldMapTests() : GameFixture(height: 32, width: 64)
{
    [Fact]
    public void AWorldThatIsSmallerThanTheMinimapLiesInItsMiddleAndFillsTheWorldMap()
    {
        EnterEmptyWorld();
        MiniMapSystem.ResetColors();
        var map = World.GetSystem<MiniMapSystem>();
        map.LookAround(new(63, 31));
        Assert.Equal(0, Vector2.Distance(new(32, 16), map.Window.Center), tolerance: 1.0);
        Assert.Equal((true, false), (MiniMapSystem.IsTileExplored(Grid[31, 63]), MiniMapSystem.IsTileExplored(Grid[31, 0])));

        Views.ShowView<PanelMiniMap>();
        Seconds(1);
        var picture = Views.GetView<PanelMiniMap>()!.skin.GetInChildren<Engine.Interface.TextureImage>()!;
        Assert.Equal((new(64, 32), new(64, 32)), (picture.Texture!.Size, picture.Box.Size));
    }
}
