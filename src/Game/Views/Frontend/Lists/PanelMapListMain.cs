using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <param name="OnCreatedForRoom">A room wants a new world: the list lies over it, and closes with that world's name.</param>
public sealed record MapListArgs(Action<string>? OnCreatedForRoom = null) : ViewArgs(nameof(PanelMapListMain));

/// <summary>Where to: enters the chosen world with the character who was chosen before.</summary>
public sealed class PanelMapListMain : SlotListView<MapInfo, MapListArgs>
{
    const string Details = "MapInfo/InfoGroup";

    protected override List<MapInfo> ReadAll() => MapInfo.ReadAll();
    protected override string NameOf(MapInfo map) => map.name;
    protected override bool IsDamaged(MapInfo map) => map.IsDamaged;
    protected override bool TryDelete(MapInfo map) => map.TryDelete();
    protected override int SaveTimeOf(MapInfo map) => map.time;

    protected override void ShowInSlot(SceneObject slot, MapInfo? map) => slot.Find("MapModel")!.Active = map is not null;

    protected override void ShowDetails(MapInfo? map)
    {
        Find<Label>($"{Details}/Name/ValueText").Text = map?.name ?? Nothing;
        Find<Label>($"{Details}/Seed/ValueText").Text = map?.seed.ToString() ?? Nothing;
        Find<Label>($"{Details}/Level/ValueText").Text = map?.levelString ?? Nothing;
        Find<Label>($"{Details}/Time/ValueText").Text = DateOf(map);
        Find($"{Details}/MapModelAlone").Active = map is not null;
    }

    protected override void OpenForm() => new CreateMapArgs(Create).Show();

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnBack": GoBack(); break;
            case "[CLK]BtnPlay" when Chosen is null: Tell("未选择地图"); break;
            case "[CLK]BtnPlay": Enter(Chosen); break;
            case "[CLK]BtnDelMap" when Chosen is null: Tell("未选择要删除的地图"); break;
            case "[CLK]BtnDelMap": AskToDelete(Chosen, "确定删除该地图吗？"); break;
        }
    }

    protected override void GoBack()
    {
        HideSelf();
        if (Args.OnCreatedForRoom is null) ShowView(nameof(PanelGamePortal));
    }

    void Create(MapInfo map)
    {
        if (!map.TryCreate()) Tell("创建地图失败，无法写入存档");
        else if (Args.OnCreatedForRoom is not { } tellRoom) Append(MapInfo.Read(map.name));
        else
        {
            HideSelf();
            tellRoom(map.name);
        }
    }

    void Enter(MapInfo map)
    {
        if (map.LoadHeader() is not { } header)
        {
            Tell("这个地图的存档已损坏");
            return;
        }

        SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, header);
        ShowView(nameof(PanelLoading));
        HideSelf();
    }
}
