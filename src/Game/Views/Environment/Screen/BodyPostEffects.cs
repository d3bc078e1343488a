using Engine.Graphics;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

// What the player's body feels creeps in from the edges of the screen, and leaves the middle clear to play in.

/// <summary>A red flash for a hit. Quick hits share a long one: more than three a second can trigger seizures.</summary>
public sealed class PostHert : PostEffectBase
{
    const float AnimationTime = 0.2f, LongAnimationTime = 0.6f;

    /// <summary>The end of the flash, in which it fades.</summary>
    const float FadeSeconds = 0.1f;

    float length, secondsLeft, sinceHit = LongAnimationTime;

    public PostHert() => Material = new("screen/hurt");

    public override void Play()
    {
        if (Presence == 0) length = sinceHit < LongAnimationTime ? LongAnimationTime : AnimationTime;
        sinceHit = 0;
        SetSecondsLeft(length);
    }

    public override void Stop() => SetSecondsLeft(0);

    protected override void OnUpdate()
    {
        sinceHit += Clock.Delta;
        SetSecondsLeft(Math.Max(0, secondsLeft - Clock.Delta));
    }

    void SetSecondsLeft(float seconds)
    {
        secondsLeft = seconds;
        Presence = seconds / FadeSeconds;
    }
}

/// <summary>Frost grows on the screen.</summary>
public sealed class PostOverCold : LastingPostEffect
{
    public PostOverCold() : base(fadeSeconds: 1.5f) => Material = new("screen/cold");
}

/// <summary>The edges glow, sparks rise, and the air there shimmers.</summary>
public sealed class PostOverHeat : LastingPostEffect
{
    Shimmer shimmer = null!;

    public PostOverHeat() : base(fadeSeconds: 1) => Material = new("screen/heat");

    protected override void OnCreate() =>
        shimmer = new SceneObject(nameof(Shimmer), Object) { Layer = RenderLayers.Distortion }.Add(new Shimmer(this));

    protected override void OnUpdate()
    {
        base.OnUpdate();
        shimmer.Enabled = Presence > 0;
    }

    sealed class Shimmer : Renderer
    {
        readonly PostOverHeat heat;

        public Shimmer(PostOverHeat heat)
        {
            this.heat = heat;
            Material = new("screen/shimmer");
        }

        protected override void Draw(Batch batch) => batch.Fill(batch.View, Color.White.WithAlpha(heat.Presence));
    }
}
