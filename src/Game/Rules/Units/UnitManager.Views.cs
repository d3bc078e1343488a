using Engine.Scene;

namespace Thornveil;

// The scene objects that show units. They come out of pools, one for each template, and go back there.
public sealed partial class UnitManager
{
    readonly Dictionary<uint, (SceneObject View, int PrefabIndex)> unitGoDic = [];

    public IUnitViewPool? ViewPool { get; init; }

    public int ViewCount => unitGoDic.Count;

    public SceneObject? GetGameObject(uint unitId) => unitGoDic.GetValueOrDefault(unitId).View;

    public SceneObject? GetGameObject(Entity entity) => GetGameObject(entityMgr.GetOrDefault<UnitIDComponent>(entity).id);

    public SceneObject? GetLocalPlayerGo() => GetGameObject(GetLocalPlayer());

    public IPlayerView? GetLocalPlayerView() => GetLocalPlayerGo()?.Get<IPlayerView>();

    /// <summary>
    /// For a unit that has none. The view comes dressed and in place, but inactive; null when it has no template.
    /// </summary>
    public SceneObject? AddGameObject(uint unitId, int type, int kind)
    {
        int index = GetUnitPrefabIndex(type, kind);
        if (ViewPool?.Take(index, GetEntity(unitId)) is not { } view) return null;

        if (Developer.IsOn) view.Name = $"unit_0_{unitId}";
        unitGoDic[unitId] = (view, index);
        return view;
    }

    public void RemoveGameObject(uint unitId)
    {
        if (unitGoDic.Remove(unitId, out var shown) && shown.View.Alive()) ViewPool?.Return(shown.PrefabIndex, shown.View);
    }

    /// <summary>Puts one view of the template into its pool, so that the first unit to be seen need not wait for it.</summary>
    public void PrewarmUnitGameObject(int prefabIndex)
    {
        bool hasView = GetUnitType(prefabIndex) switch
        {
            UnitType.PLAYER => ConfigManager.Instance.PlayerData.HaveGameObject,
            UnitType.CREATURE => ConfigManager.Instance.CreatureDataMap[prefabIndex].HaveGameObject,
            var type => type == UnitType.ITEM,
        };
        if (hasView) ViewPool?.Reserve(prefabIndex, count: 1, taken: 0);
    }

    /// <summary>
    /// Every unit has a view or one waits for it, so that running into a herd costs no frame anything. Its kind is counted
    /// when a unit comes or goes.
    /// </summary>
    void ReserveViews(Entity ofItsKind)
    {
        if (ViewPool is null || !entityMgr.Has<UnitHaveGameObject>(ofItsKind)) return;
        int index = PrefabIndexOf(ofItsKind), alike = 0, shown = 0;
        foreach (var (unitId, unit) in unitEntityDic)
        {
            if (PrefabIndexOf(unit) != index) continue;
            alike++;
            if (unitGoDic.ContainsKey(unitId)) shown++;
        }
        ViewPool.Reserve(index, alike, shown);
        unitGoDic.EnsureCapacity(unitEntityDic.Count);
    }

    int PrefabIndexOf(Entity unit) => GetUnitPrefabIndex(
        entityMgr.GetOrDefault<UnitTypeComponent>(unit).type, entityMgr.GetOrDefault<UnitKindComponent>(unit).kind);

    void DestroyView(uint unitId)
    {
        if (!unitGoDic.Remove(unitId, out var shown) || !shown.View.Alive()) return;

        // In the rest of this frame its clips would still call on managers that may be gone by then.
        shown.View.Active = false;
        shown.View.Destroy();
    }
}
