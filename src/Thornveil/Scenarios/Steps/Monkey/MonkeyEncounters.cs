using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilFortressGuardianSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using ThornveilWeather;

namespace Thornveil.Scenarios;

/// <summary>Whom and what the monkey meets: left to chance, most of it would never come his way.</summary>
static class MonkeyEncounters
{
    const int MaxVisitors = 6, VisitorsRange = 8, Crowd = 300;

    static readonly int[] Mounts =
    [
        CreatureIDConst.ALPACA, CreatureIDConst.BROWNALPACA, CreatureIDConst.ICE_ALPACA, CreatureIDConst.LAVA_ALPACA,
        CreatureIDConst.STONE_ALPACA, CreatureIDConst.FLY_ALPACA,
    ];

    static ConfigManager Tables => ConfigManager.Instance;

    public static void Arrange(Random chance)
    {
        if (UnitManager.Instance.Units.Count > Crowd) RemoveWhatStaysForGood();
        World.Default!.GetSystem<NatureCreateAnalysisSystem>().Enabled = true;
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = (byte)chance.Next(1, 5) };
        if (chance.Next(8) == 0) WakeTheGuardian();
        if (chance.Next(3) == 0) ChangeTheWeather(chance);
        if (chance.Next(6) == 0) GuideSys.Instance.MainStep = chance.Next(GuideStep.MAIN_GUIDE_FINISHED + 1);
        if (chance.Next(2) == 0) Bring(chance.Pick(Mounts), MonkeyGround.Feet, ItemIDConst.ITEM_ID_LEATHER_SADDLE);

        int[] kinds = [.. Tables.CreatureDataMap.Select(row => row.Id).Where(id => id != CreatureIDConst.FORTRESS_GUARDIAN)];
        for (int visitors = chance.Next(MaxVisitors + 1); visitors > 0; visitors--)
        {
            var offset = new Vector2(chance.Next(-VisitorsRange, VisitorsRange), 1);
            var cell = TileManager.Instance.Grid.At(MonkeyGround.Feet + offset);
            if (cell.Exists) Bring(chance.Pick(kinds), cell.Center);
        }
    }

    /// <summary>Creatures that he has brought, hurt or given a nest, and belongings for which no tombstone had space.</summary>
    public static void RemoveWhatStaysForGood()
    {
        var lasting = Actors.Entities.Query().Any<CreatureUnitComponent, MapEntityPersistentComponent>();
        foreach (var unit in lasting.None<FortressGuardianComponent>().ToList()) Actors.Entities.Add<UnitDestroyComponent>(unit);
    }

    /// <summary>In the first slot and chosen, with the mana and whatever else it takes.</summary>
    public static void HandASpell(MagicData spell, Random chance)
    {
        if (!Actors.Entities.Has<PlayerInfomationComponent>(Actors.Find("player"))) return;
        ref var vitals = ref Actors.Entities.Get<PlayerInfomationComponent>(Actors.Find("player"));
        vitals.mp = vitals.mpMax;
        ItemProxy.Instance.SetItem(0, ItemProxy.CreateItem(spell.Id, chance.Pick([1, 5])));
        ItemProxy.Instance.ActivateInventoryItem(0);
        if (spell.Kind == MagicKinkConst.SummonUndead) MonkeyGround.StrewSkulls();
    }

    static void Bring(int creatureId, Vector2 place, int saddleId = 0) => UnitManager.Instance.CreateLocalCreature(
        place, CreatureBlob.Write(Tables.CreatureDataMap[creatureId].Hp, saddleId: saddleId),
        (short)UnitManager.GetUnitKind(creatureId));

    static void ChangeTheWeather(Random chance)
    {
        if (!WeatherApi.TryStop()) StormStep.TurnTo(chance.Next(600));
    }

    static void WakeTheGuardian()
    {
        var guardians = World.Default!.GetSystem<FortressGuardianSystem>();
        if (!guardians.TryGetEncounterSnapshot(out uint id, out _)) return;
        var place = Actors.Entities.Get<Position>(UnitManager.Instance.GetEntity(id)).XY;

        // At the edge of the world it stands half outside, where no player gets.
        place.X = Math.Clamp(place.X, 1, TileManager.Instance.Grid.Width - 1);
        Actors.Entities.PlaceUnit(Actors.Find("player"), place);
        guardians.TryActivateLocalPlayer(id);
    }
}
