using Engine.Scene;

namespace Thornveil;

// The scene objects that show units. They come out of pools, one for each template, and go back there.
public sealed partial class UnitManager
{
    readonly Dictionary<uint, (SceneObject View, int PrefabIndex)> unitGoDic = [];
    readonly HashSet<int> prewarmedUnitGameObjectPrefabs = [];

    public int ViewCount => unitGoDic.Count;

    public SceneObject? GetGameObject(uint unitId) => unitGoDic.GetValueOrDefault(unitId).View;

    public SceneObject? GetGameObject(Entity entity) => GetGameObject(entityMgr.GetOrDefault<UnitIDComponent>(entity).id);

    public SceneObject? GetLocalPlayerGo() => GetGameObject(GetLocalPlayer());

    public PlayerSurfaceController? GetLocalPlayerSurfaceController() => GetLocalPlayerGo()?.Get<PlayerSurfaceController>();

    /// <summary>
    /// For a unit that has none. The view comes dressed and in place, but inactive; null when it has no template.
    /// </summary>
    public SceneObject? AddGameObject(uint unitId, int type, int kind)
    {
        int index = GetUnitPrefabIndex(type, kind);
        if (TakeView(index) is not { } view) return null;

        view.Name = $"unit_0_{unitId}";
        var follower = view.Get<ComponentFollowEntity>()!;
        follower.Entity = GetEntity(unitId);
        follower.UpdatePos();
        follower.ResetAnima();
        unitGoDic[unitId] = (view, index);
        return view;
    }

    public void RemoveGameObject(uint unitId)
    {
        if (!unitGoDic.Remove(unitId, out var shown) || !shown.View.Alive()) return;
        shown.View.Get<ComponentFollowEntity>()!.Entity = Entity.None;
        PoolCtrl.Instance.Push(PoolOf(shown.PrefabIndex), shown.View);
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
        if (hasView && prewarmedUnitGameObjectPrefabs.Add(prefabIndex))
            PoolCtrl.Instance.Push(PoolOf(prefabIndex), TakeView(prefabIndex));
    }

    /// <summary>A fresh copy of a view template, which follows nobody.</summary>
    public static SceneObject? InstantiateView(int prefabIndex) =>
        AssetManager.Instance.GetAsset<SceneObject>(UnitFigureTemplates.Folder + TemplateName(prefabIndex))?.Instantiate();

    static string PoolOf(int prefabIndex) => $"GameObject/{TemplateName(prefabIndex)}";

    static SceneObject? TakeView(int prefabIndex) => PoolCtrl.Instance.Take(PoolOf(prefabIndex)) ?? CreateGameObject(prefabIndex);

    static SceneObject? CreateGameObject(int prefabIndex)
    {
        if (InstantiateView(prefabIndex) is not { } view) return null;
        view.Active = false;
        if (view.Get<ComponentFollowEntity>() is null)
            view.Add<ComponentFollowEntity>(GetUnitType(prefabIndex) switch
            {
                UnitType.PLAYER => new PlayerComponentFollowEntity(),
                UnitType.CREATURE => new CreatureComponentFollowEntity(),
                UnitType.BULLET => new BulletComponentFollowEntity(),
                _ => new ItemComponentFollowEntity(),
            });
        return view;
    }

    void DestroyView(uint unitId)
    {
        if (unitGoDic.Remove(unitId, out var shown)) shown.View.Destroy();
    }
}
