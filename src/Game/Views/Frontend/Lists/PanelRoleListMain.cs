using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;
using Thornveil.Platform;
using ThornveilPlayerSystem;

namespace Thornveil;

public sealed record RoleListArgs(bool IsOnline) : ViewArgs(nameof(PanelRoleListMain));

/// <summary>Who goes: alone, on to the list of worlds; together, on to the lobby.</summary>
public sealed class PanelRoleListMain : SlotListView<RoleInfo, RoleListArgs>
{
    const string Details = "RoleInfo/InfoGroup";

    protected override List<RoleInfo> ReadAll()
    {
        var roles = RoleInfo.ReadAll();
        string leftOut = string.Join("、", RoleInfo.ReadNamesLeftOut());
        if (leftOut != "" && Log.IsNews(leftOut)) Tell($"没有列出「{leftOut}」：角色文件夹的名字只能是数字");
        return roles;
    }

    protected override string NameOf(RoleInfo role) => role.name;
    protected override bool IsDamaged(RoleInfo role) => role.IsDamaged;
    protected override bool TryDelete(RoleInfo role) => role.TryDelete();
    protected override int SaveTimeOf(RoleInfo role) => role.Saved.saveTime;

    protected override void ShowInSlot(SceneObject slot, RoleInfo? role) => ShowFigure(slot.Find("RoleModel")!, role);

    protected override void ShowDetails(RoleInfo? role)
    {
        Find<Label>($"{Details}/Name/ValueText").Text = role?.name ?? Nothing;
        Find<Label>($"{Details}/Sex/ValueText").Text =
            role is null ? Nothing : RoleLookNames.GetGenderString(role.Saved.genderType);
        Find<Label>($"{Details}/SD/ValueText").Text = DateOf(role);
        ShowFigure(Find($"{Details}/RoleModelAlone"), role);
    }

    protected override void OpenForm() => new CreateRoleArgs(role => RoleRegistration.Create(role, OnCreated)).Show();

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnBack": GoBack(); break;
            case "[CLK]BtnPlay" when Chosen is null: Tell("未选择角色"); break;
            case "[CLK]BtnPlay": Play(Chosen); break;
            case "[CLK]BtnDelRole" when Chosen is null: Tell("未选择要删除的角色"); break;
            case "[CLK]BtnDelRole": AskToDelete(Chosen, $"确定删除[{Chosen.name}]角色吗？"); break;
        }
    }

    protected override void GoBack()
    {
        if (ThornveilNetworkSession.Instance is { State: SessionState.Connecting } session) session.Disconnect();
        HideSelf();
        ShowView(nameof(PanelGamePortal));
    }

    static void ShowFigure(SceneObject place, RoleInfo? role)
    {
        place.Active = role is not null;
        if (role is not null) place.GetOrAdd<RoleSurfaceController>().Show(role.Saved);
    }

    /// <summary>A server may answer after the list has gone; it finds him on the disk the next time.</summary>
    void OnCreated(RoleInfo role)
    {
        if (state == VState.appeared) Append(role);
    }

    void Play(RoleInfo role)
    {
        World.Default!.GetSystem<PlayerDataSystem>().SetCurCharactorId(role.id);
        if (Args.IsOnline)
        {
            ThornveilNetworkSession.Instance.RememberSelectedRole(role.id, role.name, (int)role.Saved.genderType);
            ThornveilNetPortalTestHelper.Ensure().BeginFromPortal();
            return;
        }

        new MapListArgs().Show();
        HideSelf();
    }
}
