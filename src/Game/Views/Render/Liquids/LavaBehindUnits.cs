using Engine.Graphics;

namespace Thornveil;

/// <summary>
/// The lava once more, behind all units. Nothing shines through it, while those who swim in it are seen through the thin veil
/// that is drawn over them.
/// </summary>
sealed class LavaBehindUnits(LiquidMesh lava) : IDrawable
{
    public int Layer => lava.Layer;
    public DrawStage Stages => lava.Stages & DrawStage.Matter;
    public SortKey SortKey => new(GameLayers.ITEM_LAYER + 1);

    public void Draw(Batch batch)
    {
        batch.Use(LiquidArt.SolidLava);
        batch.Draw(lava.Mesh);
    }
}
