using System.Xml.Linq;
using Engine.Animation;
using Engine.Scene;

namespace Engine.Tests.Animation;

public sealed class FigureRendererTests : RunningApp
{
    static readonly Rig Puppet = new Rigs(
        XElement.Parse("""<rigs><rig name="Puppet"><bone name="Root"/></rig></rigs>""").Elements(), [])["Puppet"];

    /// <summary>A panel that slides in carries a figure whose scale is far smaller than the world's.</summary>
    [Theory]
    [InlineData(1), InlineData(0.01f)]
    public void HairTrailsBehindWhoRunsButNotBehindWhoIsPutElsewhere(float scale)
    {
        var runner = new SceneObject("runner") { LocalScale = new(scale) };
        var skeleton = runner.Add(new FigureRenderer { Rig = Puppet }).Figure.Skeleton;
        Frames(2);

        runner.LocalPosition += new Vector3(0.1f * scale, 0, 0);
        Frames();
        Assert.True(skeleton.Velocity.X > 0);

        runner.LocalPosition += new Vector3(5 * scale, 0, 0);
        Frames();
        Assert.Equal(Vector2.Zero, skeleton.Velocity);
    }
}
