using Engine.Interface;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

// The player's worlds, of which one becomes the room. It may be a new one, but not one that has lost a part.
public sealed partial class PanelMultiPlayerRoom
{
    const string Details = "Scroll/Scroll View/Viewport/Content/roomItemTemplate";

    RowList<MapInfo> worlds = null!;

    MapInfo? ChosenWorld { get; set; }

    /// <param name="selectMapName">Without one the last choice stays, or else the first world is chosen.</param>
    public void RefreshLocalMaps(string? selectMapName)
    {
        List<MapInfo> all = [.. MapInfo.ReadAll().OrderByDescending(CanBeHosted).ThenByDescending(world => world.time)];
        worlds.Show(all);
        SelectMap(all.Find(world => world.name == (selectMapName ?? ChosenWorld?.name)) ?? all.FirstOrDefault());
    }

    static (string, string)[] TextsOf(MapInfo world) =>
    [
        ("txtRoomId", world.name),
        ("txtLevelId", world.levelString),
        ("txtPlayerCount", $"种子 {world.seed}"),
        ("txtTime", $"{DateTimeUtils.TimestampToLocalDateTime(world.time):yyyy-MM-dd HH':'mm':'ss}"),
    ];

    static bool CanBeHosted(MapInfo world) => ThornveilLoadSystem.CanBeHosted(world.name);

    void OnWorldClicked(MapInfo world)
    {
        SelectMap(world);
        if (!CanBeHosted(world))
            TipsManager.GetInstance().AddTips(MultiplayerWorldEnterHelper.HostMapIncompleteTip, TipsManager.TipsType.Warning);
    }

    void SelectMap(MapInfo? world)
    {
        // What was written was about another world.
        if (world?.name != ChosenWorld?.name)
            foreach (var field in new[] { roomName, password, description }) field.Text = "";

        ChosenWorld = world;
        Find<Label>($"{Details}/txtMapName").Text = world?.name ?? "无";
        Find<Label>($"{Details}/txtMapLevel").Text = world?.levelString ?? "无";
        foreach (var (row, shown) in worlds.Shown) row.Find("Selected")!.Active = shown == world;
        Status = world is null ? "没有本地地图，请先创建地图" : "请选择地图并设置房间信息";
        AskForWords();
    }
}
