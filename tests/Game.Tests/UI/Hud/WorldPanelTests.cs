using System.Xml.Linq;
using Engine.Interface;
using Engine.Resources;
using ThornveilPlayerComponent;

namespace Thornveil.Tests;

public sealed class WorldPanelTests : HudFixture
{
    /// <summary>Does nothing of its own to be closed, like a panel that somebody might add.</summary>
    sealed class PanelGreeting : ViewBase;

    public WorldPanelTests()
    {
        TypeRegistry.Register(typeof(PanelGreeting).Assembly);
        Views.ReadAttris(XDocument.Parse("""
            <views><scenes/><panels>
              <view csName="PanelGreeting" res="test/greeting" bgStyle="4" showStyle="1" layerIndex="2" cache="4"/>
            </panels></views>
            """));
        Assets.Provide("test/greeting", _ => SkinFile.Parse("<skin size='200,100'/>"));
    }

    static bool IsOpen(string panel) => Views.GetActiveView(panel) is not null;

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AnyPanelClosesWhenThePlayerDiesOrLeavesTheWorld(bool leaves)
    {
        Views.ShowView<PanelGreeting>();
        Seconds(1);
        if (leaves) Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        else Entities.Get<PlayerInfomationComponent>(Player).hp = 0;
        Seconds(2);
        Assert.False(IsOpen(nameof(PanelGreeting)));
    }

    [Fact]
    public void SettingsQuestionsAndTipsStayWhenThePanelsClose()
    {
        Views.ShowView<PanelGreeting>();
        Views.ShowView<PanelGameSettings>();
        TipsManager.GetInstance().Confirm("走吗？", () => { });
        TipsManager.GetInstance().AddTips("风起了");
        TilePanels.CloseAll();
        Seconds(1);
        string[] panels = [nameof(PanelGreeting), nameof(PanelGameSettings), nameof(PanelAlert), nameof(PanelTips)];
        Assert.Equal([false, true, true, true], panels.Select(IsOpen));
    }

    [Fact]
    public void TheTitlesOwnPanelsStay()
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        FramesUntil(() => IsOpen(ViewName.PanelGamePortal));
        TilePanels.CloseAll();
        Seconds(1);
        Assert.True(IsOpen(ViewName.PanelGamePortal));
    }
}
