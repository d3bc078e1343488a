namespace Thornveil;

/// <param name="OnCreateBack">Gets the name and the looks; there is no id yet.</param>
public sealed record CreateRoleArgs(Action<RoleInfomation> OnCreateBack) : ViewArgs(nameof(PanelCreateRole));

/// <summary>Makes a character, whose figure shows each choice at once.</summary>
public sealed class PanelCreateRole : NamingForm<CreateRoleArgs>
{
    const int HairstylesAGender = 6;

    RoleInfomation role;

    /// <summary>Among those of his gender; it stays when the gender changes.</summary>
    int hairstyleIndex;

    protected override string NameWord => "角色名";

    protected override void OnAppearStart() => ShowChoices();

    protected override void Step(string row, int step)
    {
        switch (row)
        {
            case "Sex": role.genderType = Next(role.genderType, step); break;
            case "HS": hairstyleIndex = Wrap(hairstyleIndex + step, HairstylesAGender); break;
            case "HC": role.hairColorType = Next(role.hairColorType, step); break;
            case "EC": role.eyeColorType = Next(role.eyeColorType, step); break;
        }

        ShowChoices();
    }

    protected override bool TrySubmit(string name)
    {
        Debug.Log("角色创建完成");
        Args.OnCreateBack(role with { characterName = name });
        return true;
    }

    static T Next<T>(T value, int step) where T : struct, Enum
    {
        var all = Enum.GetValues<T>();
        return all[Wrap(Array.IndexOf(all, value) + step, all.Length)];
    }

    void ShowChoices()
    {
        role.hairstyleType = (role.genderType == GenderType.F ? HairstyleType.F_1 : HairstyleType.M_1) + hairstyleIndex;
        ShowValue("Sex", RoleLookNames.GetGenderString(role.genderType));
        ShowValue("HS", RoleLookNames.GetHairName(role.hairstyleType));
        ShowValue("HC", RoleLookNames.HairColorStr(role.hairColorType));
        ShowValue("EC", RoleLookNames.EyeColorStr(role.eyeColorType));
        Find("RoleModel").GetOrAdd<RoleSurfaceController>().Show(role);
    }
}
