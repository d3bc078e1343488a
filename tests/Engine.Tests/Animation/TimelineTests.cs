using System.Xml.Linq;
using Engine.Animation;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Time;

namespace Engine.Tests.Animation;

public sealed class TimelineTests : RunningApp
{
    /// <summary>Names a node after the share of the clip that has passed.</summary>
    sealed class Stamp : CustomClip
    {
        public SceneObject target = null!;

        protected internal override void OnFrame(float time, float length) => target.Name = $"{time / length:0.0}";
    }

    [Fact]
    public void MovesNodesRunsClipsAndCallsOnceEvenInAPause()
    {
        TypeRegistry.Register(typeof(Stamp).Assembly);
        var view = new SceneObject("view");
        var drawer = new SceneObject("drawer", view);
        var button = new SceneObject("button", view) { Active = false };
        var handle = new SceneObject("handle", drawer).Box();
        var director = drawer.Add(new TimelinePlayer { Root = view });
        List<string> calls = [];
        director.Called += calls.Add;

        Clock.Scale = 0;
        director.Play(new(XElement.Parse("""
            <timeline name="open" length="1">
              <keys node="handle" pos="0:-100,5/line 1:100,5" alpha="0:0/line 1:1"/>
              <keys node="/button" active="0:no .75:yes"/>
              <Stamp target="/button"/>
              <event at="0" call="Begun"/><event at="1" call="Over"/>
            </timeline>
            """)));
        Assert.Equal(new(-100, 5), handle.AnchoredPosition);
        Frames(30);
        Assert.Equal(0.5f, handle.Object.Get<OpacityGroup>()!.Alpha, 0.01f);
        Assert.Equal(("0.5", false), (button.Name, button.Active));
        Frames(60);
        Assert.Equal((new Vector2(100, 5), true, false), (handle.AnchoredPosition, button.Active, director.IsPlaying));
        Assert.Equal(["Begun", "Over"], calls);
    }

    [Fact]
    public void AllTimelinesCanBeRead() =>
        Assert.Contains(Timeline.All.ToList(), timeline => timeline is { Name: "toast", Length: 2 });

    [Fact]
    public void ATweenDiesWithItsObject()
    {
        var owner = new SceneObject("owner");
        var tween = Tween.To(0, 1, 1, _ => { }).Looped().BoundTo(owner);
        owner.DestroyNow();
        Frames(1);
        Assert.False(tween.IsActive);
    }
}
