using Engine.Scene;

namespace Thornveil;

/// <summary>How any part of the game tells the player something or asks for an answer. Each call only shows a view.</summary>
public sealed class TipsManager
{
    public enum TipsType { Finish, Warning }

    /// <summary>
    /// Called once the alert has closed, or with a no when another has taken its place. Target and follow data come back as they
    /// were given.
    /// </summary>
    public delegate void OnClickCallBack(SceneObject? callBackTarget, bool isOk, object?[]? args);

    /// <param name="inputStr">Null when the left button was pressed.</param>
    public delegate void OnInputDialogCallBack(SceneObject? callBackTarget, string? inputStr, object?[]? args);

    const string Ok = "确定", Cancel = "取消";

    static readonly TipsManager instance = new();

    public static TipsManager GetInstance() => instance;

    /// <summary>Short words that rise and go.</summary>
    /// <param name="blur">They answer a click in a panel that blurs all else, and have a view of their own.</param>
    public void AddTips(string content, bool blur = false) => AddTips(content, TipsType.Finish, inQueue: true, blur);

    /// <param name="inQueue">False shows them at once, even if they cover others.</param>
    public void AddTips(string content, TipsType t, bool inQueue = true, bool blur = false) =>
        new TipArgs(content, inQueue) { View = blur ? ViewName.PanelTipsBlur : ViewName.PanelTips }.Show();

    /// <summary>A message with one button.</summary>
    public void Alert(
        string content, OnClickCallBack? onClickCallBack, SceneObject? callBackTarget = null, object?[]? followData = null) =>
        Alert(content, Ok, null, onClickCallBack, callBackTarget, followData);

    /// <summary>A question whose yes is the right button. A button without a label is left out.</summary>
    public void Alert(
        string content, string? rightLabel, string? leftLabel, OnClickCallBack? onClickCallBack,
        SceneObject? callBackTarget = null, object?[]? followData = null, bool disableBgClickClose = false) =>
        new AlertArgs(content, rightLabel, leftLabel, onClickCallBack)
        {
            CallBackTarget = callBackTarget,
            FollowData = followData,
            StaysOpen = disableBgClickClose,
        }.Show();

    /// <summary>Asks before something is done. The other button only closes the question.</summary>
    /// <param name="tile">The tile that asks, if one does.</param>
    public void Confirm(string question, Action onYes, string yes = Ok, OpenedTile? tile = null)
    {
        OnClickCallBack answer = (_, isYes, _) =>
        {
            if (isYes) onYes();
        };
        new AlertArgs(question, yes, Cancel, answer) { Tile = tile }.Show();
    }

    /// <summary>A question whose yes is the left button. Only a button answers it.</summary>
    public void AlertLeftOk(
        string content, string? rightLabel, string? leftLabel, bool large, OnClickCallBack? onClickCallBack,
        SceneObject? callBackTarget = null, object?[]? followData = null) =>
        new AlertArgs(content, rightLabel, leftLabel, onClickCallBack)
        {
            View = large ? ViewName.PanelAlertLargeLeftOK : ViewName.PanelAlertLeftOk,
            CallBackTarget = callBackTarget,
            FollowData = followData,
        }.Show();

    /// <param name="content">Shown in the field until something is written.</param>
    public void InputDialog(
        string? content, OnInputDialogCallBack? onInputDialogCallBack,
        SceneObject? callBackTarget = null, object?[]? followData = null) =>
        InputDialog(content, Ok, null, onInputDialogCallBack, callBackTarget, followData);

    public void InputDialog(
        string? content, string? rightLabel, string? leftLabel, OnInputDialogCallBack? onInputDialogCallBack,
        SceneObject? callBackTarget = null, object?[]? followData = null) =>
        new InputDialogArgs(content, rightLabel, leftLabel, onInputDialogCallBack)
        {
            CallBackTarget = callBackTarget,
            FollowData = followData,
        }.Show();
}
