namespace Thornveil;

public enum QualityEnum { VeryLow, Low, Medium, High, VeryHigh, Ultra }

/// <summary>The name under which a pass asks for its quality.</summary>
public enum RenderFeatureTypeEnum
{
    None, TileOutline, TileOutlineRed, CreatureOutline, SkyLight, SceneLight,
    DistortionMask, GrabScreen, BackWall, FrontWall, BackGround,
}

public static class RenderQuality
{
    /// <summary>How many times its base size a pass's texture is each way: 1 to 3.5.</summary>
    public static float TextureFactor(this RenderFeatureTypeEnum id) =>
        QualityOf(id) is { } quality && Enum.IsDefined(quality) ? 1 + (int)quality / 2f : 1;

    /// <summary>The same for a copy of the scene; null when it is not scaled at all.</summary>
    public static float? GetQualityScale(this RenderFeatureTypeEnum id)
    {
        if (QualityOf(id) is not { } quality) return null;
        if (quality == QualityEnum.VeryLow) return 0.75f;
        return Enum.IsDefined(quality) ? 0.5f + (int)quality / 2f : 1.5f;
    }

    static QualityEnum? QualityOf(RenderFeatureTypeEnum id) =>
        id == RenderFeatureTypeEnum.None ? null : PostEffectManager.Instance?.GetQuality(id);
}
