namespace Thornveil;

/// <summary>Hands the settings to the picture.</summary>
static class GraphicsSettings
{
    /// <summary>By graphics index.</summary>
    static readonly (int Width, int Height)[] Resolutions =
        [(667, 375), (1000, 562), (1334, 750), (2001, 1125), (2334, 1312), (2334, 1312)];

    public static void Apply(SettingModel model)
    {
        if (PostEffectManager.Instance is not { } picture) return;
        var (width, height) = Resolutions.ElementAtOrDefault(model.DipIndex);
        picture.OnSetResolution(width, height);
        picture.Quality_TileOutline_Normal = picture.Quality_TileOutline_Red = (QualityEnum)model.OutLineIndex;
        picture.Quality_CreatureOutline = (QualityEnum)model.OutLineIndex;
        picture.Quality_SkyLight = (QualityEnum)model.SkyLightIndex;
        picture.Quality_SceneLight = (QualityEnum)model.SceneLightIndex;
        picture.Quality_DistortionMask = (QualityEnum)model.DistortionIndex;
        picture.Quality_GrabScreen = (QualityEnum)model.GrapIndex;
        picture.Quality_BackWall = picture.Quality_FrontWall = (QualityEnum)model.MatIndex;
        picture.Quality_BackGround = (QualityEnum)model.BgIndex;

        // Each pass makes its textures anew when it next needs them. One that seldom does would keep those of the old size.
        picture.SceneCamera.Passes.ForEach(pass => pass.Dispose());
    }
}
