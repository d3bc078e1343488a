using Engine.Interface;
using Engine.Scene;

namespace Thornveil.Tests;

public class UITweenTests : WidgetFixture
{
    [Fact]
    public void AFadeThatIsTurnedBackGoesOnFromWhereItStandsAndDestroysNothing()
    {
        var fade = Node(10, 10).Add(new UITweenAlpha { timeIn = 1, timeOut = 1, destroyWhenOut = true });
        fade.Out();
        Seconds(0.3f);
        var group = fade.Object.Get<OpacityGroup>()!;
        float reached = group.Alpha;
        fade.State = true;
        Frames();
        Assert.Equal(reached, group.Alpha, tolerance: 0.01);
        Seconds(2);
        Assert.Equal((1, true), (group.Alpha, fade.Alive()));
    }

    [Fact]
    public void APopComesBackByItself()
    {
        var pop = Node(10, 10).Add(new UITweenScale { startState = false, popIn = true, timeIn = 0.2f, timeOut = 0.2f });
        pop.In();
        Seconds(0.2f);
        Assert.Equal(1.5f, pop.Object.LocalScale.X);
        Seconds(0.3f);
        Assert.Equal((1, false), (pop.Object.LocalScale.X, pop.State));
    }
}
