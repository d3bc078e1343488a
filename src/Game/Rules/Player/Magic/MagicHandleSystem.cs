using static Thornveil.MagicKinkConst;

namespace ThornveilPlayerSystem;

/// <summary>What keeps a magic from being cast.</summary>
public enum CastRefusal : byte { None, NoCharges, Cooldown, NoMana, NoSkulls }

/// <summary>
/// Casts the magic that is selected on the item stick. This system follows the stick and the selection; what a hold
/// does is up to the magic's <see cref="Casting"/>.
/// </summary>
[In<PlayerActionGroup>, After<ItemHandleSystem>]
public sealed class MagicHandleSystem : EntitySystem
{
    /// <summary>The arm has to rise first.</summary>
    const float HAND_ANIMATION_DELAY_TIME = 0.3f;

    [Gate] readonly Query players = LocalPlayer.DeadOrAlive();

    Caster? caster;
    Casting? casting;
    float handAnimationDelayTimer;
    bool preHold;

    /// <summary>An instant spell was asked for. That counts as held until the spell has had its chance.</summary>
    bool isClicked;

    /// <summary>Why nothing comes of the stick that is held now.</summary>
    public CastRefusal Refusal { get; private set; }

    static Casting ModeOf(int kind) => kind switch
    {
        DragonsBreath or WindBreath => new RemoteTypeCasting(),
        Flame or WaterSteam => new JetTypeCasting(),
        Recall => new RecallCasting(),
        Petrification => new PetrificationTypeCasting(),
        WindRotatePill => new WindRotatePillCasting(),
        WindBless or EarthBless => new SelfBuffCasting(),
        WindCallGhost => new WindCallGhostCasting(),
        EarthDrill => new EarthDrillCasting(),
        SummonUndead => new SummonUndeadCasting(),
        _ => new NormalTypeCasting(),
    };

    protected override void OnUpdate()
    {
        if (!players.TryFirst(out var player) || InputManager.Instance is not { } hub) return;
        if (caster?.Player != player)
        {
            casting = null;
            isClicked = false;
            caster = new(World, player);
        }

        Select(caster, Entities.Has<UnitDieComponent>(player) ? null : ItemProxy.Instance.ItemSelectItem as ItemMagicModel);

        bool isPressed = hub.ItemVector != Vector2.Zero;
        if (isPressed) caster.AimWith(hub);
        if (isPressed && !preHold)
        {
            handAnimationDelayTimer = HAND_ANIMATION_DELAY_TIME;
            isClicked = casting is { IsInstant: true };
        }
        else handAnimationDelayTimer -= Time.Delta;

        bool isHeld = isPressed || isClicked;
        preHold = isHeld;
        caster.Bullets.Advance(Time.Delta);
        caster.GatherTimer = isHeld ? caster.GatherTimer + Time.Delta : 0;

        Refusal = CastRefusal.None;
        if (casting is null) return;
        bool isCasting = false;
        if (handAnimationDelayTimer <= 0)
        {
            if (caster.GatherTimer >= casting.Magic.MagicData.CastTime) isClicked = false;
            isCasting = casting.Advance();
            if (isCasting) QuestTaskProxy.Report(TaskType.UseMagic, casting.Magic.ItemId);
        }
        if (isPressed && !isCasting) Refusal = casting.Refusal;
        if (!isHeld) return;

        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        figure.curArmAction = casting.Magic.ArmAction;
        figure.touchWorldPos = caster.Shoulder + caster.Direction * PlayerControllerSystem.AimDistance;
    }

    /// <summary>The game is paused, and the cast will go on; or its world is gone, and there is nothing to end.</summary>
    protected override void OnStopRunning() => caster?.Show.StopSound();

    void Select(Caster hands, ItemMagicModel? magic)
    {
        if (magic == casting?.Magic) return;
        casting?.BreakOff();
        hands.GatherTimer = 0;
        isClicked = false;
        casting = magic is null ? null : ModeOf(magic.Kind).For(hands, magic);
    }
}
