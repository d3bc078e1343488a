using Engine.Graphics;
using Engine.Scene;
using static Thornveil.RenderLayers;

namespace Thornveil;

/// <summary>Hangs below the main camera and draws units and furniture once more, for the mirror walls to show.</summary>
public sealed class MirrorCamera : Behaviour
{
    public static readonly Material Glass = new("ground/reflection");

    static readonly Texture Nobody = new PixelTexture(1, 1);

    Camera camera = null!;
    RenderTarget? picture;

    static MirrorCamera() => Show(Nobody, new Rect(0, 0, 1, 1));

    protected override void OnCreate()
    {
        int reflected = MaskOf(Creature) | MaskOf(CreatureHighLight) | MaskOf(Tile_Back) | MaskOf(TileHighLight);
        camera = Object.Add(new Camera { Order = -1, CullingMask = reflected, ClearColor = Color.Clear });
        camera.Passes.Clear();
        camera.Passes.Add(new ReflectPass());
        OnLateUpdate();
    }

    protected override void OnLateUpdate()
    {
        var main = Object.Parent!.Get<Camera>()!;
        camera.OrthographicSize = main.OrthographicSize;
        camera.Target = RenderTarget.Fit(ref picture, (int)main.PixelSize.X, (int)main.PixelSize.Y);
    }

    protected override void OnDisable() => Glass.Values.Set("reflected", Nobody);

    protected override void OnDestroy() => picture?.Dispose();

    static void Show(Texture reflected, Rect area) => Glass.Values
        .Set("reflected", reflected).Set("reflectedArea", new Vector4(area.Left, area.Top, area.Width, -area.Height));

    sealed class ReflectPass() : RenderPass("Reflect")
    {
        public override void Draw(Camera camera, Batch batch)
        {
            DrawList.Draw(batch, DrawStage.Matter, camera.CullingMask);
            Show(camera.Target!, camera.DrawnView);
        }
    }
}
