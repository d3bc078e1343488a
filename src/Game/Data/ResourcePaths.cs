using Engine.Resources;

namespace Thornveil;

/// <summary>
/// Where the resource paths of the game's vocabulary lead below the content folder. A path that no rule matches, such as
/// "Thornveil/Config/…" and "Thornveil/Audio/…", is a file as it stands or is built by a provider.
/// </summary>
public static class ResourcePaths
{
    public const string Views = "Thornveil/Views/", ViewRegistry = Views + "Views";

    const string Skins = "interface/skins/";

    /// <summary>The longest beginning wins.</summary>
    static readonly (string Beginning, string Folder)[] Rules =
    [
        (AtlasName.Item, "items"),
        (AtlasName.UI1, "interface"),
        ("interface/item/", "items/"),
        ("Thornveil/AchievementIcons/", "items/"),
        ("Thornveil/MapMarkers/", "interface/"),

        (ViewRegistry, ViewRegistry),
        (Views, Skins),
        ("Thornveil/Views/Tips/", Skins),
        ("Thornveil/UI/", Skins),
        ("UI/", Skins),

        ("Thornveil/ABResources/Bg/", "backgrounds/"),
        ("Thornveil/ABResources/Effect/", "effects/"),
        ("Thornveil/ABResources/VFX/", "effects/"),

        ("Thornveil/Image/Liquid/TX Liquid Lava Base", "ground/lava-base"),
        ("Thornveil/Image/Liquid/TX Liquid Lava Dot ", "ground/lava-dots-"),
    ];

    internal static void Redirect()
    {
        foreach (var (beginning, folder) in Rules) Assets.Redirect(beginning, folder);
    }
}
