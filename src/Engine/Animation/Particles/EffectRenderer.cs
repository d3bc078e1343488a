using Engine.Graphics;
using Engine.Scene;
using Engine.Time;

namespace Engine.Animation;

/// <summary>
/// Plays an effect at its object, which gives it place, angle and scale. Pieces stay in the world when the object moves on.
/// </summary>
public sealed class EffectRenderer : Renderer
{
    /// <summary>An effect that is farther than this off the screen makes no new pieces.</summary>
    const float SeenBeyondView = 4;

    /// <summary>The part of the effect that lies behind the figures has a place of its own in the draw list.</summary>
    sealed class Behind(EffectRenderer owner) : IDrawable
    {
        public int Layer => owner.Object.Layer;
        public DrawStage Stages => DrawStage.Matter;
        public SortKey SortKey => new(Math.Max(owner.SortKey.Depth, EffectStage.Shared.BehindDepth), owner.SortingOrder - 1);

        public void Draw(Batch batch) => owner.Playing.Draw(batch, behind: true);
    }

    readonly Behind behind;

    public EffectRenderer()
    {
        behind = new(this);
        Stages = DrawStage.Matter | DrawStage.Glow | DrawStage.Light;
    }

    public Effect Effect { get; set; } = null!;

    /// <summary>Unless this is set, it waits for <see cref="Play"/> each time it is enabled.</summary>
    public bool PlaysAtOnce { get; set; } = true;

    /// <summary>Also when it is disabled, so that a pooled view does not play it again.</summary>
    public bool DestroysWhenOver { get; set; }

    /// <summary>0 pauses it.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>For its named values, target, points and text; its measures are pixels.</summary>
    public PlayingEffect Playing => field ??= new(Effect, EffectStage.Shared, Chance.NextSeed());

    /// <summary>Plays an effect once and takes its object away afterwards.</summary>
    public static EffectRenderer PlayAt(Effect effect, Vector3 position, SceneObject? parent = null) =>
        new SceneObject(effect.Name, parent) { LocalPosition = position, Layer = parent?.Layer ?? 0 }
            .Add(new EffectRenderer { Effect = effect, DestroysWhenOver = true });

    /// <summary>For a pooled one, while it is disabled.</summary>
    public void SwitchTo(Effect effect)
    {
        Effect = effect;
        Playing.Become(effect);
    }

    /// <summary>An endless effect that is running already just goes on.</summary>
    public void Play()
    {
        if (Playing.IsStopped || !Effect.IsEndless) Playing.Restart();
    }

    public void Stop() => Playing.Stop();

    protected override void OnEnable()
    {
        base.OnEnable();
        DrawList.Add(behind);
        if (PlaysAtOnce) Playing.Restart();
        else Playing.Clear();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        DrawList.Remove(behind);
        Playing.Clear();
        if (DestroysWhenOver) Object.Destroy();
    }

    protected internal override void OnLateUpdate()
    {
        if (Playing.IsOver)
        {
            if (DestroysWhenOver) Object.Destroy();
            return;
        }
        var place = Object.LocalToWorld.Translation;
        Playing.Point = place * Sprite.PixelsPerUnit;
        Playing.Angle = Object.Rotation;
        Playing.Scale = Math.Abs(Object.Scale.Y);
        Playing.IsUnseen = Playing.Points.Count == 0 && Camera.Main?.View.Grow(SeenBeyondView).Contains(place) == false;
        Playing.Advance(Clock.Delta * Speed);
    }

    protected override void Draw(Batch batch) => Playing.Draw(batch, behind: false);
}
