using Engine.Physics;
using Engine.Time;

namespace ThornveilUnitSystem;

/// <summary>Gives a view to each unit that comes into the camera's window, and takes it back from each that leaves.</summary>
[In<UnitLifeGroup>, After<UnitInitedSystem>]
public sealed class UnitRenderGameObjectSystem : EntitySystem
{
    [Gate] readonly Query cameras = CellWindow.Cameras();
    [Gate]
    readonly Query units = new Query().All<UnitInitedComponent, UnitHaveGameObject, Position, Collider>()
        .None<UnitDestroyComponent>();

    /// <summary>How many views the last update handed out. The loading panel waits until that has died down.</summary>
    public int PendingVisibleCreationCount { get; private set; }

    public float LastGameObjectCreateRealtime { get; private set; } = float.NegativeInfinity;

    protected override void OnUpdate()
    {
        PendingVisibleCreationCount = 0;
        if (CellWindow.Around(cameras, Entities) is not { Area: var window }) return;

        foreach (var unit in units)
        {
            bool isSeen = window.Overlaps(Entities.UnitBox(unit)) || Entities.Has<MapEntityPersistentComponent>(unit);
            if (isSeen == Entities.Has<UnitFollowByGameObject>(unit)) continue;

            Entities.Mark<UnitFollowByGameObject>(unit, isSeen);
            if (isSeen) Show(unit);
            else UnitManager.Instance.RemoveGameObject(Entities.Get<UnitIDComponent>(unit).id);
        }
    }

    void Show(Entity unit)
    {
        var type = Entities.Get<UnitTypeComponent>(unit).type;
        var kind = Entities.Get<UnitKindComponent>(unit).kind;
        UnitManager.Instance.AddGameObject(Entities.Get<UnitIDComponent>(unit).id, type, kind)?.Active = true;
        PendingVisibleCreationCount++;
        LastGameObjectCreateRealtime = (float)Clock.Real;
    }
}
