using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace Thornveil.Gallery;

/// <summary>
/// A page for each effect: several copies that start one after the other, so that its picture shows several moments.
/// </summary>
sealed class EffectPages : IPages
{
    const float Round = 3, StopAfter = 1.5f;

    /// <summary>Missiles are carried this many tiles in a fifth of a second.</summary>
    const float Stroke = 2.4f, StrokeSeconds = 0.2f;

    static readonly float[] Moments = [0.05f, 0.15f, 0.35f, 0.7f];

    public IEnumerable<Page> All =>
        from effect in Effects.Content.All
        select effect.Name.StartsWith("Weather")
            ? new Page($"effects/{effect.Name}", root => ShowWeather(root, effect)) { Seconds = Round }
            : new Page($"effects/{effect.Name}", root => Show(root, effect)) { Seconds = Moments[^1] };

    static void ShowWeather(SceneObject root, Effect effect)
    {
        EffectStage.Shared.IsSolid = (_, row) => row < -5;
        EffectRenderer.PlayAt(effect, new(0, Camera.Main!.OrthographicSize, 0), root);
    }

    static void Show(SceneObject root, Effect effect)
    {
        EffectStage.Shared.IsSolid = (_, row) => row < -2;
        for (int i = 0; i < Moments.Length; i++)
            Repeat(new("copy", root) { LocalPosition = new(5 * i - 7.5f, -1, 0) }, effect, Moments[i]);
    }

    static void Repeat(SceneObject place, Effect effect, float ageInPicture)
    {
        var start = place.LocalPosition;
        var renderer = place.Add(new EffectRenderer { Effect = effect, PlaysAtOnce = false });
        renderer.Playing.Target = (new Vector2(start.X, start.Y) + new Vector2(3, 2)) * Sprite.PixelsPerUnit;

        var round = new Sequence().Call(renderer.Play).At(StopAfter, Tween.After(0, renderer.Stop)).Wait(Round - StopAfter);
        if (effect.Name.EndsWith("_Fly") || effect.Name.EndsWith("_Trail"))
            round.At(0, Tween.To(-0.5f, 0.5f, StrokeSeconds, Carry).Eased(Ease.Linear));
        round.Delayed(Moments[^1] - ageInPicture).Looped();

        void Carry(float along) => place.LocalPosition = start + new Vector3(along, -along * along, 0) * Stroke;
    }
}
