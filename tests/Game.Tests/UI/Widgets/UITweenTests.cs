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

    [Fact]
    public void ARelativeMoveCountsFromWhereTheNodeFirstStoodAndLeavesTheOtherAxisAlone()
    {
        var box = Node(10, 10).Box();
        box.AnchoredPosition = new(100, 20);
        var move = box.Object.Add(new UITweenPosition { relative = true, y = false, outValue = new(50, 50), timeOut = 0.2f });
        for (int round = 1; round <= 2; round++)
        {
            move.ForceOut();
            box.AnchoredPosition += Vector2.UnitY;
            Seconds(0.3f);
            Assert.Equal(new(150, 20 + round), box.AnchoredPosition);
        }
    }

    [Fact]
    public void APictureFadesWithoutLosingItsColourAndThenHides()
    {
        var image = Node(10, 10).Add(new Image { Color = new(1, 0, 0) });
        image.Object.Add(new UITweenImageAlpha { timeOut = 0.2f, disactiveWhenOut = true }).Out();
        Seconds(0.3f);
        Assert.Equal((new Color(1, 0, 0).WithAlpha(0), false), (image.Color, image.Object.Active));
    }

    [Fact]
    public void ALabelKeepsItsOwnGradientUntilTheFirstChange()
    {
        TextGradient own = new(Color.White, Color.Black), lit = new(new(1, 0, 0), new(0, 0, 1));
        var label = Node(10, 10).Add(new Label { Gradient = own });
        var tween = label.Object.Add(new UITweenTMP { inValue = lit });
        Frames(2);
        Assert.Equal(own, label.Gradient);
        tween.State = true;
        Frames();
        Assert.Equal(lit, label.Gradient);
    }
}
