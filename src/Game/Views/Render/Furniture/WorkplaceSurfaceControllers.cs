namespace Thornveil;

public sealed class CraftingTableSurfaceController : SpineUnlitSurfaceController;

public sealed class ToiletSurfaceController : SpineUnlitSurfaceController;

/// <summary>Brews for as long as somebody stands at it.</summary>
public sealed class AlchemyTableSurfaceController : SpineLightSurfaceController
{
    public void Complete() => CompleteVfx?.Play();

    public override void ShowInUse(bool isInUse) => IsRunning = IsInteracting = isInUse;

    protected override void OnRunEnded() { }
}

/// <summary>Runs when its panel says so, and stops at the latest when the enchanter leaves.</summary>
public sealed class EnchantmentTableSurfaceController : SpineLightSurfaceController
{
    public override void ShowRunning(bool isRunning) => IsRunning = isRunning;

    public void PlayCompleteFx() => CompleteVfx?.Play();

    public override void ShowWorkDone() => PlayCompleteFx();

    public override void ShowInUse(bool isInUse)
    {
        IsInteracting = isInUse;
        if (!isInUse) IsRunning = false;
    }

    protected override void OnRunEnded() { }
}

public sealed class BathtubSurfaceController : NormalUnlitSurfaceController
{
    public override void ShowInUse(bool isInUse) => State = isInUse;
}
