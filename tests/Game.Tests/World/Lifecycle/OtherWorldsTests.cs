using ThornveilCreatureComponent;

namespace Thornveil.Tests;

/// <summary>What happened in one world is found there again, and in no other.</summary>
public sealed class OtherWorldsTests() : WorldFixture(height: 64, width: 64)
{
    [Fact]
    public void WordsAndDeathsStayInTheirWorld()
    {
        ConsoleCtrl.Instance.Add(ConsoleCtrl.MessageType.Chat, "你好");
        MiniMapSystem.RecordDeath(8, 9);
        Save();

        Leave();
        QuickStart.NewWorld("别处", seed: 8);
        UntilPlaying();
        Assert.Empty(ConsoleCtrl.Instance.Messages);
        Assert.Null(MiniMapSystem.DeathPosition);

        Leave();
        QuickStart.EnterWorld(WorldName);
        UntilPlaying();
        Assert.Equal(new(8, 9), MiniMapSystem.DeathPosition);
    }

    [Fact]
    public void NeitherFollowsHimThroughTheGate()
    {
        ConsoleCtrl.Instance.Add(ConsoleCtrl.MessageType.Chat, "你好");
        MiniMapSystem.RecordDeath(8, 9);
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        FramesUntil(() => !QuickStart.IsPlaying);
        UntilPlaying();
        Assert.Empty(ConsoleCtrl.Instance.Messages);
        Assert.Null(MiniMapSystem.DeathPosition);
    }

    /// <summary>On an easy world a tombstone is empty, as are those that stood there before him.</summary>
    [Fact]
    public void NoGhoulEverLiesUnderAPlayersTombstone()
    {
        for (int j = 4; j < 60; j += 4)
        {
            foreach (var ground in Grid.Box(48, j, 2, 1)) Footprint.For(ground, TileIds.Obsidian).Write();
            PlayerDeathTombstoneUtil.HostApplyReportedDeathTombstone(50, (short)j, Grid[50, j].Center, []);
        }
        Frames(5);
        Save();

        Leave();
        QuickStart.EnterWorld(WorldName);
        UntilPlaying();
        for (int j = 4; j < 60; j += 4)
        {
            Assert.Equal(TileIds.TombStone, Grid[50, j].TileId);
            Tiles.DigTile(50, j);
        }
        Frames(10);
        Assert.Empty(Entities.Query().All<CreatureUnitComponent>().ToList());
    }

    static void Leave()
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        FramesUntil(() => Facade.Instance.HasProxies);
    }
}
