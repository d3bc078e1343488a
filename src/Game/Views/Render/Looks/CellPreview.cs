using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// A tile or wall by itself, as a scene object: the ghost of what is about to be placed. Its cell's corner lies on the object.
/// </summary>
public sealed class CellPreview : Renderer
{
    readonly List<CellPiece> pieces = [];

    public CellLook? Look { get; set; }
    public Color Color { get; set; } = Color.White;

    /// <summary>Makes the templates of all looks loadable by their resource paths. The preview is on the child "main".</summary>
    public static void ProvideTemplates()
    {
        Assets.Provide(CellLooks.TilePath, name => Template(name, CellLooks.FindTile));
        Assets.Provide(CellLooks.WallPath, name => Template(name, CellLooks.FindWall));
    }

    protected override void Draw(Batch batch)
    {
        if (pieces.Count == 0) Look?.Compose(new CellSketch(TileGrid.Empty[0, 0], Neighbours.None, Neighbours.None, pieces));
        var tint = Color * new Color(0.5f, 0.5f, 0.5f);
        foreach (var (stratum, texture, quad) in pieces)
        {
            batch.Use(stratum.Material);
            batch.Add(texture, quad.Transformed(Object.LocalToWorld) with { Tint = tint });
        }
    }

    static SceneObject? Template(string name, Func<int, int, CellLook?> find)
    {
        if (name.Split('_') is not [var first, var second] || !short.TryParse(first, out short type)
            || !byte.TryParse(second, out byte state)
            || find(type, state) is not { } look) return null;
        var template = SceneObject.CreateTemplate(name);
        new SceneObject("main", template).Add(new CellPreview { Look = look });
        return template;
    }
}
