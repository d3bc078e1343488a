namespace Thornveil;

public sealed partial class TileManager
{
    /// <summary>The ground row of each column; rows below it are underground. Whoever fills the grid fills this too.</summary>
    public static ushort[] groundHeightArray { get; private set; } = [];
}
