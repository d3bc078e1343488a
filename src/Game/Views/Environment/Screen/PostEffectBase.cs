using Engine.Graphics;

namespace Thornveil;

/// <summary>Something that lies over the camera's whole view for a while. It costs nothing while it is away.</summary>
public abstract class PostEffectBase : Renderer
{
    protected PostEffectBase() => Stages = default;

    /// <summary>How much of it is seen, 0 to 1.</summary>
    public float Presence
    {
        get;
        protected set
        {
            field = Scalar.Clamp01(value);
            Stages = field > 0 ? DrawStage.Glow : default;
        }
    }

    /// <summary>In front of all that glows in the world.</summary>
    public override SortKey SortKey => new(GameLayers.LIGHT_CURTAIN_LAYER, SortingOrder);

    public abstract void Play();

    public abstract void Stop();

    protected override void Draw(Batch batch) => batch.Fill(batch.View, Color.White.WithAlpha(Presence));
}

/// <summary>An effect that fades in when it is played and stays until it is stopped.</summary>
public abstract class LastingPostEffect(float fadeSeconds) : PostEffectBase
{
    public bool IsPlaying { get; private set; }

    public override void Play() => IsPlaying = true;

    public override void Stop() => IsPlaying = false;

    protected override void OnUpdate() =>
        Presence = Scalar.MoveTowards(Presence, IsPlaying ? 1 : 0, Engine.Time.Clock.UnscaledDelta / fadeSeconds);
}
