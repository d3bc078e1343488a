using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;

namespace Thornveil;

public sealed record RoomInfoArgs(RoomSummary Room) : ViewArgs(nameof(PanelMultiPlayerMapInfo));

/// <summary>One room of the lobby up close, and the way in. After a refusal it stays for another try.</summary>
public sealed class PanelMultiPlayerMapInfo : ViewBase<RoomInfoArgs>
{
    InputField password = null!;
    bool isJoining;

    protected override void OnInitDone()
    {
        password = Find<InputField>("ContentLeft/RoomSetting/InputPassword");
        password.Kind = InputKind.Pin;
        password.Limit = PanelMultiPlayerRoom.LongestPassword;
        password.Submitted += Join;
    }

    protected override void OnAppearStart()
    {
        var room = Args.Room;
        Display("InputRoomName", room.ShownName());
        Display("InputLevel", room.ShownLevel());
        Display("InputDesc", room.ShownDescription());

        password.Object.Active = room.HasPassword;
        Find("ContentLeft/TitlePassword").Active = room.HasPassword;
    }

    protected override void OnAppearDone() => AskForPassword();

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]BtnBack") HideSelf();
        else if (target.Name == "[CLK]BtnCreate") Join();
    }

    void AskForPassword()
    {
        password.Text = "";
        if (Args.Room.HasPassword) password.Activate();
    }

    void Display(string name, string text) => Find<Label>($"ContentLeft/RoomSetting/{name}").Text = text;

    void Join()
    {
        if (isJoining) return;
        if (Args.Room.IsFull)
        {
            TipsManager.GetInstance().AddTips("房间已满");
            return;
        }

        isJoining = true;
        MultiplayerWorldEnterHelper.Join(Args.Room.RoomId, password.Text.Trim(), hasJoined =>
        {
            isJoining = false;
            if (!hasJoined && state == VState.appeared) AskForPassword();
        });
    }
}
