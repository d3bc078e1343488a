namespace Thornveil;

/// <summary>The render layers of scene objects, by which cameras and passes choose what to draw.</summary>
public static class RenderLayers
{
    public const int Default = 0;
    public const int Tile_Back = 9;
    public const int Creature = 11;
    public const int Liquid_Water = 14;
    public const int Liquid_Lava = 15;
    public const int TileHighLightRed = 24;
    public const int TileHighLight = 25;
    public const int CreatureHighLight = 26;

    /// <summary>Not seen itself: where it is white, the air shimmers.</summary>
    public const int Distortion = 27;

    /// <summary>Moves like any view, but is drawn by its owner and by no camera.</summary>
    public const int Unseen = 28;

    /// <summary>The land that is left, and the one that is entered.</summary>
    public const int FadingBackground = 29, Background = 30;

    /// <summary>The mask of the layers that are seen.</summary>
    public const int Visible = ~(1 << Distortion | 1 << Unseen);

    public static int MaskOf(int layer) => 1 << layer;
}
