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

    static void Leave()
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        FramesUntil(() => Facade.Instance.HasProxies);
    }
}
