using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>On a camera: blurs all that it draws, with a strength that can fade.</summary>
public sealed class RapidBlurEffect : Behaviour
{
    /// <summary>Where a fade begins and ends. The blur grows in from here to a spread of 0.</summary>
    const float FadedOut = -20;

    /// <summary>How often the picture is halved before it is blurred.</summary>
    public int downSampleNum = 2;
    public float blurSpreadSize = 0.1f;
    public int blurIterations = 3;

    Tween? fade;

    public void FadeIn(float targetValue, float sec, Action? completeCallBack = null)
    {
        ClearFade();
        blurSpreadSize = FadedOut;
        FadeTo(targetValue, sec, completeCallBack);
    }

    public void FadeOut(float sec, Action? completeCallBack = null)
    {
        ClearFade();
        FadeTo(FadedOut, sec, completeCallBack);
    }

    /// <summary>A running fade jumps to its end and calls back.</summary>
    public void ClearFade() => fade?.Complete();

    protected override void OnCreate() => Object.Get<Camera>()?.Passes.Add(new Pass(this));

    void FadeTo(float goal, float seconds, Action? done) =>
        fade = Tween.To(blurSpreadSize, goal, seconds, spread => blurSpreadSize = spread).BoundTo(this)
            .OnComplete(() => done?.Invoke());

    sealed class Pass(RapidBlurEffect effect) : RenderPass(nameof(RapidBlurEffect))
    {
        readonly Blur blur = new();

        public override void Draw(Camera camera, Batch batch)
        {
            if (!effect.IsRunning) return;
            float scale = 1f / (1 << effect.downSampleNum);
            blur.Rounds = effect.blurIterations;
            blur.Spread = Math.Max(0, effect.blurSpreadSize) * scale;
            blur.Apply(batch, camera.PixelSize * scale, Scalar.InverseLerp(FadedOut, 0, effect.blurSpreadSize));
        }

        public override void Dispose() => blur.Dispose();
    }
}

public static class RapidBlurUtils
{
    static readonly Blur blur = new() { Spread = 0.75f };
    static readonly Batch batch = new();

    /// <summary>A blurred copy, a quarter as wide and high; it is good until the next call.</summary>
    public static Texture Render(Texture sourceTexture) => blur.Of(batch, sourceTexture, sourceTexture.Size / 4);
}
