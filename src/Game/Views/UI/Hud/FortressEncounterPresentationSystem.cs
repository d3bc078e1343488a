using Engine.Interface;
using Engine.Scene;
using ThornveilAudioSystem;

namespace ThornveilCreatureSystem;

/// <summary>While the guardian is being fought, its health stands at the top of the screen and its music plays.</summary>
[In<PresentationGroup>]
public sealed class FortressEncounterPresentationSystem : EntitySystem
{
    const string Skin = "UI/Fortress Guardian Boss UI";

    [Gate] readonly Query encounters = new Query().All<FortressEncounterComponent>();

    SceneObject? uiRoot;
    bool encounterActive;
    (float Hp, float HpMax) shown;

    public bool ShowsHealth => uiRoot.Alive();

    protected override void OnUpdate()
    {
        var encounter = encounters.TryFirst(out var entity) ? Entities.Get<FortressEncounterComponent>(entity) : default;
        var boss = UnitManager.Current?.GetEntity(encounter.bossUnitId);
        ApplyEncounter(encounter.active && boss is not null);
        if (!uiRoot.Alive()) return;

        // Outside the HUD the picture of the world covers it. A guest may join a fight before he has a HUD.
        var views = Facade.Instance.ViewCore;
        var host = views.GetView<SceneMain>()?.Object ?? views.UIRoot;
        if (uiRoot.Parent != host) HangOn(uiRoot, host);
        if (Entities.TryGet(boss!.Value, out CreatureInfomationComponent vitals)) SetHp(vitals.hp, vitals.hpMax);
    }

    protected override void OnStopRunning() => ApplyEncounter(false);

    static void HangOn(SceneObject bar, SceneObject host)
    {
        bar.SetParent(host);
        Debug.Log($"[FortressGuardianUI] host={host.Name}, "
            + $"layer={bar.Layer}, sorting={host.Children.Count}, rect={bar.Box().Size}");
    }

    void ApplyEncounter(bool active)
    {
        if (active == encounterActive) return;
        encounterActive = active;
        World.GetSystem<BGMUpdateSystem>().SetFortressBossMusic(active);

        if (uiRoot.Alive()) uiRoot.Destroy();
        uiRoot = active ? ResFacade.Instantiate(Skin) : null;
        shown = (float.NaN, float.NaN);
    }

    void SetHp(float hp, float hpMax)
    {
        if (shown == (hp, hpMax) || uiRoot is null) return;
        shown = (hp, hpMax);
        uiRoot.Find("Panel/Bar/Fill")!.Box().AnchorMax = new(hpMax > 0 ? Scalar.Clamp01(hp / hpMax) : 0, 1);
        uiRoot.Find("Panel/Bar/HpText")!.Get<Label>()!.Text = $"{MathF.Ceiling(hp)} / {MathF.Ceiling(hpMax)}";
    }
}
