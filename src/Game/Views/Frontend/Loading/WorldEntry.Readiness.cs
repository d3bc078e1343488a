using Engine.Scene;
using Engine.Time;
using ThornveilUnitSystem;

namespace Thornveil;

// When the first picture of a world is whole: nothing is being made any more that would make the first steps stutter.
public sealed partial class WorldEntry
{
    public const float UnitWorkQuietSeconds = 0.75f;

    public static bool IsInitialWorldPresentationReady =>
        World.Default is { } world && UnitManager.Current is { } units
        && units.PendingRecords.Count == 0
        && world.GetSystem<UnitRenderGameObjectSystem>() is { PendingVisibleCreationCount: 0 } views
        && Clock.Real - Math.Max(units.LastUnitPrefabLoadRealtime, views.LastGameObjectCreateRealtime) >= UnitWorkQuietSeconds
        && world.Entities.Has<UnitInitedComponent>(units.GetLocalPlayer())
        && units.GetLocalPlayerGo().Alive()
        && !HasPendingComponent<AddRenderTileSignComponent>(world)
        && !HasPendingComponent<AddRenderWallSignComponent>(world)
        && !HasPendingComponent<AddRenderTileGameObject>(world);

    static bool HasPendingComponent<TRequest>(World world) where TRequest : struct, IComponent =>
        world.Entities.Store<TRequest>().Count > 0;
}
