using System.Collections;
using System.Xml.Linq;
using Engine.Graphics;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Vesk.Framework;
using Vesk.Utils;

namespace Thornveil.Gallery;

/// <summary>Two scenes and three panels that come, stack and go; the tips and dialogs.</summary>
sealed class ViewPages : IPages
{
    const float Beat = 1;

    const string Registry = """
        <views>
          <scenes>
            <view csName="DemoMorning" res="demo/Morning" bgStyle="0" showStyle="0" layerIndex="0" cache="0" adaptiveScreen="1"/>
            <view csName="DemoEvening" res="demo/Evening" bgStyle="0" showStyle="15" layerIndex="0" cache="0" adaptiveScreen="1"
                  backScenes="DemoMorning"/>
          </scenes>
          <panels>
            <view csName="DemoPopup" res="demo/Popup" bgStyle="2" showStyle="1" layerIndex="1" cache="0" adaptiveScreen="1"/>
            <view csName="DemoDimmed" res="demo/Dimmed" bgStyle="5" showStyle="5" layerIndex="2" cache="1" adaptiveScreen="1"/>
            <view csName="DemoBlurred" res="demo/Blurred" bgStyle="7" showStyle="3" layerIndex="2" cache="4" adaptiveScreen="1"/>
          </panels>
        </views>
        """;

    static readonly Dictionary<string, string> Skins = new()
    {
        ["Morning"] = "<skin><dawn/></skin>",
        ["Evening"] = "<skin><dawn light='#8E7CC8' sun='#FFB08C' place='392,176'/></skin>",
        ["Popup"] = Panel("760,480", "弹出来", "旁边点一下，它就走了。"),
        ["Dimmed"] = Panel("600,380", "暗下去", "后面的都暗了。"),
        ["Blurred"] = Panel("440,280", "看不清", "后面的都模糊了。"),
    };

    static readonly Action[] Story =
    [
        () => Views.ShowView<DemoEvening>(), () => Views.ShowView<DemoPopup>(),
        () => Views.ShowView<DemoDimmed>(), () => Views.ShowView<DemoBlurred>(),
        () => Views.HideTopView(), () => Views.HideAllPanelViews(), () => Views.GoBackScene(),
    ];

    static ViewCore Views => Facade.Instance.ViewCore;
    static TipsManager Tips => TipsManager.GetInstance();

    public IEnumerable<Page> All =>
    [
        Showing("story", seconds: 4.8f, root => root.Add<RoutineHost>().StartRoutine(Tell())),
        Showing("popup", Beat, _ => Views.ShowView<DemoPopup>()),
        Showing("dimmed", Beat, _ => Views.ShowView<DemoDimmed>()),
        Showing("blurred", Beat, _ => Views.ShowView<DemoBlurred>()),
        Showing("bars", Beat, _ => SqueezeBetweenBars()),
        Showing("tips", Beat, _ => Array.ForEach(["合成成功", "背包满了！"], tip => Tips.AddTips(tip))),
        Showing("alert", Beat, _ => Tips.Alert("真的要删掉这个世界吗？", "删掉", "留着", null)),
        Showing("input", Beat, _ => Tips.InputDialog("牌子上写什么？", "写好了", "算了", null)),
    ];

    static string Panel(string page, string title, string words) =>
        $"<skin page='{page}'><frame title='{title}'/><close name='[CLK]Cls'/><text style='heading'>{words}</text></skin>";

    static Page Showing(string name, float seconds, Action<SceneObject> show) => new($"panels/{name}", root =>
    {
        TypeRegistry.Register(typeof(ViewPages).Assembly);
        Assets.Provide("demo/", skin => SkinFile.Parse(Skins[skin], skin));
        Views.Init(Startup.CreateCanvas(), ResourcePaths.ViewRegistry);
        Views.ReadAttris(XDocument.Parse(Registry));
        Views.ShowView<DemoMorning>();
        show(root);
    })
    { Seconds = seconds };

    static void SqueezeBetweenBars()
    {
        ScreenAdapt.Instance.Init(
            dynamicAdapt: true, Screen.DesignHeight, fixedIsHeight: true, 1, Screen.NarrowestAspect, bars: true);
        ScreenAdapt.Instance.ApplyRectTransform(Views.UIRoot.Box());
        Views.ShowView<DemoDimmed>();
    }

    static IEnumerator Tell()
    {
        for (int step = 0; ; step++)
        {
            yield return Wait.RealSeconds(Beat);
            Story[step % Story.Length]();
        }
    }

    sealed class RoutineHost : Behaviour;

    abstract class DemoView : ViewBase
    {
        protected override void OnCLK(SceneObject target) => Back();
    }

    sealed class DemoMorning : DemoView;
    sealed class DemoEvening : DemoView;
    sealed class DemoPopup : DemoView;
    sealed class DemoDimmed : DemoView;
    sealed class DemoBlurred : DemoView;
}
