namespace Thornveil;

/// <summary>What the player reads for each part of a character's look.</summary>
public static class RoleLookNames
{
    static readonly string[] Genders = ["男", "女"];
    static readonly string[] HairColors = ["棕色", "深棕色", "浅棕色", "金色", "银色", "黑色", "红色", "橘色", "白色"];
    static readonly string[] EyeColors = ["黑色", "蓝色", "棕色", "绿色", "橘色", "紫色", "红色", "紫罗兰色"];

    public static string GetGenderString(GenderType gender) => Genders.ElementAtOrDefault((int)gender) ?? "妖怪";
    public static string HairColorStr(HairColorType color) => HairColors.ElementAtOrDefault((int)color) ?? "未定义";
    public static string EyeColorStr(EyeColorType color) => EyeColors.ElementAtOrDefault((int)color) ?? "未定义";

    public static string GetHairName(HairstyleType style) => style switch
    {
        >= HairstyleType.M_1 and <= HairstyleType.M_6 => $"男发型{style - HairstyleType.MALE_HAIRSTYLE}",
        >= HairstyleType.F_1 and <= HairstyleType.F_6 => $"女发型{style - HairstyleType.FEMALE_HAIRSTYLE}",
        _ => "未知",
    };
}
