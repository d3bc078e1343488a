using Engine.Graphics;
using Engine.Scene;

namespace Engine.Tests;

/// <summary>What can be known without a GPU. The pixels themselves are tested with the real program.</summary>
public class DrawingTests : RunningApp
{
    readonly List<string> drawn = [];

    sealed class Note(List<string> drawn) : Renderer
    {
        protected override void Draw(Batch batch) => drawn.Add(Object.Name);
    }

    [Fact]
    public void RenderersAreDrawnByStageDepthOrderAndAgeAndAGroupAsOne()
    {
        new SceneObject("camera").Add(new Camera { CullingMask = ~(1 << 7) });
        Add("flame", depth: 9).Stages = DrawStage.Glow;
        Add("near", depth: -5);
        Add("first", depth: 1);
        Add("raised", depth: 1).SortingOrder = 1;
        Add("second", depth: 1);
        Add("culled", depth: 1).Object.Layer = 7;
        Add("asleep", depth: 1).Object.Active = false;
        var group = new SceneObject("group").Add<DrawGroup>().Object;
        Add("rider", depth: -9, group);
        Add("mount", depth: 9, group);

        Screen.Draw();
        Assert.Equal(["first", "second", "raised", "mount", "rider", "near", "flame"], drawn);
    }

    [Fact]
    public void TheRenderersValueHoldsOverTheMaterialsAndThatOverTheGlobalOne()
    {
        ShaderValues own = new ShaderValues().Set("a", 3), material = new ShaderValues().Set("a", 2).Set("b", 2);
        ShaderValues.Global.Set("a", 1).Set("b", 1).Set("c", 1);

        Assert.Equal([3, 2, 1, 0], "abcd".Select(name => ShaderValues.Strongest($"{name}", own, material).Numbers.X));
    }

    [Fact]
    public void PicturesInTheAtlasKeepTheirDistanceAndShareDrawCalls()
    {
        var chance = new Random(1);
        var sprites =
            Enumerable.Range(0, 600).Select(_ => new Sprite("", new Pixels(chance.Next(1, 200), chance.Next(1, 200)))).ToList();
        Rect WithGutter(Sprite sprite) =>
            new Rect(sprite.Part.X * 2048, sprite.Part.Y * 2048, sprite.Width, sprite.Height).Grow(8);
        var pages = sprites.GroupBy(sprite => sprite.Texture).ToList();

        foreach (var places in pages.Select(page => page.Select(WithGutter).ToList()))
        {
            Assert.All(places, place => Assert.Equal(place, place.Intersect(new(0, 0, 2048, 2048))));
            Assert.All(places, place => Assert.Single(places, place.Overlaps));
        }

        var batch = new Batch();
        foreach (var sprite in pages.SelectMany(page => page)) batch.Add(sprite, default, Color.White);
        batch.Flush();
        Assert.Equal(new DrawCounts(Calls: pages.Count, Quads: 600), batch.Counts);
        Assert.InRange(pages.Count, 2, 4);
    }

    [Fact]
    public void AMissingOrBrokenPictureIsSomethingVisible()
    {
        string file = Path.GetTempFileName();
        Pixels.Filled(40, 30, PackedColor.White).Save(file);
        File.WriteAllBytes(file, File.ReadAllBytes(file)[..40]);
        var broken = Sprite.FromFile(file)!.Decode();
        File.Delete(file);

        Assert.Equal(Pixels.Missing(40, 30).All, broken.All);
        Assert.Same(Sprite.Missing, Sprite.Load("items/no-such-thing"));
    }

    [Theory]
    [InlineData("0:{0}(12): error: syntax error"), InlineData("ERROR: 0:{0}: syntax error"), InlineData("0({0}) : error C0000")]
    public void ADriversComplaintNamesTheFileAndLineThatWasWritten(string complaint)
    {
        var source = new ShaderSource("sprite");
        int given = Array.FindIndex(source.Text(isVertex: false).Split('\n'), line => line.Contains("textureLod")) + 1;
        string file = ShaderSource.FileOf("common/dye");
        int written = Array.FindIndex(File.ReadAllLines(file), line => line.Contains("textureLod")) + 1;

        Assert.StartsWith($"{file}({written}):", source.Explain(isVertex: false, string.Format(complaint, given)).Message);
    }

    Note Add(string name, float depth, SceneObject? parent = null) =>
        new SceneObject(name, parent) { LocalPosition = new(0, 0, depth) }.Add(new Note(drawn));
}
