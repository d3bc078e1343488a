using Engine.Hosting;
using Engine.Interface;
using Thornveil.Network;
using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class DeathTests : PlayerAtTheControls
{
    public DeathTests()
    {
        CurrentWorld.Instance.ResetSpawnPoints(10, 5);
        CurrentWorld.Instance.WorldInfo = new() { difficult = 3 };
    }

    bool IsDead => Entities.Has<UnitDieComponent>(Player);

    void Die(int frames)
    {
        Vitals.hp = 0;
        Frames(frames);
        Assert.True(IsDead);
    }

    [Fact]
    public void HeWakesWithoutHisBuffsAndHisEnemiesButInHisSuit()
    {
        CurrentWorld.Instance.WorldInfo = new() { difficult = 1 };
        foreach (int frogSuit in (int[])[51000011, 52000011, 53000011]) Take(frogSuit);
        foreach (var buff in (BuffId[])[BuffId.HPMax, BuffId.SpeedSub, BuffId.Cold, BuffId.Stun, BuffId.Burn])
            World.GetSystem<BuffCreateSystem>().AddBuffToUnit(Player, (uint)buff, 1, 60);
        var enemy = Entities.Create(new CreatureTargetComponent(Player, 5));
        Entities.Add(enemy, new CreatureAIState(CreatureAIStateType.PositiveAttack));
        Entities.EnsureList<CreatureThreatData>(enemy).Add(new(Player, 5));

        Die(frames: 300);
        Frames(6);

        Assert.Equal((false, 100, 100, 5.5f), (IsDead, Vitals.hp, Vitals.hpMax, Feet.X));
        Assert.Equal([(uint)BuffId.FrogSuit], Entities.GetList<BuffComponent_Local>(Player).Select(buff => buff.id));
        Assert.Equal(1, Entities.Get<UnitMoveSpeedFactorCpt>(Player).value);
        Assert.Equal(0, Entities.Get<UnitStunCounterCpt>(Player).count);
        Assert.Empty(Entities.GetList<CreatureThreatData>(enemy));
        Assert.Equal(CreatureAIStateType.Idle, Entities.Get<CreatureAIState>(enemy).aiState);
    }

    [Fact]
    public void TheTombstoneReplacesNothingAndWithoutRoomForItHisThingsLieAbout()
    {
        Put(10, 22, Torch, columns: 21);
        Bag.PickItem(Apple, 7);
        Die(frames: 90);
        Assert.Equal(0, Bag.GetItemCount(Apple));
        var pile = Assert.Single(Entities.Query().All<ItemUnitComponent>().ToList());
        Assert.Equal(new(Apple, 7), Entities.Get<ItemUnitComponent>(pile));

        Tiles.SetTile(10, 30, 0, 0);
        Tiles.SetTile(10, 34, 0, 0);
        Frames(5);
        Assert.Equal(Grid[10, 30], PlayerDeathTombstoneUtil.FindSuitTombPos(Grid[10, 32]));
    }

    [Fact]
    public void WhoDiesOnTheWindFallsAndTheMapMarksHisGrave()
    {
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(Player, (uint)BuffId.WindBless, 1, 60);
        Entities.PlaceUnit(Player, new(20.5f, 30));
        Frames(3);
        Hold(GameAction.Right, frames: 10);

        // A fast screen has frames in which nothing moves.
        Vitals.hp = 0;
        for (int frame = 0; frame < 5; frame++) App.Step(0.001);
        Die(frames: 150);
        Assert.Equal(TileIds.TombStone, Grid.At(MiniMapSystem.DeathPosition!.Value).TileId);
    }

    [Fact]
    public void APauseNeitherLengthensHisDeathNorLiftsTheDark()
    {
        Die(frames: 240);
        float dark = Dark();
        Pause();
        Frames(1);
        Assert.Equal((true, dark), (dark > 0, Dark()));

        Frames(70);
        Assert.False(IsDead);

        static float Dark() => Views.UIRoot!.Find("DieImage")!.Box().SizeDelta.Y;
    }

    [Theory]
    [InlineData(NetRole.Hosting, "Death Revive", false)]
    [InlineData(NetRole.Joined, "GuestDeath Revive", true)]
    public void InARoomEachStageIsReportedOnceAndOnlyTheHostDecides(NetRole role, string expected, bool staysDead)
    {
        List<RoomReport> reports = [];
        NetGameManager.Role = role;
        NetGameManager.Instance = new() { WorldInitDone = role == NetRole.Joined };
        NetGameManager.Instance.Reported += reports.Add;
        Bag.PickItem(Apple, 7);

        Die(frames: 2);
        Frames(320);

        Assert.Equal(expected, string.Join(' ', reports.OfType<PlayerReport>().Select(report => report.GetType().Name)));
        Assert.Equal((staysDead, staysDead), (IsDead, Grid[10, 32].IsEmpty));
        if (reports.OfType<PlayerReport.GuestDeath>().SingleOrDefault() is { } death)
            PlayerDeathTombstoneUtil.HostApplyReportedDeathTombstone(death.TombI, death.TombJ, death.Fall.Place, death.Drops);
        Assert.Equal([(Apple, 7)], new TileChestData(Grid[10, 32].ExtraData).GetItemIdAndItemCountArray());
    }
}
