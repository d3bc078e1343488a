using Engine.Scene;

namespace ThornveilPlayerSystem;

/// <summary>Bubbles over the head of the local player show his air while he dives.</summary>
[In<PresentationGroup>]
public sealed class PlayerOxygenBarSystem : EntitySystem
{
    const string Pool = "oxygenBar", Template = "UI/creatureOxygenBar";

    [Gate] readonly Query diving = LocalPlayer.DeadOrAlive().All<OxygenCpt>();

    SceneObject? bar;

    protected override void OnUpdate()
    {
        if (!diving.TryFirst(out var player) || UnitManager.Instance.GetGameObject(player) is not { } view) return;
        if (!bar.Alive()) bar = PoolCtrl.Instance.Take(Pool) ?? ResFacade.Instantiate(Template)!;
        if (bar.Parent != view)
        {
            bar.SetParent(view);
            bar.Active = true;
        }
        bar.LocalPosition = new(0, Entities.FigureSize(player).Y, 0);

        var oxygen = Entities.Get<OxygenCpt>(player);
        bar.Get<UICreatureOxygen>()!.Oxygen = oxygen.value / oxygen.maxValue;
    }

    protected override void OnStopRunning()
    {
        if (bar.Alive()) PoolCtrl.Instance.Push(Pool, bar);
        bar = null;
    }
}
