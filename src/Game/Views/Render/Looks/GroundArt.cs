using Engine.Graphics;
using Engine.Resources;

namespace Thornveil;

/// <summary>
/// A family of borders: sheets "edge-…" that cut a body out, in one or several variants, and "rim-…" that ink it.
/// </summary>
public sealed class EdgeStyle
{
    const int PiecesPerSheet = 16;

    readonly int variants, firstCut, firstRim;

    internal EdgeStyle(string name, int variants, List<Sprite> cuts, List<Sprite>? rims)
    {
        this.variants = variants;
        firstCut = cuts.Count;
        firstRim = rims?.Count ?? 0;
        for (int variant = 1; variant <= variants; variant++)
        {
            string sheet = variants > 1 ? $"{name}-{variant}" : name;
            cuts.AddRange(GroundArt.Sheet($"edge-{sheet}"));
            rims?.AddRange(GroundArt.Sheet($"rim-{sheet}"));
        }
    }

    /// <summary>The layer of the cuts; 0, which cuts nothing off, for no piece.</summary>
    public byte Cut(EdgePiece? piece, int column, int row) => Layer(firstCut, piece, column, row);

    /// <summary>The layer of the rims; 0, which is empty, for no piece.</summary>
    public byte Rim(EdgePiece? piece, int column, int row) => Layer(firstRim, piece, column, row);

    byte Layer(int first, EdgePiece? piece, int column, int row) =>
        (byte)(piece is null ? 0 : first + (column * 7 + row * 3) % variants * PiecesPerSheet + (int)piece);
}

/// <summary>
/// The pictures of the content folder "ground" as the shaders want them, and the materials that draw with them.
/// </summary>
[Cache]
public static class GroundArt
{
    public const int Tile = Sprite.PixelsPerUnit;

    /// <summary>A body repeats after four tiles.</summary>
    const int BodySize = 4 * Tile;

    static readonly List<Sprite> cuts = [new("whole", Pixels.Filled(Tile, Tile, PackedColor.White))];
    static readonly List<Sprite> rims = [new("no rim", new Pixels(Tile, Tile))];

    public static readonly EdgeStyle Natural = new("natural", variants: 4, cuts, rims);
    public static readonly EdgeStyle Built = new("built", variants: 1, cuts, rims), Roof = new("roof", variants: 1, cuts, rims);

    /// <summary>Between two kinds of natural ground, or of natural wall. No ink runs there.</summary>
    public static readonly EdgeStyle Soft = new("soft", 4, cuts, null), SoftWall = new("wall", 4, cuts, null);

    static TextureArray Bodies => field ??= new(BodySize, CellLooks.Bodies, Sampling.Pattern);

    public static Material Body => field ??= Made("ground/body", values => values.Set("bodies", Bodies));

    public static Material Border => field ??= Made("ground/border", values => values.Set("bodies", Bodies)
        .Set("cuts", new TextureArray(Tile, cuts, Sampling.Picture))
        .Set("rims", new TextureArray(Tile, rims, Sampling.Picture)));

    public static Material Trim => field ??= new("ground/trim");

    public static Material Ledge => field ??= Made("ground/ledge", values => values.Set("stones", Pattern("fortress-platform")));

    public static Sprite Picture(string name) => Sprite.Load($"ground/{name}");

    /// <summary>
    /// The cells of a sheet, row by row. One that is missing or too small is filled up, so that any number finds a picture.
    /// </summary>
    public static Sprite[] Sheet(string name, int count = 16, int cellWidth = Tile, int cellHeight = Tile)
    {
        var cells = Picture(name).Cut(cellWidth, cellHeight);
        return [.. Enumerable.Range(0, count).Select(number => cells[number % cells.Length])];
    }

    public static Texture Pattern(string name)
    {
        var texture = Assets.Load<Texture>($"ground/{name}") ?? new PixelTexture(Pixels.Missing(Tile, Tile));
        texture.Sampling = Sampling.Pattern;
        return texture;
    }

    static Material Made(string shader, Action<ShaderValues> fill)
    {
        var material = new Material(shader);
        fill(material.Values);
        return material;
    }
}
