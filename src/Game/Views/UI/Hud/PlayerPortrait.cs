using Engine.Animation;
using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Fills its node with the face of the local player. It is the very figure that stands in the world, seen by a camera
/// that is fixed to its head: so it wears the same hat, and blinks, winces and sleeps with him.
/// </summary>
public sealed class PlayerPortrait : Behaviour
{
    const int Pixels = 128;

    /// <summary>What is seen, in cells from the neck.</summary>
    static readonly Rect Frame = Rect.FromCenter(new(0.04f, 0.4f), new(1.25f));

    readonly RenderTarget picture = new(Pixels, Pixels);

    protected override void OnCreate()
    {
        Object.Add(new TextureImage { Texture = picture });
        var camera = Object.Add(new Camera { Target = picture, ClearColor = Color.Clear, Order = -1 });
        camera.Passes.Clear();
        camera.Passes.Add(new FacePass());
    }

    protected override void OnDestroy() => picture.Dispose();

    sealed class FacePass() : RenderPass(nameof(PlayerPortrait))
    {
        public override void Draw(Camera camera, Batch batch)
        {
            if (UnitManager.Current?.GetLocalPlayerSurfaceController() is not { } player) return;
            var head = player.RotatorHead;
            var toHead = Matrix3x2.CreateTranslation(-head.LocalPosition.AsVector2())
                * Matrix3x2.CreateRotation(-float.DegreesToRadians(head.LocalRotation));
            batch.SetView(Frame);
            batch.Use(Material.Sprite);
            head.Parent!.Get<FigureRenderer>()!.Painter.Draw(batch, toHead, Color.White);
        }
    }
}
