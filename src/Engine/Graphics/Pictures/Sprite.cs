using Engine.Resources;

namespace Engine.Graphics;

/// <summary>
/// A picture to draw. Its size is known at once; it moves into the atlas when its <see cref="Texture"/> is first asked
/// for, and is decoded when that is first drawn.
/// </summary>
public sealed class Sprite
{
    /// <summary>The world's pictures are drawn at this many pixels per unit.</summary>
    public const int PixelsPerUnit = 64;

    /// <summary>The <see cref="Part"/> that is all of a texture.</summary>
    public static readonly Vector4 Whole = new(0, 0, 1, 1);

    public static readonly Sprite White = new("white", Pixels.Filled(8, 8, PackedColor.White));
    public static readonly Sprite Missing = new("missing", Pixels.Missing(PixelsPerUnit, PixelsPerUnit));

    /// <summary>Kept for good, so that no file takes space in the atlas twice.</summary>
    static readonly Dictionary<string, Sprite> byFile = [];

    readonly Func<Pixels>? decode;
    Dictionary<(int, int), Sprite[]>? cells;
    Texture? texture;
    Vector4 part = Whole;

    public Sprite(string name, Pixels pixels) : this(name, pixels.Width, pixels.Height, () => pixels) { }

    /// <summary>All of a texture that stays outside the atlas.</summary>
    public Sprite(string name, Texture texture)
    {
        Name = name;
        Width = texture.Width;
        Height = texture.Height;
        this.texture = texture;
    }

    Sprite(string name, int width, int height, Func<Pixels> decode)
    {
        Name = name;
        Width = width;
        Height = height;
        this.decode = decode;
    }

    /// <summary>The file's name without folder and extension.</summary>
    public string Name { get; }
    public int Width { get; }
    public int Height { get; }
    public Vector2 Size => new(Width, Height);
    public Vector2 SizeInUnits => Size / PixelsPerUnit;

    public Texture Texture => texture ?? MoveIntoAtlas();

    /// <summary>Where it lies in its texture: left, top, width, height, each 0 to 1.</summary>
    public Vector4 Part
    {
        get
        {
            if (texture is null) MoveIntoAtlas();
            return part;
        }
    }

    /// <summary>The picture at a resource path; logged once and <see cref="Missing"/> when there is none.</summary>
    public static Sprite Load(string path) => Assets.Load<Sprite>(path) ?? Missing;

    /// <summary>Cuts a sheet into equal cells, row by row from the upper left. Each gets a gutter of its own.</summary>
    public Sprite[] Cut(int cellWidth, int cellHeight)
    {
        cells ??= [];
        if (cells.TryGetValue((cellWidth, cellHeight), out var known)) return known;

        var sheet = new Lazy<Pixels>(Decode);
        int columns = Math.Max(1, Width / cellWidth), rows = Math.Max(1, Height / cellHeight);
        Sprite Cell(int number) => new($"{Name}#{number}", cellWidth, cellHeight,
            () => sheet.Value.Crop(number % columns * cellWidth, number / columns * cellHeight, cellWidth, cellHeight));
        return cells[(cellWidth, cellHeight)] = [.. Enumerable.Range(0, columns * rows).Select(Cell)];
    }

    public Pixels Decode() => decode?.Invoke() ?? (texture as PixelTexture)?.Pixels ?? Pixels.Missing(Width, Height);

    public override string ToString() => Name;

    internal static Sprite? FromFile(string file)
    {
        if (byFile.TryGetValue(file, out var known)) return known;
        if (Pixels.SizeOf(file) is not (var width, var height)) return null;
        return byFile[file] = new(Path.GetFileNameWithoutExtension(file), width, height, () => Pixels.Load(file, width, height));
    }

    /// <summary>Gives it a texture that begins with this draft, in place of the one that it would get when first drawn.</summary>
    internal Texture BeginWith(Task<Pixels> draft) => texture = new DraftedTexture(Width, Height, draft, Decode);

    Texture MoveIntoAtlas()
    {
        (texture, part) = Atlas.Place(this);
        return texture;
    }
}
