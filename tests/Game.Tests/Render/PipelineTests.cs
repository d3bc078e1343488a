using Engine.Graphics;
using Engine.Scene;

namespace Thornveil.Tests;

public class PipelineTests : PictureWorld
{
    sealed class Listener : List<string>, IDistortionSwitch
    {
        public void SetDistortionFeaturesActive(bool active) => Add($"distortion {active}");

        public void SetGrabScreenActive(bool active) => Add($"grab {active}");
    }

    [Fact]
    public void TheManagerHearsOfDistortionWhenItBindsAndThenOnlyOfChanges()
    {
        DistortionFeatureUsageRegistry.Reset();
        SceneObject Effect(int layer)
        {
            var root = new SceneObject("effect");
            _ = new SceneObject("heat", root) { Layer = layer, Active = false };
            DistortionFeatureUsage.Ensure(root);
            return root;
        }
        var first = Effect(RenderLayers.Distortion);
        var second = Effect(RenderLayers.Distortion);
        var heard = new Listener();
        Effect(RenderLayers.Default);

        DistortionFeatureUsageRegistry.Bind(heard);
        DistortionFeatureUsageRegistry.Unbind(new Listener());
        first.Active = false;
        Assert.Equal(["distortion True", "grab False"], heard);

        second.DestroyNow();
        Assert.Equal(["distortion True", "grab False", "distortion False"], heard);
    }

    [Fact]
    public void WaterIsDrawnBehindTheUnitsAndBeforeThemAndNotWhileItsPassIsOff()
    {
        Put(50, 100, Stone).Above.WriteLiquids(water: 255, lava: 0);
        LookAt(100, 50, frames: 2);
        Screen.Draw();
        int withWater = Screen.Draw().Calls;

        PostEffectManager.SetSuspendedForMapEditor(true);
        Assert.Equal(withWater, Screen.Draw().Calls);

        Camera.Main!.FindPass(SceneRenderer.WaterName)!.Active = false;
        int without = Screen.Draw().Calls;

        Assert.Equal(2, withWater - without);
    }

    [Fact]
    public void WhenTheViewJumpsTheLastPictureStaysUntilTheNewCellsHaveTheirs()
    {
        PostEffectManager.Instance!.OnSetResolution(1334, 750);
        foreach (var cell in Grid.Box(49, 60, 1, 160)) Put(cell.I, cell.J, Stone);
        LookAt(100, 50);
        int whole = Screen.Draw().Calls;

        LookAt(101, 50, frames: 1);
        Assert.Equal(whole, Screen.Draw().Calls);
        LookAt(180, 50, frames: 1);
        Assert.InRange(Screen.Draw().Calls, 0, whole / 2);
        LookAt(180, 50, frames: 1);
        Assert.Equal(whole, Screen.Draw().Calls);
    }

    [Theory]
    [InlineData(QualityEnum.VeryLow, 512, 384), InlineData(QualityEnum.Medium, 1024, 768)]
    [InlineData(QualityEnum.Ultra, 1792, 1334)]
    public void QualitySetsTheSizeOfMasksAndCopies(QualityEnum quality, int mask, int copyWidth)
    {
        var manager = PostEffectManager.Instance!;
        manager.Quality_TileOutline_Normal = manager.Quality_GrabScreen = quality;
        var slots = manager.Object.Get<SceneRenderer>()!.Slots;

        Assert.Equal(mask, ((RenderObjectToRtFeature)slots[2]).Size);
        Assert.Equal(copyWidth, ((CustomGrabScreenRenderFeature)slots[15]).SizeFor(Screen.Size).X);
    }
}
