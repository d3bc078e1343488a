using Engine.Graphics;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil.Tests;

public class SkinTests : GameFixture
{
    [Fact]
    public void EverySkinLoadsAndFindsItsPictures()
    {
        string[] files = Directory.GetFiles(ContentFolder.PathOf("interface/skins"));
        Assert.NotEmpty(files);
        foreach (string file in files) Assert.NotNull(Assets.Load<SceneObject>($"UI/{Path.GetFileNameWithoutExtension(file)}"));
        Assert.Empty(Complaints);
    }

    /// <summary>The compiler cannot see that a view has been renamed under the layers that know it only by name.</summary>
    [Fact]
    public void EveryNameOfAViewIsInTheRegistry() =>
        Assert.All(typeof(ViewName).GetFields(), name => Views.GetViewAttri((string)name.GetValue(null)!));

    [Theory]
    [InlineData(1334, 750, 1334, 0.01, 0.01)]
    [InlineData(2400, 1080, 1666.667, 0.0144, 0.0144)]
    [InlineData(2048, 1536, 1000, 0.02048, 0.02048)]
    [InlineData(1000, 1000, 1000, 0.01, 0.01)]
    public void TheCanvasFollowsTheScreen(int width, int height, double canvasWidth, double scaleX, double scaleY)
    {
        Screen.Resize(width, height);
        Frames();
        var canvas = Facade.Instance.ViewCore.UIRoot.Box();
        Assert.Equal(canvasWidth, canvas.Size.X, 0.001);
        Assert.Equal(scaleX, canvas.Object.LocalScale.X, 1e-6);
        Assert.Equal(scaleY, canvas.Object.LocalScale.Y, 1e-6);
        Assert.Equal(0, Vector2.Distance(new(width, height), canvas.LocalToScreen(canvas.Rect.Max)!.Value), 0.01);
    }

    [Fact]
    public void NotchesAndBarsAreMeasured()
    {
        var adapt = ScreenAdapt.Instance;
        Screen.Resize(2400, 1080, safeArea: new(80, 0, 2240, 1080));
        Frames();
        Assert.Equal((55.556, 55.556, 0), (Math.Round(adapt.leftOffset, 3), Math.Round(adapt.rightOffset, 3), adapt.topOffset));

        Screen.Resize(2048, 1536);
        adapt.Init(dynamicAdapt: false, 750, fixedIsHeight: true, 9999, 1.7786666f, bars: true);
        Assert.Equal(192.288, adapt.cameraPixelRect.Bottom, 0.001);
    }
}
