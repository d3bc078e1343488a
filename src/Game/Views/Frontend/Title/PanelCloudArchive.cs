using Engine.Interface;
using Engine.Scene;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>Copies all saves to the channel's cloud and back. Both overwrite, so each is asked about first.</summary>
public sealed class PanelCloudArchive : ViewBase
{
    static readonly Color SuccessColor = new(0.18f, 0.72f, 0.24f), FailureColor = new(0.82f, 0.18f, 0.18f);
    static readonly Color PendingColor = new(1, 0.78f, 0.12f);

    const string NoService = "这个版本没有云存档服务";

    Label uploadTips = null!, downloadTips = null!;
    bool busy;

    static bool HasService => PlatformSDKFacade.Host.Channel?.CloudSave.IsSupported == true;

    /// <summary>In words for the player.</summary>
    public static string? ReasonOf(PlatformResult failure) => HasService ? failure.Message : NoService;

    protected override void OnInitDone()
    {
        uploadTips = Find<Label>("TxtUpTips");
        downloadTips = Find<Label>("TxtDownTips");
    }

    protected override void OnAppearStart()
    {
        busy = false;
        uploadTips.Text = downloadTips.Text = "";
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnUpload": ShowConfirm("上传将会覆盖云端存档，确认上传？", Upload); break;
            case "[CLK]BtnDownload": ShowConfirm("下载将会覆盖本地存档，确认下载？", () => Download(overwriteLocal: false)); break;
            case "[CLK]BtnBack": HideSelf(); break;
        }
    }

    /// <summary>Only a press on "确认" is a yes, however else the question may end.</summary>
    void ShowConfirm(string message, Action confirmed)
    {
        if (!busy) TipsManager.GetInstance().AlertLeftOk(message, rightLabel: "确认", leftLabel: "取消", large: false, OnAnswer);

        void OnAnswer(SceneObject? target, bool isCancelled, object?[]? args)
        {
            if (!isCancelled && !busy) confirmed();
        }
    }

    void Upload()
    {
        busy = true;
        Show(uploadTips, "正在上传…", PendingColor);
        PlatformSDKFacade.UploadCloudSave(result =>
        {
            busy = false;
            ShowResult(uploadTips, "上传", "upload", result);
        });
    }

    void Download(bool overwriteLocal)
    {
        busy = true;
        Show(downloadTips, "正在下载…", PendingColor);
        PlatformSDKFacade.DownloadCloudSave(OnDownloaded, overwriteLocal);
    }

    void OnDownloaded(PlatformResult result)
    {
        busy = false;
        Show(downloadTips, "", FailureColor);
        if (state != VState.appeared) return;
        if (result.Code == CloudCode.TooSoon) TipsManager.GetInstance().Alert("云存档操作间隔至少为 3 秒，请稍后再试。", null);
        else if (result.Code != CloudCode.LocalIsNewer) ShowResult(downloadTips, "下载", "download", result);
        else ShowConfirm("本地存档比云端新，下载后会覆盖新存档，确认覆盖？", () => Download(overwriteLocal: true));
    }

    static void ShowResult(Label line, string what, string operation, PlatformResult result)
    {
        Show(line, result.Success ? $"{what}成功" : $"{what}失败", result.Success ? SuccessColor : FailureColor);
        if (result.Success) return;
        Debug.LogWarning($"[CloudSave] {operation} failed: {result.Message}");
        if (!HasService) TipsManager.GetInstance().AddTips(NoService);
    }

    /// <summary>The answer may come after the panel has gone.</summary>
    static void Show(Label line, string text, Color color)
    {
        if (!line.Alive()) return;
        line.Text = text;
        line.Color = color;
    }
}
