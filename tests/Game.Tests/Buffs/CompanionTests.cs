using Engine.Entities;
using Engine.Hosting;
using Engine.Interface;
using ThornveilAudioSystem;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>Suits, companions, the stable and the guardian's bar.</summary>
public class CompanionTests : PlayerAtTheControls
{
    List<Entity> Companions => Entities.Query().All<UnitOwnerComponent>().ToList();

    void Wear(BuffId suit) => World.GetSystem<BuffCreateSystem>().AddBuffToUnit(Player, (uint)suit, 1, -1);

    static void Wait(float seconds)
    {
        for (int step = 0; step < seconds * 4; step++) App.Step(0.25);
    }

    [Fact]
    public void SuitsCallTheirCompanionsByTheClockAndTakeThemAlong()
    {
        Wear(BuffId.BearSuit);
        Wear(BuffId.ScholarSuit);
        Wait(29);
        Assert.Empty(Companions);
        Wait(130);
        Assert.Equal([TREESPIRIT, TREESPIRIT, BEE, BEE, BEE], Companions.Select(Entities.UnitIndex).Order());

        Entities.PlaceUnit(Player, new(2, 10));
        Frames();
        Assert.All(Companions, companion => Assert.InRange(Entities.Get<Position>(companion).XY.X, 0, 27));

        World.GetSystem<BuffDestroySystem>().AddBuffToUnit(Player, (uint)BuffId.ScholarSuit);
        Frames(4);
        Assert.Equal([BEE, BEE, BEE], Companions.Select(Entities.UnitIndex));

        var statue = Units.CreateLocalCreature(Feet, UnitManager.GetCreatureStatueCreateInfo(2, false), 0, Player);
        Frames(3);
        Vitals.hp = 0;
        Frames(4);
        Assert.Empty(Companions);
        Assert.True(Entities.Exists(Units.GetEntity(statue)));
    }

    [Fact]
    public void CompanionsAreBornInTheRoomOfTheirWearer()
    {
        Put(12, 29, Stone, columns: 4);
        Put(10, 29, Stone, rows: 2);
        Put(10, 33, Door);
        Entities.PlaceUnit(Player, new(32.8f, 10));
        Wear(BuffId.BearSuit);
        Wear(BuffId.KitsuneSuit);
        FramesUntil(() => Companions.Count == 3, maxFrames: 62 * 60);
        var room = new Rect(30, 10, 3, 2);
        Assert.All(Companions, companion => Assert.True(room.Contains(Entities.UnitBox(companion).Center)));
    }

    [Fact]
    public void ThePlagueDoctorIsHealedEveryTenSeconds()
    {
        Vitals.hp = 50;
        Wear(BuffId.PlagueDoctorSuit);
        Wait(9.5f);
        Assert.Equal(50, Vitals.hp);
        Wait(11);
        Assert.Equal(70, Vitals.hp);
    }

    [Fact]
    public void AStabledAlpacaHealsAndStaysBetweenTheWallsUntilTheyAreDug()
    {
        Put(10, 40, ConfigManager.GetTileIdByTypeAndState(TileTypeConst.LargeDecoration, TileStateConst.Stable));
        var alpaca = Spawn(0, new(41.5f, 10.5f), CreatureBlob.Write(hp: 10, stable: (10, 40)));
        Wait(5);
        Assert.Equal(15, Entities.Get<CreatureInfomationComponent>(alpaca).hp, 0.2f);

        HashSet<int> places = [];
        for (int frame = 0; frame < 1200; frame++, App.Step(0.05))
        {
            Assert.InRange(Entities.UnitBox(alpaca).Center.X, 40.65f, 42.35f);
            places.Add((int)(10 * Entities.UnitBox(alpaca).Center.X));
        }
        Assert.InRange(places.Count, 6, 20);

        Tiles.DigTile(10, 40);
        FramesUntil(() => !Entities.Has<PrisonedInContainerComponent>(alpaca), maxFrames: 10);
    }

    [Fact]
    public void BlowsOnAStabledAlpacaDoNotWaitForItsRelease()
    {
        Put(10, 40, ConfigManager.GetTileIdByTypeAndState(TileTypeConst.LargeDecoration, TileStateConst.Stable));
        var alpaca = Spawn(0, new(41.5f, 10.5f), CreatureBlob.Write(hp: 40, stable: (10, 40)));
        Entities.Harm(alpaca, 100, DamageType.Physical, PlayerDeathCause.Normal);
        Wait(4);
        Assert.Null(World.GetSystem<CreatureHpBarSystem>().BarOf(alpaca));

        Tiles.DigTile(10, 40);
        Wait(3);
        Assert.Equal(40, Entities.GetOrDefault<CreatureInfomationComponent>(alpaca).hp);
    }

    [Fact]
    public void TheGuardiansBarAndMusicAreThereWhileTheFightLasts()
    {
        var boss = Spawn(0, new(50, 10));
        Entities.Add(boss, new CreatureInfomationComponent(hp: 1234.2f, hpMax: 5000, def: 0, atk: 0));
        uint bossId = Entities.Get<UnitIDComponent>(boss).id;
        var fight = Entities.Create(new FortressEncounterComponent { bossUnitId = bossId, active = true });
        Frames(2);
        Assert.Equal("1235 / 5000", Health());
        Assert.Equal(BGMUpdateSystem.FortressBossMusic, Music());

        Entities.Destroy(fight);
        Frames(2);
        Assert.Null(Health());
        Assert.Equal(BGMUpdateSystem.UndergroundMusic, Music());

        int Music() => World.GetSystem<BGMUpdateSystem>().ResolveBgmAudioId(Feet.Y);

        static string? Health() => Views.UIRoot.Find("Fortress Guardian Boss UI/Panel/Bar/HpText")?.Get<Label>()!.Text;
    }
}
