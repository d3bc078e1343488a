using Engine.Scene;

namespace Thornveil;

/// <param name="InQueue">False shows the words at once, even if they cover others.</param>
public sealed record TipArgs(string Content, bool InQueue = true) : ViewArgs(ViewName.PanelTips);

/// <summary>A question with up to two buttons; one without a label is left out.</summary>
public abstract record DialogArgs(string View, string? Content, string? RightLabel, string? LeftLabel) : ViewArgs(View)
{
    /// <summary>It comes back with the answer, as <see cref="FollowData"/> does.</summary>
    public SceneObject? CallBackTarget { get; init; }

    public object?[]? FollowData { get; init; }

    /// <summary>What asks. Once he has left it or died, the question closes and counts as unanswered.</summary>
    public OpenedTile? Tile { get; init; }
}

public sealed record AlertArgs(string? Content, string? RightLabel, string? LeftLabel, TipsManager.OnClickCallBack? CallBack)
    : DialogArgs(ViewName.PanelAlert, Content, RightLabel, LeftLabel)
{
    /// <summary>Only its buttons close it.</summary>
    public bool StaysOpen { get; init; }
}

/// <param name="Content">Shown in the field as a hint.</param>
public sealed record InputDialogArgs(
    string? Content, string? RightLabel, string? LeftLabel, TipsManager.OnInputDialogCallBack? CallBack)
    : DialogArgs(ViewName.PanelInputDialog, Content, RightLabel, LeftLabel)
{
    /// <summary>The field begins with the content written in it.</summary>
    public bool Prefill { get; init; }

    /// <summary>
    /// What is written is for others to read, and so is kept short and has its listed words masked. It may have several lines.
    /// </summary>
    public bool IsPublic { get; init; }
}
