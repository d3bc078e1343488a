using System.Xml.Linq;
using Engine.Entities;
using Engine.Input;
using Engine.Interface;
using Engine.Resources;
using Engine.Time;
using Thornveil.MapEditor;
using ThornveilCreatureComponent;
using ThornveilFortressGuardianSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using ThornveilWeather;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>What the monkey has met and what he has not, so that a run without a failure says what it has tried.</summary>
sealed class MonkeyCoverage
{
    readonly HashSet<string> opened = [], pressed = [];
    readonly SortedSet<string> editorScreens = [];
    readonly HashSet<int> creatures = [], spells = [], mounts = [], ridden = [];
    double world, title, editor, riding, storm, guardian, dead;
    float lastMana;

    static ConfigManager Tables => ConfigManager.Instance;

    public MagicData[] SpellsNotCast => [.. Tables.MagicDataMap.Where(spell => !spells.Contains(spell.Id))];

    public void Note()
    {
        var views = Facade.Instance.ViewCore;
        foreach (var view in views.GetPanelViews_Active()) opened.Add(view.attri.name);
        if (views.currentScene is { } current) opened.Add(current.attri.name);
        if (Mouse.WasPressed(MouseButton.Left) && Pointers.NodeAt(Mouse.Position)?.GetInParents<ViewBase>() is { } hit)
            pressed.Add(hit.attri.name);

        if (QuickStart.IsPlaying) NoteTheWorld();
        else if (views.currentScene is MapEditorBootstrap { inited: true } scene) NoteTheEditor(scene);
        else if (views.currentScene is ScenePortal) title += Clock.Delta;
    }

    public override string ToString()
    {
        var registry = Assets.Find<XDocument>(ResourcePaths.ViewRegistry)!;
        string[] views = [.. registry.Descendants("view").Select(view => view.Attribute("csName")!.Value)];
        return $"""
            monkey: {world:0} s in worlds, {title:0} s at the title, {editor:0} s in the editor
              {riding:0} s riding, {storm:0} in storms, {guardian:0} at the guardian, {dead:0} dead
              {Tally("views", views, opened)}
              opened, but never pressed: {string.Join(' ', opened.Except(pressed).Order())}
              in the editor: {string.Join(' ', editorScreens)}
              {Tally("creatures", Tables.CreatureDataMap.Select(row => row.Id), creatures)}
              {Tally("spells", Tables.MagicDataMap.Select(row => row.Id), spells)}
              {Tally("mounts", mounts, ridden)}
            """;
    }

    static string Tally<T>(string what, IEnumerable<T> all, HashSet<T> met) =>
        $"{what}: {all.Count(met.Contains)} of {all.Count()}"
        + (met.IsSupersetOf(all) ? "" : $"; not {string.Join(' ', all.Except(met))}");

    void NoteTheEditor(MapEditorBootstrap scene)
    {
        editor += Clock.Delta;
        editorScreens.UnionWith(scene.skin.Children.Where(screen => screen.Active).Select(screen => screen.Name));
    }

    void NoteTheWorld()
    {
        var entities = Actors.Entities;
        var player = Actors.Find("player");
        foreach (var creature in entities.Query().All<CreatureUnitComponent>()) creatures.Add(entities.UnitIndex(creature));
        foreach (var creature in entities.Query().All<MountableCreatureComponent>()) mounts.Add(entities.UnitIndex(creature));

        var vitals = entities.GetOrDefault<PlayerInfomationComponent>(player);
        if (vitals.mp < lastMana && vitals.hp > 0 && ItemProxy.Instance.ItemSelectItem is ItemMagicModel spell)
            spells.Add(spell.ItemId);
        lastMana = vitals.mp;

        world += Clock.Delta;
        if (Riding.MountOf(player) is { } mount)
        {
            riding += Clock.Delta;
            ridden.Add(UnitType.CREATURE + mount.mountKind);
        }
        if (WeatherApi.Weather.State.IsActive) storm += Clock.Delta;
        if (entities.Has<UnitDieComponent>(player)) dead += Clock.Delta;
        if (World.Default!.GetSystem<FortressGuardianSystem>().TryGetEncounterSnapshot(out _, out bool isFought) && isFought)
            guardian += Clock.Delta;
    }
}
