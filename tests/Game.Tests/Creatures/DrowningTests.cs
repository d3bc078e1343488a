using ThornveilCreatureComponent;
using ThornveilPlayerSystem;

namespace Thornveil.Tests;

public class DrowningTests : CreatureStage
{
    [Fact]
    public void UnderALidABoarDrownsAndAFishDoesNot()
    {
        var marks = Draw(
            "#############",
            "#~~~~~#~~~~~#",
            "#~~~~~#~~f~~#",
            "#~~b~~#~~~~~#");
        AddPlayer(30);
        var boar = Add(CreatureIDConst.BOAR, marks['B']);
        var fish = Add(CreatureIDConst.DRAGONFISH, marks['F']);
        FramesUntil(() => boar.Has<OxygenCpt>());
        boar.Get<OxygenCpt>().value = 0;

        FramesUntil(() => boar.Get<CreatureInfomationComponent>().hp < boar.Row.Hp, maxFrames: 180);
        Assert.False(fish.Has<OxygenCpt>());
    }
}
