namespace Thornveil.Network;

/// <summary>Brings what another game has said into the range that the rules and the figures can bear.</summary>
public static class Hearsay
{
    public static T Known<T>(T value) where T : struct, Enum => Enum.IsDefined(value) ? value : default;

    /// <summary>A unit may be outside the world, but not far.</summary>
    public static Vector2 NearTheWorld(Vector2 place)
    {
        var world = new Vector2(TileManager.Instance.Width, TileManager.Instance.Height);
        return Vector2.Clamp(place, -world, 2 * world);
    }
}
