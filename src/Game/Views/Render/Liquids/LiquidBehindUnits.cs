using Engine.Graphics;

namespace Thornveil;

/// <summary>
/// A liquid once more, behind all units. It colours or hides the rest of the world, while those who swim in it are seen
/// through the thin veil that is drawn over them.
/// </summary>
sealed class LiquidBehindUnits(LiquidMesh liquid, Func<Material> material) : IDrawable
{
    public int Layer => liquid.Layer;
    public DrawStage Stages => liquid.Stages & DrawStage.Matter;
    public SortKey SortKey => new(GameLayers.ITEM_LAYER + 1);

    public void Draw(Batch batch)
    {
        batch.Use(material());
        batch.Draw(liquid.Mesh);
    }
}
