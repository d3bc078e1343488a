namespace Thornveil;

/// <summary>The render layers of scene objects, by which cameras and passes choose what to draw.</summary>
public static class RenderLayers
{
    public const int Tile_Back = 9;
    public const int Creature = 11;
    public const int Liquid_Water = 14;
    public const int Liquid_Lava = 15;
    public const int TileHighLight = 25;
    public const int CreatureHighLight = 26;
}
