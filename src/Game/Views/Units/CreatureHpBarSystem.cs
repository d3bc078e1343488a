using Engine.Scene;

namespace ThornveilCreatureSystem;

/// <summary>
/// A creature that is hit shows its name and health for three seconds. The hits are noticed just before the controllers take
/// them, and the bar runs in the next frame from the health before to the health after.
/// </summary>
[In<CreatureGroup>, After<CreatureAIGroup>, Before<CreatureControlGroup>]
public sealed class CreatureHpBarSystem : EntitySystem
{
    const string Pool = "hpBar", Template = "UI/creatureHpBar";
    const float SecondsShown = 3, OverTheHead = 0.35f;

    readonly Query shown = new Query().All<CreatureInfomationComponent, UnitBeAttackBufferData, UnitFollowByGameObject>()
        .None<UnitDisappearComponent, UnitDestroyComponent, FortressGuardianComponent, BuffPetrificationCpt>();

    readonly List<(Entity Creature, float HpBefore)> noticed = [];
    readonly Dictionary<Entity, (SceneObject Bar, double Until)> bars = [];

    public UICreatureHp? BarOf(Entity creature) => bars.GetValueOrDefault(creature).Bar?.Get<UICreatureHp>();

    public void ClearAllHpBars()
    {
        foreach (var (creature, (bar, _)) in bars)
        {
            if (bar.Alive()) bar.Destroy();
            else Debug.Log($"[CreatureHpBar] ClearAll 发现已销毁血条残留 unitId={IdOf(creature)}");
        }

        PoolCtrl.Instance.Clear(Pool);
        bars.Clear();
        noticed.Clear();
    }

    protected override void OnCreate()
    {
        UnitManager.Clearing += ClearAllHpBars;
        UnitManager.Registered += Reserve;
    }

    protected override void OnDestroy()
    {
        UnitManager.Clearing -= ClearAllHpBars;
        UnitManager.Registered -= Reserve;
    }

    protected override void OnUpdate()
    {
        foreach (var (creature, (bar, until)) in bars)
        {
            bool stays = Time.Elapsed < until && shown.Matches(creature) && bar.Alive()
                && bar.Parent == UnitManager.Instance.GetGameObject(creature);
            if (stays) continue;
            if (!PoolCtrl.Instance.Push(Pool, bar) && shown.Matches(creature)) ReportLost(creature, bar);
            bars.Remove(creature);
        }

        foreach (var (creature, hpBefore) in noticed)
            if (shown.Matches(creature)) Show(creature, hpBefore);

        noticed.Clear();
        foreach (var creature in shown)
        {
            if (Entities.GetList<UnitBeAttackBufferData>(creature).Count > 0)
                noticed.Add((creature, Entities.Get<CreatureInfomationComponent>(creature).hp));
            else if (Entities.TryGet(creature, out UnitHpBarCreateComponent before)) noticed.Add((creature, before.hp));
            Entities.Remove<UnitHpBarCreateComponent>(creature);
        }
    }

    /// <summary>A bar for each creature: one fireball may hit them all.</summary>
    void Reserve()
    {
        int creatures = Entities.Store<CreatureUnitComponent>().Count;
        PoolCtrl.Instance.Reserve(Pool, creatures, taken: bars.Count, CreateBar);
        bars.EnsureCapacity(creatures);
        noticed.EnsureCapacity(creatures);
    }

    /// <summary>It is played once, so that its timeline finds its nodes.</summary>
    static SceneObject? CreateBar()
    {
        var bar = ResFacade.Instantiate(Template);
        bar?.Get<UICreatureHp>()!.SetValue(1, 1);
        return bar;
    }

    void Show(Entity creature, float hpBefore)
    {
        float hp = Entities.Get<CreatureInfomationComponent>(creature).hp;
        if (hp <= 0 || UnitManager.Instance.GetGameObject(creature) is not { } view) return;

        var row = RowOf(creature);
        var bar = bars.GetValueOrDefault(creature).Bar ?? PoolCtrl.Instance.Take(Pool) ?? CreateBar();
        if (bar is null)
        {
            Debug.LogError($"[CreatureHpBar] 创建血条失败 unitId={IdOf(creature)} name={row.Name}");
            return;
        }

        bars[creature] = (bar, Time.Elapsed + SecondsShown);
        bar.SetParent(view);
        bar.LocalPosition = new(0, Entities.UnitBox(creature).Height + OverTheHead, 0);
        bar.Active = true;

        var widget = bar.Get<UICreatureHp>()!;
        widget.CreatureName = row.Name;
        widget.SetValue(hpBefore / row.Hp, hp / row.Hp);
    }

    void ReportLost(Entity creature, SceneObject bar)
    {
        string shownName = bar.Get<UICreatureHp>()?.CreatureName ?? "(null)";
        string name = RowOf(creature).Name;
        Debug.LogError($"[CreatureHpBar] 命中已销毁血条缓存 unitId={IdOf(creature)} 旧缓存名={shownName} 当前生物={name}，将重建");
    }

    CreatureData RowOf(Entity creature) => ConfigManager.Instance.CreatureDataMap[Entities.UnitIndex(creature)];

    uint IdOf(Entity creature) => Entities.GetOrDefault<UnitIDComponent>(creature).id;
}
