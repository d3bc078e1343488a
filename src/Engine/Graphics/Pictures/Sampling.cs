namespace Engine.Graphics;

/// <summary>How a texture is read between and beyond its pixels. The default is smooth, with the edges extended.</summary>
public readonly record struct Sampling(
    bool RepeatAcross = false, bool RepeatDown = false, bool Mipmaps = false, bool Blocky = false)
{
    /// <summary>Reads the nearest mipmap instead of blending two: half the work, for pictures whose size never glides.</summary>
    public bool OneLevel { get; init; }

    /// <summary>For drawings that are shown at many sizes.</summary>
    public static readonly Sampling Picture = new(Mipmaps: true);

    public static readonly Sampling Pattern = new(RepeatAcross: true, RepeatDown: true, Mipmaps: true);

    /// <summary>Repeats sideways; below, its lowest row is extended.</summary>
    public static readonly Sampling Landscape = new(RepeatAcross: true, Mipmaps: true) { OneLevel = true };
}
