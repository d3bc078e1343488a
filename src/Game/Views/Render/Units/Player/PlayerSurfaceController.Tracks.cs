using Engine.Animation;
using Engine.Time;
using static Thornveil.PlayerFigure;

namespace Thornveil;

// The four tracks: the whole body, a reaction over it, the weapon arm and the free arm. Clips bear the names of the values.
public sealed partial class PlayerSurfaceController
{
    const int FrontHandTrack = 2, BackHandTrack = 3;

    const string IdleAction = "Idle_Action_";
    const int IdleActionCount = 4;
    const float ShortestIdle = 6, LongestIdle = 12;

    /// <summary>Whoever is this hot or this cold has no mind for fidgeting.</summary>
    const float BurnThatDistracts = 0.1f, FreezeThatDistracts = 0.2f;

    AnimationType loop = AnimationType.Idle, act, frontHand, backHand;
    float idleActionTimer;

    public event Action? OnAttack, OnThrow, OnFootstep;

    public AnimationType LoopAnimation
    {
        get => loop;
        set { if (value != loop) SetLoopAnimation(value); }
    }

    public AnimationType ActAnimation
    {
        get => act;
        set { if (value != act) SetActAnimation(value); }
    }

    public AnimationType FrontHandAnimation
    {
        get => frontHand;
        set { if (value != frontHand) SetFrontHandAnimation(value); }
    }

    public AnimationType BackHandAnimation
    {
        get => backHand;
        set { if (value != backHand) SetBackHandAnimation(value); }
    }

    /// <summary>The act if there is one, else the loop; a written value goes to the track it belongs to.</summary>
    public AnimationType Animation
    {
        get => act != AnimationType.None ? act : loop;
        set
        {
            if (value > AnimationType.ACT_ANIMATION_START) ActAnimation = value;
            else LoopAnimation = value;
        }
    }

    public static bool IsFurniturePose(AnimationType animation) =>
        animation is > AnimationType.INTERCATION_ANIMATION_START and < AnimationType.INTERCATION_ANIMATION_END;

    /// <summary>The four Set methods start their clip anew even if it is playing.</summary>
    public void SetLoopAnimation(AnimationType value)
    {
        loop = value;
        if (value < AnimationType.ACT_ANIMATION_START)
        {
            string? ride = RideLoop(value);
            var playing = Clips.Play(LoopTrack, ride ?? LoopClip(value));
            // Rider or mount may have taken up its loop where it was.
            if (ride is not null) playing?.Time = Mount!.AnimationTime;
        }
        ShowWeapon();

        if (value == AnimationType.Idle) idleActionTimer = Chance.Shared.NextFloat(ShortestIdle, LongestIdle);
        if (value == AnimationType.Air_Up && act == AnimationType.Land) SetActAnimation(AnimationType.None);
        if (value == AnimationType.Die) Die();
    }

    public void SetActAnimation(AnimationType value)
    {
        act = value;
        if (value != AnimationType.Land)
        {
            PlayOnce(ActTrack, value, AnimationType.ACT_ANIMATION_START, AnimationType.FRONT_HAND_ANIMATION_START);
            return;
        }
        Clips.Play(ActTrack, Mount is null ? "Land" : "Land_Alpaca", loops: false);
        LoopAnimation = AnimationType.Idle;
        Mount?.ForceActAnimation(CreatureFigure.AnimationType.Land);
    }

    public void SetFrontHandAnimation(AnimationType value)
    {
        frontHand = value;
        if (PlayOnce(FrontHandTrack, value, AnimationType.FRONT_HAND_ANIMATION_START, AnimationType.BACK_HAND_ANIMATION_START))
            IsAiming = value is AnimationType.Magic_Spell_Start or AnimationType.Magic_Summon_End_Launch;
        if (value == AnimationType.Attack) Clips[FrontHandTrack]?.Time = WindUpSeconds;
    }

    public void SetBackHandAnimation(AnimationType value)
    {
        backHand = value;
        PlayOnce(BackHandTrack, value, AnimationType.BACK_HAND_ANIMATION_START, AnimationType.Throw_Step_2 + 1);
        if (value is AnimationType.Throw_Step_1 or AnimationType.Throw_Step_2) IsAiming = value == AnimationType.Throw_Step_1;
    }

    /// <summary>Turns a change of the arm's work into its clip. A blow is left to end by itself.</summary>
    public void SetHandle(ArmAction pre, ArmAction cur)
    {
        if (pre == cur) return;
        bool changesGrip = Points(cur) && IsDigging != (cur == ArmAction.dig);
        IsDigging = cur == ArmAction.dig;
        var next = (pre, cur) switch
        {
            (ArmAction.magic_summon_end, ArmAction.none) => AnimationType.Magic_Summon_End,
            (ArmAction.magic_summon_start, ArmAction.none) => AnimationType.Magic_Summon_End_Launch,
            (_, ArmAction.none) when Points(pre) => AnimationType.Magic_Spell_End,
            (_, ArmAction.attack) => AnimationType.Attack,
            (_, ArmAction.magic_summon_start or ArmAction.magic_summon_end) => AnimationType.Magic_Summon_Start,
            _ when Points(cur) => AnimationType.Magic_Spell_Start,
            _ => frontHand,
        };
        if (next != frontHand || changesGrip) SetFrontHandAnimation(next);

        static bool Points(ArmAction action) =>
            action is ArmAction.dig or ArmAction.shoot_gather or ArmAction.shoot_wave or ArmAction.shoot_pointTo;
    }

    public void SetLoopAnimationToMonoAndEcs(AnimationType value)
    {
        if (IsBound) World.Default!.Entities.Get<PlayerSpineComponent>(Entity).loopAnima = value;
        SetLoopAnimation(value);
    }

    public void SetActAnimationToMonoAndEcs(AnimationType value)
    {
        if (IsBound) World.Default!.Entities.Get<PlayerSpineComponent>(Entity).actAnima = value;
        SetActAnimation(value);
    }

    bool IsBound => World.Default?.Entities.Has<PlayerSpineComponent>(Entity) == true;

    string LoopClip(AnimationType value) => value == AnimationType.Idle && Poisoned ? "Idle_Poisoned" : Enum.GetName(value)!;

    /// <summary>What points is waved, but a bow is held still to shoot.</summary>
    string ClipOf(AnimationType value) =>
        value == AnimationType.Magic_Spell_Start && Weapon.IsBow && !IsDigging ? "Aim_Bow" : Enum.GetName(value)!;

    /// <summary>False for a value that lies outside the track's two markers, and so changes nothing.</summary>
    bool PlayOnce(int track, AnimationType value, AnimationType after, AnimationType before)
    {
        if (value == AnimationType.None) Clips.Stop(track);
        else if (value > after && value < before) Clips.Play(track, ClipOf(value), loops: false);
        else return false;
        return true;
    }

    void WaitForIdleAction()
    {
        bool isAtLeisure = loop == AnimationType.Idle && Mount is null && !Poisoned
            && frontHand == AnimationType.None && backHand == AnimationType.None
            && BurnAmount < BurnThatDistracts && FreezeAmount < FreezeThatDistracts;
        if (!isAtLeisure) return;
        idleActionTimer -= Clock.Delta;
        if (idleActionTimer > 0) return;
        Clips.Play(LoopTrack, IdleAction + Chance.Shared.NextInt(1, IdleActionCount + 1), loops: false);
        idleActionTimer = 2 * Chance.Shared.NextFloat(ShortestIdle, LongestIdle);
    }

    void OnAnimationEvent(PlayingClip entry, ClipEvent passed)
    {
        switch (passed.Name)
        {
            case "Attack": OnAttack?.Invoke(); break;
            case "Footstep":
                OnFootstep?.Invoke();
                StepAudioSystem.CreateStepAudio(Object.LocalToWorld.Translation);
                break;
            case "Vomit": PlayAtHead("Player_Vomit"); break;
            case "Throw": OnThrow?.Invoke(); break;
        }
        if (passed.Name is "Consume" or "Throw") HoldingItemData = Table<ItemData>.None;
    }

    /// <summary>The clips that begin something hold their last pose until the arm's work changes.</summary>
    void OnAnimationComplete(PlayingClip entry)
    {
        switch (entry.Track)
        {
            case LoopTrack when entry.Clip.Name.StartsWith(IdleAction):
                SetLoopAnimationToMonoAndEcs(AnimationType.Idle);
                break;
            case ActTrack:
                ActAnimation = AnimationType.None;
                break;
            case FrontHandTrack when frontHand is not (AnimationType.Magic_Spell_Start or AnimationType.Magic_Summon_Start):
                FrontHandAnimation = AnimationType.None;
                break;
            case BackHandTrack when backHand != AnimationType.Throw_Step_1:
                BackHandAnimation = AnimationType.None;
                break;
        }
    }
}
