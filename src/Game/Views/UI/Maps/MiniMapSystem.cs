namespace Thornveil;

/// <summary>What the player has seen of the world.</summary>
public static class MiniMapSystem
{
    /// <summary>Three bytes, as the save holds them. Black is unexplored.</summary>
    public record struct Color(byte r, byte g, byte b);

    /// <summary>By cell index.</summary>
    public static Color[] oldWorldColorArray { get; private set; } = [];

    /// <summary>A new world: nothing of it is explored.</summary>
    public static void ResetColors()
    {
        int cells = TileManager.Instance.Height * TileManager.Instance.Width;
        if (oldWorldColorArray.Length == cells) Array.Clear(oldWorldColorArray);
        else oldWorldColorArray = new Color[cells];
    }

    internal static void Forget() => oldWorldColorArray = [];
}
