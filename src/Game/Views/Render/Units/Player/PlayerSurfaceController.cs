using Engine.Animation;
using Engine.Scene;
using Engine.Time;
using static Thornveil.PlayerFigure;

namespace Thornveil;

/// <summary>The view of a player, local or remote. This file: its life, and the states that colour all of it.</summary>
public sealed partial class PlayerSurfaceController : UnitBaseSurfaceController, IPlayerView
{
    /// <summary>Whoever sits or lies is in front of the furniture, and behind its blanket or rim.</summary>
    const float SeatedDepth = 0.5f;

    /// <summary>The body falls to this side of the feet.</summary>
    static readonly Vector2 DeathEffectPlace = new(-0.8f, 0.2f);

    /// <summary>How fast <see cref="SteadyHead"/> goes after the head, so that a nod is over before it has gone far.</summary>
    const float HeadFollowing = 3;

    /// <summary>In cells. Words that were left further behind would cover the face of whoever mounts.</summary>
    const float FurthestFromHead = 0.25f;

    EffectRenderer? poisonEffect, deathEffect;
    Vector2 steadyHead;
    TimelinePlayer death = null!;

    /// <summary>The player shown; when the view itself ends an animation it tells this entity.</summary>
    public Entity Entity { get; set; }

    /// <summary>Stays on the neck and turns with the head.</summary>
    public SceneObject RotatorHead => field ??= Renderer.AddFollower(HeadRotator);

    /// <summary>For words that are read while he runs: the head itself nods with every step.</summary>
    public Vector2 SteadyHead => Object.Position.AsVector2() + steadyHead;

    public StatusBubbles Bubbles => field ??= Object.GetInChildren<StatusBubbles>()!;

    public bool IsDigging { get; set; }

    /// <summary>Sits or lies on furniture, with the weapon put away.</summary>
    public bool IsInteracting
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Body.SetLayer(value ? RenderLayers.Tile_Back : RenderLayers.Creature);
            Renderer.SortingDepth = value ? SeatedDepth : null;
            ShowWeapon();
            if (value || LoopAnimation == AnimationType.Die) return;

            // Or he would lie on the blanket for a frame, with the weapon in his hand.
            Clips.SkipBeginnings();
            Renderer.Figure.Advance(0);
        }
    }

    public bool IsHeadInWater
    {
        get;
        set
        {
            if (value && !field) PlayAtHead("Player_Breath");
            field = value;
        }
    }

    public bool Poisoned
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            poisonEffect?.Stop();
            poisonEffect = value ? PlayAtHead("Player_Poisoned") : null;
            if (LoopAnimation == AnimationType.Idle) SetLoopAnimation(AnimationType.Idle);
        }
    }

    /// <summary>How much of the body is gone, 0 to 1.</summary>
    public float Disove
    {
        get;
        set => Show("_Disove", field = value);
    }

    public override float BurnAmount
    {
        set
        {
            base.BurnAmount = value;
            Mount?.BurnAmount = value;
            Bubbles.Show(StatusBubbles.Kind.Heat, value > 0);
        }
    }

    public override float FreezeAmount
    {
        set
        {
            base.FreezeAmount = value;
            Mount?.FreezeAmount = value;
            Bubbles.Show(StatusBubbles.Kind.Cold, value > 0);
        }
    }

    public void ShowItemFullDialog() => Bubbles.ShowBriefly(StatusBubbles.Kind.BagFull);

    public void ShowCantDigDialog(string message = "不能破坏该方块。") => Bubbles.ShowBriefly(StatusBubbles.Kind.CannotDig, message);

    public void ShowCantDigWallDialog() => ShowCantDigDialog("不能破坏该墙体");

    public void Resurrection()
    {
        death.Stop();
        deathEffect?.Stop();
        Disove = 0;
    }

    public override void SkipBeginnings()
    {
        base.SkipBeginnings();
        TurnToTarget(float.PositiveInfinity);
        ShowSickness(float.PositiveInfinity);
        if (LoopAnimation != AnimationType.Die) return;
        death.Stop();
        deathEffect?.Object.Destroy();
        Disove = 1;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        death = Object.Get<TimelinePlayer>()!;
        Clips.EventPassed += OnAnimationEvent;
        Clips.Completed += OnAnimationComplete;
        Dress();
        LoadWeapon();
        SetLoopAnimation(LoopAnimation);
        steadyHead = HeadFromFeet;
    }

    protected override void OnUpdate()
    {
        var (head, furthest) = (HeadFromFeet, new Vector2(FurthestFromHead));
        steadyHead = Vector2.Lerp(steadyHead, head, 1 - MathF.Exp(-HeadFollowing * Clock.Delta));
        steadyHead = Vector2.Clamp(steadyHead, head - furthest, head + furthest);
        UpdateFace();
        WaitForIdleAction();
        TurnToTarget(Clock.Delta);
        base.OnUpdate();
    }

    Vector2 HeadFromFeet => (RotatorHead.Position - Object.Position).AsVector2();

    void Die()
    {
        ActAnimation = AnimationType.None;
        FrontHandAnimation = AnimationType.None;
        death.Play();
        deathEffect?.Stop();
        deathEffect = EffectRenderer.PlayAt(Effects.Content["Player_Die"], new(DeathEffectPlace, 0), Body);
    }

    EffectRenderer PlayAtHead(string effect) => EffectRenderer.PlayAt(Effects.Content[effect], Vector3.Zero, RotatorHead);
}

/// <summary>Dissolves the body of the player whose view plays the timeline.</summary>
public sealed class PlayableAssetPlayerDie : CustomClip
{
    protected override void OnFrame(float time, float length) =>
        Director.Object.Get<PlayerSurfaceController>()?.Disove = time / length;
}
