using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;

namespace Thornveil;

/// <summary>Where a player becomes a host: on what terms his room is open. Its world is chosen in the other half.</summary>
public sealed partial class PanelMultiPlayerRoom : ViewBase
{
    public const int LongestPassword = 16;

    const int LongestName = 24, LongestDescription = 60;
    const string PublicButton = "[CLK]BtnPublic", PrivateButton = "[CLK]BtnPrivate", CountButton = "[CLK]BtnCount";

    InputField roomName = null!, password = null!, description = null!;
    bool isPrivate;
    int maxPlayerCount = 2;

    string Status { set => Find<Label>("statusText").Text = value; }

    protected override void OnInitDone()
    {
        worlds = new(Find("ContentRight/Scroll/Scroll View/Viewport/Content/roomItemTemplate"), TextsOf, OnWorldClicked);
        roomName = Field("InputRoomName", LongestName);
        description = Field("InputDesc", LongestDescription);
        password = Field("InputPassword", LongestPassword);
        password.Kind = InputKind.Pin;
        roomName.Submitted += CreateRoom;
        password.Submitted += CreateRoom;
        ShowTerms();
    }

    protected override void OnAppearStart()
    {
        roomName.Text = "";
        description.Text = "";
        RefreshLocalMaps(selectMapName: null);
    }

    protected override void OnAppearDone() => AskForWords();

    protected internal override void OnEscape() => OnlineViews.OpenLobbyPanel();

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnBack": OnlineViews.OpenLobbyPanel(); break;
            case "[CLK]BtnCreatMap": new MapListArgs(OnCreatedForRoom: RefreshLocalMaps).Show(); break;
            case "[CLK]BtnCreate": CreateRoom(); break;
            case PublicButton or PrivateButton:
                isPrivate = target.Name == PrivateButton;
                AskForWords();
                break;
            case var name when name.StartsWith(CountButton): maxPlayerCount = int.Parse(name[CountButton.Length..]) + 1; break;
        }
        ShowTerms();
    }

    /// <summary>Masks what may not be said; true if anything in the field is masked.</summary>
    static bool HoldsIllegalWords(InputField field)
    {
        field.Text = FilterHelper.FilterWordsForName(field.Text);
        return field.Text.Contains('*');
    }

    InputField Field(string name, int limit)
    {
        var field = Find<InputField>($"ContentLeft/RoomSetting/{name}");
        field.Limit = limit;
        field.ValueChanged += FilterHelper.CreateLiveMaskListener(field, FilterHelper.NameMinMatchLength);
        return field;
    }

    void ShowTerms()
    {
        Highlight(PublicButton, !isPrivate);
        Highlight(PrivateButton, isPrivate);
        for (int count = 1; count <= Wire.MaxPlayersInRoom; count++)
            Highlight($"{CountButton}{count - 1}", count == maxPlayerCount);

        void Highlight(string button, bool isChosen) => Find($"ContentLeft/{button}/Selected").Active = isChosen;
    }

    /// <summary>Puts the cursor where something must still be written.</summary>
    void AskForWords()
    {
        if (ChosenWorld is null) return;
        if (roomName.Text.Trim() == "") roomName.Activate();
        else if (isPrivate && password.Text.Trim() == "") password.Activate();
    }

    string? Objection()
    {
        if (ChosenWorld is null) return "请先选择地图";
        if (roomName.Text.Trim() == "") return "房间名称不能为空";
        if (HoldsIllegalWords(roomName)) return "房间名称具有敏感词";
        if (HoldsIllegalWords(description)) return "房间描述具有敏感词";
        if (isPrivate && password.Text.Trim() == "") return "私密房间必须填写密码";
        return HoldsIllegalWords(password) ? "密码具有敏感词" : null;
    }

    void CreateRoom()
    {
        if (ThornveilNetworkSession.Instance.HasPendingHostRoomCreation) return;
        if (Objection() is { } objection)
        {
            TipsManager.GetInstance().AddTips(objection, TipsManager.TipsType.Warning);
            AskForWords();
            return;
        }

        var result = MultiplayerWorldEnterHelper.Host(new()
        {
            HostMapName = ChosenWorld!.name,
            LevelId = ChosenWorld.levelString,
            RoomName = roomName.Text.Trim(),
            Description = description.Text.Trim(),
            Password = password.Text.Trim(),
            MaxCount = maxPlayerCount,
        });
        Status = result switch
        {
            HostingResult.Loading => "正在加载地图，地图就绪后创建房间...",
            HostingResult.WorldIncomplete => "所选地图存档不完整，无法创建房间",
            _ => "当前无法创建房间，请返回大厅后重试",
        };
    }
}
