using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;
using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>The view of a creature: it plays the loop and the act that the creature's systems choose.</summary>
public class CreatureSurfaceController : UnitBaseSurfaceController
{
    [Cache] static readonly TextCache<string> SaddlePictures = new(saddle => $"/figures/alpaca/{saddle}");

    public AnimationType LoopAnimation
    {
        get;
        set
        {
            if (field == value) return;
            bool comesOut = field == AnimationType.Hided && value != AnimationType.None;
            field = value;
            // What hides must not shine in the dark.
            Renderer.Stages = value == AnimationType.Hided ? DrawStage.Matter : UnitFigureTemplates.Stages;
            PlayLoop(value);
            if (comesOut && ActAnimation == AnimationType.None) PlayAct(AnimationType.Show);
        }
    } = AnimationType.Idle;

    public AnimationType ActAnimation
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            PlayAct(value);
        }
    }

    /// <summary>The act if there is one, else the loop; a written value goes to the track it belongs to.</summary>
    public AnimationType Animation
    {
        get => ActAnimation != AnimationType.None ? ActAnimation : LoopAnimation;
        set
        {
            if (value > AnimationType.ACT_ANIMATION_START) ActAnimation = value;
            else LoopAnimation = value;
        }
    }

    /// <summary>Stands in a stable, and is drawn behind its fence.</summary>
    public bool IsPrisoned
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            NormalLayer = value ? RenderLayers.Tile_Back : RenderLayers.Creature;
        }
    }

    /// <summary>How far its loop has played, in seconds.</summary>
    [NotCopied]
    public float AnimationTime
    {
        get => Clips[LoopTrack]?.Time ?? 0;
        set => Clips[LoopTrack]?.Time = value;
    }

    /// <summary>Starts the loop anew even if it is playing.</summary>
    public void ForceLoopAnimation(AnimationType value)
    {
        LoopAnimation = AnimationType.None;
        LoopAnimation = value;
    }

    public void ForceActAnimation(AnimationType value)
    {
        ActAnimation = AnimationType.None;
        ActAnimation = value;
    }

    public bool HasAnimation(AnimationType animation) => Clips.Has(NameOf.Member(animation));

    public void SetCreatureSkin(string skinName) => Outfit.PutOn(skinName);

    /// <summary>0 takes it off. A saddle has one picture for all breeds.</summary>
    public void SetSaddle(int saddleId) => Outfit["Saddle"] =
        ConfigManager.Instance.EquipmentDataMap.TryGetValue(saddleId, out var saddle) ? SaddlePictures[saddle.Name] : null;

    /// <summary>Once for each creature that it comes to show: what that one wears.</summary>
    public virtual void Dress(EntityManager entities, Entity creature) { }

    /// <summary>In every frame, for what a species shows beyond its clips.</summary>
    public virtual void Follow(EntityManager entities, Entity creature) { }

    protected virtual string ClipFor(AnimationType animation) => NameOf.Member(animation);

    /// <summary>The seconds that it skips at the start of the act's clip.</summary>
    protected virtual float StartOf(AnimationType act) => 0;

    protected override void OnCreate()
    {
        base.OnCreate();
        PlayLoop(LoopAnimation);
        Clips.EventPassed += (_, passed) => OnAnimationEvent(passed);
    }

    /// <summary>Only for the ear and the eye: blows and hops follow the clip clock of the rules.</summary>
    protected virtual void OnAnimationEvent(ClipEvent passed)
    {
        if (passed.Name == "Footstep") StepAudioSystem.CreateStepAudio(new(Object.Position.X, Object.Position.Y));
    }

    /// <summary>A species that lacks the clip idles.</summary>
    void PlayLoop(AnimationType loop)
    {
        if (loop is <= AnimationType.LOOP_ANIMATION_START or >= AnimationType.ACT_ANIMATION_START) return;
        Clips.Play(LoopTrack, ClipFor(HasAnimation(loop) ? loop : AnimationType.Idle));
        if (loop is AnimationType.Die or AnimationType.Die_Step_1 or AnimationType.Attack_Step_1) Clips.Stop(ActTrack);
    }

    void PlayAct(AnimationType act)
    {
        // The loop may still be that of the fall, which would show again as the landing fades.
        if (act == AnimationType.Land && LoopAnimation != AnimationType.Idle) Clips.Play(LoopTrack, ClipFor(AnimationType.Idle));
        if (act == AnimationType.None) Clips.Stop(ActTrack);
        else if (act > AnimationType.ACT_ANIMATION_START && Clips.Play(ActTrack, ClipFor(act), loops: false) is { } playing)
            playing.Time = StartOf(act);
    }
}
