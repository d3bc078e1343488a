using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;

namespace Thornveil;

/// <summary>Says what is wrong with the room and how long that may last. It lies over everything and cannot be closed.</summary>
public sealed class RoomReconnectCountdownOverlay : Behaviour
{
    const int OverlaySortingOrder = 32700;
    const float WidestLabel = 620, PanelSpriteScale = 0.5f;

    static readonly Vector2 Padding = new(100, 40), SmallestPanel = new(360, 88);

    int? shownSeconds;

    static RoomTrouble Trouble => ThornveilNetworkSession.Instance.Trouble;

    /// <summary>From now on there is an overlay for as long as there is trouble.</summary>
    public static void FollowTheSession()
    {
        SceneObject? shown = null;
        Trouble.Changed += () =>
        {
            shown?.DestroyNow();
            shown = Trouble.Current is null ? null : Create();

            // A question that was asked before the trouble may make no sense after it.
            if (shown is null) Facade.Instance.ViewCore.HideView(nameof(PanelAlert));
        };
    }

    protected override void OnCreate() => Refresh();

    protected override void OnUpdate() => Refresh();

    static SceneObject Create()
    {
        var overlay = ResFacade.Instantiate($"UI/{nameof(RoomReconnectCountdownOverlay)}", Facade.Instance.ViewCore.UIRoot)!;
        overlay.Layer = Canvas.AboveBlurLayer;
        overlay.Add(new CanvasOrder { Layer = int.MaxValue, Order = OverlaySortingOrder });
        overlay.Add<RoomReconnectCountdownOverlay>();
        return overlay;
    }

    static string Words(CountdownMode? mode, int seconds) => mode switch
    {
        CountdownMode.SelfReconnect => $"连接已断开，正在尝试重连房间\n剩余 {seconds} 秒后未重连将自动退出房间",
        CountdownMode.HostOfflineReconnect => $"房主已掉线，当前不可操作\n剩余 {seconds} 秒后未重连将自动解散房间",
        CountdownMode.HostExited => $"房主已退出，{seconds}秒后将自动返回主菜单",
        _ when !QuickStart.IsPlaying => "房主即将退出",
        _ => "房主即将退出，当前世界已暂停",
    };

    void Refresh()
    {
        if (shownSeconds == Trouble.RemainingReconnectSeconds) return;
        shownSeconds = Trouble.RemainingReconnectSeconds;

        var label = Object.Find("Label")!.Get<Label>()!;
        label.Text = Words(Trouble.Current, shownSeconds.Value);
        var panel = Vector2.Max(label.Measure(WidestLabel) + Padding, SmallestPanel);
        label.Box.SizeDelta = panel - Padding / 2;
        Object.Find("Panel")!.Box().SizeDelta = panel / PanelSpriteScale;
    }
}
