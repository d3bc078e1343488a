using Engine.Interface;
using Engine.Scene;
using Thornveil.MapEditor;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>The main menu.</summary>
public sealed class PanelGamePortal : ViewBase
{
    const string MapEditorBetaNotice = "当前版本为测试版，先行开放，以正式版为准";

    /// <summary>Only a run that was started for the editor offers it.</summary>
    [ResetWithGame]
    public static bool ShowMapEditorEntry { get; set; }

    protected override void OnInitDone() => Find("[CLK]mapEditor").Active = ShowMapEditorEntry;

    protected override void OnAppearStart() => Find<Label>("versionT").Text = $"版本 {AppData.versionName}";

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]singlePlayer": PassAgeGate(); break;
            case "[CLK]multiPlayer": OpenRoleList(isOnline: true); break;
            case "[CLK]options": ShowView(nameof(PanelMenuSettings)); break;
            case "[CLK]cloudSave": ShowView(nameof(PanelCloudArchive)); break;
            case "[CLK]mapEditor": OpenMapEditor(); break;
            case "[CLK]upload": Upload(); break;
            case "[CLK]download": Download(); break;
            case "[CLK]logout": SDKInteractive.GetInstance().Logout(); break;
            case "[CLK]appointment": SDKInteractive.GetInstance().OpenGameDetail(); break;
        }
    }

    void PassAgeGate()
    {
        if (AppData.age >= AppData.AdultAge) OpenRoleList(isOnline: false);
        else if (AppData.age < PlayTimeRules.YoungestAge) new FcmQuitTipArgs(PlayTimeRules.TooYoung).Show();
        else Main.Instance!.FunctionWithWebTime(AdmitMinor, onFailure: () => Tell("无法获取网络时间，请稍后重试"));
    }

    void AdmitMinor(DateTime now)
    {
        // He may have gone elsewhere while the time was on its way.
        if (state != VState.appeared) return;
        if (PlayTimeRules.TimeLeft(now) is not { } left)
        {
            new FcmQuitTipArgs(PlayTimeRules.NotNow(AppData.age)).Show();
            return;
        }

        Main.Instance!.StartFCMCountDown((float)left.TotalSeconds);
        OpenRoleList(isOnline: false);
        new FcmTipArgs(PlayTimeRules.Welcome(AppData.age, left)).Show();
    }

    void OpenRoleList(bool isOnline)
    {
        new RoleListArgs(isOnline).Show();
        HideSelf();
    }

    static void OpenMapEditor() =>
        TipsManager.GetInstance().Alert(MapEditorBetaNotice, (_, isOk, _) =>
        {
            if (isOk) MapEditorSceneLoader.Enter();
        });

    /// <summary>No world runs at the title, so the archive goes as it is.</summary>
    static void Upload()
    {
        // Account files outlast the last character and world, but alone must not take the place of a cloud copy.
        if (RoleInfo.ReadAll() is [] && MapInfo.ReadAll() is [])
        {
            Tell("本地暂无存档可上传");
            return;
        }

        Tell("正在上传云存档…");
        PlatformSDKFacade.UploadCloudSave(result => TellResult("云存档上传", result));
    }

    static void Download()
    {
        Tell("正在下载云存档…");
        PlatformSDKFacade.DownloadCloudSave(result => TellResult("云存档下载", result), overwriteLocal: false);
    }

    static void TellResult(string what, PlatformResult result)
    {
        if (result.Success) Tell($"{what}成功");
        else if (PanelCloudArchive.ReasonOf(result) is { Length: > 0 } reason) Tell($"{what}失败：{reason}");
        else Tell($"{what}失败");
    }

    static void Tell(string tip) => TipsManager.GetInstance().AddTips(tip);
}
