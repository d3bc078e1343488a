using Engine.Entities;
using Engine.Graphics;
using ThornveilTileComponent;

namespace Thornveil.Tests;

public class LightTests : PictureWorld
{
    /// <summary>Air takes 0.2 of a ray's budget and stone 0.6.</summary>
    [Theory]
    [InlineData(50, 100, 0.9f, "5 4 3 4 5 5 5 5")]
    [InlineData(1, 2, 0.9f, "5 5 5 2 2 2 3 3")]
    [InlineData(50, 100, 0f, "0 0 0 0 0 0 0 0")]
    [InlineData(50, 100, -1f, "1 1 1 1 1 1 1 1")]
    public void RaysEndInTheCellThatUsesThemUpOrAtTheEdgeOfTheWorld(int i, int j, float budget, string lengths)
    {
        Put(50, 102, Stone);
        Put(54, 104, Stone);
        Put(46, 104, Stone);
        Grid[49, 100].Write(type: 63, state: 0);
        Grid[45, 100].Write(TileTypeConst.Stone, 0);

        var rays = LightRays.Cast(Grid[i, j], budget);
        Assert.Equal(lengths, string.Join(' ', rays[..].ToArray()));
    }

    [Fact]
    public void ALampShinesUntilItIsSwitchedOffAndCastsAnewWhenAWallIsBuiltBesideIt()
    {
        var torch = Put(50, 100, Torch);
        LookAt(100, 50);
        TileLightMeshComponent Light() =>
            Entities.Get<TileLightMeshComponent>(Entities.Query().All<TileLightMeshComponent>().ToList().Single());
        bool BlocksBirthAt(int j) => TileLightSpawnBlockUtil.IsSpawnAreaBlockedByTileLight(Entities, 50, j, 1.2f, 1);
        Assert.Equal((2.5f * 0.85f, 11), (Light().strength, Light().Rays[2]));
        Assert.Equal([false, true, true, false], new[] { 95, 96, 103, 104 }.Select(BlocksBirthAt));

        torch.Right.RequestChange(TileTypeConst.Stone, 0);
        Frames(6);
        Assert.Equal(9, Light().Rays[2]);

        TileManager.Instance.SetTileExtraData(torch.I, torch.J, new TileLightData { isOpen = false }.InCode());
        Frames(8);
        Assert.Equal((0, 0), (Light().strength, Light().Rays[2]));
        Assert.False(BlocksBirthAt(100));
    }

    [Fact]
    public void ATorchThatIsPutUpShinesInTheFrameInWhichItIsSeen()
    {
        LookAt(100, 50);
        var torch = Put(50, 100, Torch);
        torch.Add<ReRenderTileSignComponent>();
        FramesUntil(() => PiecesOf(torch).Count > 0);
        Assert.Equal(1, BurningLamps());
    }

    [Fact]
    public void TheHaloOfLampsIsThereUntilThePlayerSwitchesItOff()
    {
        IDrawable lamps = World.GetSystem<LampDrawSystem>();
        Assert.Equal(DrawStage.Light | DrawStage.Glow, lamps.Stages);
        SettingProxy.Instance.SaveSetting(0, 1, 1, openGlow: false);
        SettingProxy.Instance.ResetSetting();
        Assert.Equal(DrawStage.Light, lamps.Stages);
    }

    [Fact]
    public void ALampShinesThroughoutWhileItsCellComesIntoThePictureIsDrawnAnewAndLeavesIt()
    {
        var torch = Put(50, 100, Torch);
        LookAt(130, 50);
        Assert.Equal(1, BurningLamps());

        foreach (float column in (float[])[121, 118, 114, 114, 118, 121, 130])
        {
            RenderManager.Instance.CameraPlace = new(column, 50);
            torch.Add<ReRenderTileSignComponent>();
            for (int frame = 0; frame < 8; frame++)
            {
                Frames(1);
                Assert.Equal(1, BurningLamps());
            }
        }

        // Whoever leaps to it sees it shine at once.
        LookAt(200, 50);
        RenderManager.Instance.CameraPlace = new(100, 50);
        while (PiecesOf(torch).Count == 0) Frames(1);
        Assert.Equal((0, 1), (World.GetSystem<DistantLampSystem>().Fans.Count, BurningLamps()));

        LookAt(130, 50);
        TileManager.Instance.SetTileExtraData(50, 100, new TileLightData { isOpen = false }.InCode());
        Frames(2);
        Assert.Equal(0, BurningLamps());
    }

    [Theory]
    [InlineData(1, 0, 0, 0.88f, 0, 0)]
    [InlineData(0, 0, 1, 0, 0, 0.396f)]
    [InlineData(0.8f, 0.8f, 0.8f, 0.704f, 0.54912f, 0.3168f)]
    public void ColdLightsAreWarmedAndRedOnesHardly(float red, float green, float blue, float r, float g, float b) =>
        Assert.Equal(0, Vector3.Distance(new(r, g, b), TileLightCreateSystem.ApplyWarmLightColor(new(red, green, blue))), 1e-5f);

    [Theory]
    [InlineData(2.5f, 0, 0, 0, 1, 0.5f)]
    [InlineData(18.5f, 0, 1, 0, 1, 0.25f)]
    [InlineData(12, 1, 2, 0, 0.37f, 0.35f)]
    [InlineData(0, 1, 1, 1, 0.75f, 0.15f)]
    public void TheSkysColourFollowsHourStormAndLightning(
        float hour, byte active, float storm, float flash, float red, float darkness)
    {
        var color = LightUpdateSystem.SkyColorAt(hour, new(active, storm, new(0.37f, 0.42f, 0.43f), 0.35f, flash));
        Assert.Equal(0, Vector2.Distance(new(red, darkness), new(color.R, color.A)), 1e-5f);
    }

    [Fact]
    public void LavaLightsTheRockOnAllItsSides()
    {
        for (int i = 49; i <= 53; i++)
            for (int j = 99; j <= 103; j++)
                if (i is 49 or 53 || j is 99 or 103) Put(i, j, Stone);
                else Grid[i, j].WriteLiquids(0, byte.MaxValue);

        LookAt(100, 50);

        Assert.Equal(8, World.GetSystem<LavaLightRenderSystem>().Fans.Count);
    }

    [Fact]
    public void TheGlowFollowsLavaThatComesAndGoesWhileTheCameraStandsStill()
    {
        foreach (int j in (int[])[90, 100])
            foreach (var cell in Grid.Box(49, j - 1, 2, 3).Except([Grid[50, j]])) Put(cell.I, cell.J, Stone);
        Grid[50, 90].WriteLiquids(0, byte.MaxValue);
        LookAt(100, 50);
        var fans = World.GetSystem<LavaLightRenderSystem>().Fans;

        foreach (var (poured, lights) in ((byte, int)[])[(0, 1), (byte.MaxValue, 2), (0, 1)])
        {
            Grid[50, 100].WriteLiquids(0, poured);
            Frames(2);
            Assert.Equal(lights, fans.Count);
        }
    }

    [Fact]
    public void DaylightComesThroughOpenWallsAndIsRedoneOnlyWhenSomethingChanges()
    {
        foreach (var cell in Grid.Box(0, 0, 128, 256)) cell.WriteWall(WallTypeConst.NatureStone);
        Grid[55, 100].WriteWall(WallTypeConst.Glass);
        LookAt(100.2f, 50.7f);
        var daylight = World.GetSystem<WallLightRenderSystem>();
        Assert.Equal(new CellWindow(37, 65, 78, 122), daylight.Window);
        Assert.Equal((1, 55), (daylight.Fans.Count, daylight.Horizon));

        int revision = daylight.Revision;
        LookAt(100.4f, 50.7f);
        Assert.Equal(revision, daylight.Revision);

        Grid[45, 90].RequestWallChange(WallTypeConst.Empty, 0);
        Frames(5);
        Assert.Equal((2, 45), (daylight.Fans.Count, daylight.Horizon));
    }

    [Fact]
    public void LightAndSkyChangeTogetherWithThePicture()
    {
        foreach (var cell in Grid.Box(0, 0, 128, 256)) cell.WriteWall(WallTypeConst.NatureStone);
        var hole = Grid[45, 90];
        hole.WriteWall(WallTypeConst.Empty);
        LookAt(100, 50);
        var daylight = World.GetSystem<WallLightRenderSystem>();

        foreach (var type in (short[])[TileTypeConst.Stone, TileTypeConst.Empty])
        {
            hole.RequestChange(type, 0);
            for (int frame = 0; frame < 6; frame++)
            {
                Frames(1);
                Assert.Equal(PictureOf(hole).IsNone ? (45, 0) : (daylight.Window.MaxI, 1), (daylight.Horizon, daylight.Solid.Count));
            }
        }

        hole.RequestChange(TileTypeConst.Stone, 0);
        for (int column = 101; column < 107; column++)
        {
            LookAt(column, 50, frames: 1);
            Assert.Equal(PictureOf(hole).IsNone ? 45 : daylight.Window.MaxI, daylight.Horizon);
        }

        hole.RequestChange(TileTypeConst.TriggerBlock, 1);
        Frames(6);
        hole.RequestChange(TileTypeConst.Empty, 0);
        for (int frame = 0; frame < 6; frame++)
        {
            Frames(1);
            Assert.Equal(45, daylight.Horizon);
        }
    }

    int BurningLamps() => World.GetSystem<DistantLampSystem>().Fans.Count
        + Entities.Query().All<TileLightMeshComponent>().ToList()
            .Count(light => Entities.Get<TileLightMeshComponent>(light).strength > 0);
}
