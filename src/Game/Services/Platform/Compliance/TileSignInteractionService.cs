using System.Collections;
using Thornveil.Network;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>
/// Using a sign: reading it or writing on it. A text is stored only once the platform's filter has
/// passed it.
/// </summary>
public static class TileSignInteractionService
{
    const string SensitiveTip = "留言包含敏感词";

    /// <summary>What the input dialog puts in place of a sensitive word.</summary>
    const char Mask = '*';

    static TipsManager Tips => TipsManager.GetInstance();

    public static void Open(OpenedTile sign)
    {
        string message = new TileSignExtraData(sign.Root.ExtraData).message;
        TipsManager.OnClickCallBack answer = (_, wantsToEdit, _) =>
        {
            if (wantsToEdit) Ask(sign, message, "保存", "取消", isEditing: true);
        };
        if (message == "") Ask(sign, "请留下留言（最多 50 字）", "确定", leftLabel: null, isEditing: false);
        else new AlertArgs(message, "修改", "关闭", answer) { Tile = sign }.Show();
    }

    static void Ask(OpenedTile sign, string text, string rightLabel, string? leftLabel, bool isEditing)
    {
        TipsManager.OnInputDialogCallBack answer = (_, input, _) => OnInputSubmitted(sign, input);
        new InputDialogArgs(text, rightLabel, leftLabel, answer) { Prefill = isEditing, IsPublic = true, Tile = sign }.Show();
    }

    static void OnInputSubmitted(OpenedTile sign, string? input)
    {
        if (input is null) return;
        string message = TileSignExtraData.Normalize(input);
        if (input.Contains(Mask)) Tips.AddTips(SensitiveTip);
        else if (message == "") Tips.AddTips("留言不能为空");
        else if (SDKInteractive.Current is { } sdk) sdk.StartRoutine(FilterAndPersist(sdk, sign, message));
        else Tips.AddTips("留言审核服务不可用，请稍后重试");
    }

    static IEnumerator FilterAndPersist(SDKInteractive sdk, OpenedTile sign, string message)
    {
        (int Code, bool HasSensitiveWord) verdict = default;
        yield return sdk.FilterSensitiveWords(message, (code, hasSensitiveWord) => verdict = (code, hasSensitiveWord));

        if (verdict.Code != SDKInteractive.Success) Tips.AddTips("留言审核失败，请稍后重试");
        else if (verdict.HasSensitiveWord) Tips.AddTips(SensitiveTip);
        else if (sign.StillStands)
        {
            byte[] bytes = new TileSignExtraData { message = message }.InCode();
            TileExtraDataNetSync.PersistTileExtraData(sign.Root.I, sign.Root.J, TileTypeConst.Sign, bytes);
            Tips.AddTips("留言已保存");
        }
    }
}
