using Engine.Graphics;
using Engine.Scene;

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

/// <summary>Burns as its contents say. Nobody writes to the tile when the fire goes out, so the view watches the time.</summary>
public sealed class FurnaceSurfaceController : NormalLightSurfaceController
{
    public Sprite burning = Sprite.Missing, cold = Sprite.Missing;

    float burnsUntil;

    bool Burns => FurnaceModel.Now < burnsUntil;

    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        Switch(Burns);
    }

    public override void ChangeExtraData(byte[] info) => burnsUntil = new FurnaceModel(new(info)).BurnsUntil;

    protected override void Switch(bool on)
    {
        base.Switch(on);
        Body.Get<SpriteRenderer>()!.Sprite = on ? burning : cold;
    }

    protected override void OnUpdate() => State = Burns;
}

public sealed class BathtubSurfaceController : NormalUnlitSurfaceController
{
    public override void ShowInUse(bool isInUse) => State = isInUse;
}
