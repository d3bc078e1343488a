using Engine.Entities;
using Engine.Time;
using ThornveilCreatureComponent;
using ThornveilFortressGuardianSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using ThornveilWeather;

namespace Thornveil.Scenarios;

/// <summary>What the monkey has met, so that a run without a failure says what it has tried.</summary>
sealed class MonkeyDiary
{
    readonly SortedSet<string> panels = [];
    readonly HashSet<int> creatures = [], spells = [];
    double seconds, riding, storm, guardian, dead;
    float lastMana;

    public void Note()
    {
        var entities = Cast.Entities;
        var player = Cast.Find("player");
        panels.UnionWith(MonkeyChecks.OpenPanels());
        foreach (var creature in entities.Query().All<CreatureUnitComponent>())
            creatures.Add(entities.Get<UnitKindComponent>(creature).kind);

        var vitals = entities.GetOrDefault<PlayerInfomationComponent>(player);
        if (vitals.mp < lastMana && vitals.hp > 0 && ItemProxy.Instance.ItemSelectItem is ItemMagicModel spell)
            spells.Add(spell.ItemId);
        lastMana = vitals.mp;

        seconds += Clock.Delta;
        if (Riding.MountOf(player) is not null) riding += Clock.Delta;
        if (WeatherApi.Weather.State.IsActive) storm += Clock.Delta;
        if (entities.Has<UnitDieComponent>(player)) dead += Clock.Delta;
        if (World.Default!.GetSystem<FortressGuardianSystem>().TryGetEncounterSnapshot(out _, out bool isFought) && isFought)
            guardian += Clock.Delta;
    }

    public override string ToString() =>
        $"monkey: {seconds:0} s played ({riding:0} riding, {storm:0} in storms, {guardian:0} at the guardian, {dead:0} dead), " +
        $"{creatures.Count} kinds of creature, {spells.Count} spells, at {MonkeyGround.Feet} in frame {Clock.Frame}\n" +
        $"  {string.Join(" ", panels)}";
}
