namespace Thornveil;

/// <summary>Esc takes one step back through the views, on the title screen as well as in a world.</summary>
[In<InitializationGroup>, Before<PCInput>]
public sealed class EscapeKeySystem : EntitySystem
{
    protected override void OnUpdate()
    {
        if (GameAction.Settings.WasPressed() && Facade.HasInstance && !WorldEntryWarmupGate.Active)
            Facade.Instance.ViewCore.Escape();
    }
}
