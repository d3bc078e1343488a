using Engine.Resources;
using Engine.Scene;

namespace Engine.Tests.Scene;

public class TemplateTests : RunningApp
{
    sealed class Lantern : Behaviour
    {
        public float Brightness { get; set; }
        public Color Tint { get; set; }
        public SceneObject? Flame { get; set; }
        public List<SceneObject> Sparks { get; set; } = [];
        public float? BrightnessAtCreation { get; private set; }

        protected override void OnCreate() => BrightnessAtCreation = Brightness;
    }

    public TemplateTests() => TypeRegistry.Register(typeof(Lantern).Assembly);

    static SceneObject Read(string xml) => TemplateFile.Read(XmlFile.Parse(xml, "lantern.xml"), "lantern")!;

    [Fact]
    public void ACopyHasTheSettingsAndRefersToItsOwnNodes()
    {
        var template = Read("""
            <template layer="6">
              <Lantern brightness="2.5" tint="#FF0000" flame="glass/flame" sparks="spark-1..2"/>
              <node name="glass" pos="0,1" z="-1"><node name="flame" scale="-1,1" active="no"/></node>
              <node name="spark-1"/><node name="spark-2"/>
            </template>
            """);

        var copy = template.Instantiate();
        var lantern = copy.Get<Lantern>()!;

        Assert.Equal((2.5f, new Color(1, 0, 0)), (lantern.BrightnessAtCreation, lantern.Tint));
        Assert.Same(copy.Find("glass/flame"), lantern.Flame);
        Assert.Equal((new Vector3(0, 1, -1), 6, false), (lantern.Flame!.Position, lantern.Flame.Layer, lantern.Flame.Active));
        Assert.Equal(copy.Children.Skip(1), lantern.Sparks);
        Assert.Equal(template.Children.Skip(1), template.Get<Lantern>()!.Sparks);
        Assert.Null(template.Get<Lantern>()!.BrightnessAtCreation);
        Assert.Equal([copy], SceneTree.Roots);
    }

    [Theory]
    [InlineData("<Lanturn/>", "There is no component called Lanturn")]
    [InlineData("<Lantern glow='1'/>", "Lantern has no setting \"glow\"")]
    [InlineData("<Lantern brightness='much'/>", "Lantern.brightness")]
    [InlineData("<Lantern flame='wick'/>", "there is no node \"wick\"")]
    [InlineData("<node active='true'/>", "neither yes nor no")]
    public void AMistakeIsNamedWithFileAndLine(string line, string problem)
    {
        var error = Assert.Throws<ContentException>(() => Read($"<template>\n\n{line}\n</template>"));

        Assert.StartsWith("lantern.xml(3): ", error.Message);
        Assert.Contains(problem, error.Message);
    }
}
