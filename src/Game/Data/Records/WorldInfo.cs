namespace Thornveil;

/// <summary>What the world list knows of a world.</summary>
public record struct WorldInfo
{
    /// <summary>Also the name of its save folder. Empty for the world of a guest in somebody's room.</summary>
    public string worldName { readonly get => field ?? ""; set; }

    /// <summary>The row around which the generator laid the ground.</summary>
    public short worldGroundI;

    /// <summary>0 lets the generator draw one.</summary>
    public uint seed;

    public byte difficult;
    public uint mapType;

    /// <summary>Unix seconds.</summary>
    public int saveTime;

    /// <summary>Seconds played; 0 for a world that has yet to be generated.</summary>
    public float worldTime;
}
