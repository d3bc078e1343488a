using Engine.Animation;
using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;
using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

// What befalls the local player shows on the whole screen.

/// <summary>The edges flash in every frame with hits. It looks at them before anything takes them.</summary>
[In<PlayerActionGroup>, After<UnitAttackCheckSystem>, Before<BreakInteractivingSystem>]
public sealed class PlayerHertSystem : EntitySystem
{
    [Gate] readonly Query players = LocalPlayer.Living().All<UnitBeAttackBufferData>();

    protected override void OnUpdate()
    {
        foreach (var player in players)
        {
            // What a guest has suffered was decided by the host, and is no hit here.
            bool isWoundedGuest = !NetGameManager.HasAuthority && Entities.Get<PlayerSpineComponent>(player).injured;
            if (isWoundedGuest || Entities.GetList<UnitBeAttackBufferData>(player).Count > 0)
                PostEffectManager.Instance?.OnHert(true);
        }
    }
}

/// <summary>Something that is seen for as long as the local player has a tag.</summary>
public abstract class ShownWhileSystem<TTag> : EntitySystem where TTag : struct, IComponent
{
    [Gate] readonly Query tagged = LocalPlayer.DeadOrAlive().All<TTag>();

    protected abstract void Show(bool isShown);

    protected sealed override void OnStartRunning() => Show(true);

    protected sealed override void OnStopRunning() => Show(false);
}

[In<PresentationGroup>]
public sealed class OverHeatScreenSystem : ShownWhileSystem<BuffBurnCpt>
{
    protected override void Show(bool isShown) => PostEffectManager.Instance?.OnOverHeat(isShown);
}

[In<PresentationGroup>]
public sealed class OverColdScreenSystem : ShownWhileSystem<BuffFrostCpt>
{
    protected override void Show(bool isShown) => PostEffectManager.Instance?.OnOverCold(isShown);
}

/// <summary>A dark band closes over the dead player, and opens when he is revived, whoever does it.</summary>
[In<PresentationGroup>]
public sealed class DieOverlaySystem : ShownWhileSystem<UnitDieComponent>
{
    const float DeadStage0Time = 2, OpeningTime = 0.5f;

    /// <summary>In heights of the canvas.</summary>
    const float GrownHeight = 30;

    protected override void Show(bool isShown)
    {
        if (!Facade.HasInstance || Facade.Instance.ViewCore.UIRoot is not { } canvas || !canvas.Alive()) return;
        var overlay = canvas.Find("DieImage")!;

        // After a pause it goes on from where it was.
        float now = overlay.Box().SizeDelta.Y, grown = canvas.Box().Size.Y * GrownHeight;
        overlay.Active = true;
        Tweens.Kill(overlay);
        var tween = isShown
            ? Tween.To(now, grown, DeadStage0Time, SetHeight).Eased(Ease.InCubic)
            : Tween.To(now, 0, OpeningTime, SetHeight);
        tween.BoundTo(overlay);

        void SetHeight(float height) => overlay.Box().SizeDelta = new(0, MathF.Round(height));
    }
}
