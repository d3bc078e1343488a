using Engine.Scene;
using static Thornveil.UnitManager;

namespace Thornveil;

/// <summary>Makes the scene objects that show units, and keeps the idle ones in a pool for each template.</summary>
public sealed class UnitViewPool : IUnitViewPool
{
    readonly Dictionary<int, string> poolNames = [];

    public SceneObject? Take(int prefabIndex, Entity unit)
    {
        if (TakeView(prefabIndex) is not { } view) return null;
        var follower = view.Get<ComponentFollowEntity>()!;
        follower.Entity = unit;
        follower.Appear();
        return view;
    }

    public void Return(int prefabIndex, SceneObject view)
    {
        view.Get<ComponentFollowEntity>()!.Entity = Entity.None;
        PoolCtrl.Instance.Push(PoolOf(prefabIndex), view);
    }

    public void Reserve(int prefabIndex, int count, int taken) =>
        PoolCtrl.Instance.Reserve(PoolOf(prefabIndex), count, taken, () => CreateGameObject(prefabIndex));

    /// <summary>A fresh copy of a view template, which follows nobody.</summary>
    public static SceneObject? InstantiateView(int prefabIndex) =>
        AssetManager.Instance.GetAsset<SceneObject>(UnitFigureTemplates.Folder + TemplateName(prefabIndex))?.Instantiate();

    string PoolOf(int prefabIndex) =>
        poolNames.GetValueOrDefault(prefabIndex) ?? (poolNames[prefabIndex] = $"GameObject/{TemplateName(prefabIndex)}");

    SceneObject? TakeView(int prefabIndex) => PoolCtrl.Instance.Take(PoolOf(prefabIndex)) ?? CreateGameObject(prefabIndex);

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

        // Whatever dressing it has to look up is looked up now.
        view.Get<CreatureSurfaceController>()?.Dress(World.Default!.Entities, Entity.None);
        return view;
    }
}

public static class UnitViewLookups
{
    public static PlayerSurfaceController? GetLocalPlayerSurfaceController(this UnitManager units) =>
        units.GetLocalPlayerGo()?.Get<PlayerSurfaceController>();
}
