namespace Engine.Graphics;

/// <summary>
/// A page of small pictures, so that many can be drawn in one call. Pictures move in as the game first shows them and
/// stand on shelves. Each has a gutter that repeats its outermost pixels: strips join, and small levels stay clean.
/// </summary>
sealed class Atlas() : Texture(Side, Side, Sampling.Picture)
{
    const int Side = 2048;

    /// <summary>One pixel of the smallest level; places and sizes are multiples of it.</summary>
    const int Gutter = 1 << SmallestLevel;

    /// <summary>What is wider or taller gets a texture of its own.</summary>
    const int LargestPicture = 640;

    sealed record Shelf(int Top, int Height)
    {
        public int Filled;
    }

    static readonly List<Atlas> pages = [];

    readonly List<Shelf> shelves = [];
    readonly List<(Sprite Sprite, int Left, int Top)> arrivals = [];
    int shelvedHeight;

    public static (Texture, Vector4 Part) Place(Sprite sprite)
    {
        if (Math.Max(sprite.Width, sprite.Height) > LargestPicture)
        {
            var own = new LoadedTexture(sprite.Width, sprite.Height, sprite.Decode);
            own.Prepare();
            return (own, Sprite.Whole);
        }

        for (int page = 0; ; page++)
        {
            if (page == pages.Count) pages.Add(new Atlas());
            if (pages[page].TryPlace(sprite) is { } part) return (pages[page], part);
        }
    }

    /// <summary>A page is shared by all its pictures and lives as long as the program.</summary>
    public override void Dispose() { }

    private protected override void Create()
    {
        for (int level = 0; level <= SmallestLevel; level++) Allocate(level);
    }

    private protected override void Refresh()
    {
        foreach (var (sprite, left, top) in arrivals)
        {
            var pixels = sprite.Decode().Crop(-Gutter, -Gutter, WithGutters(sprite.Width), WithGutters(sprite.Height));
            for (int level = 0; level <= SmallestLevel; level++, pixels = pixels.Halved())
                Upload(left >> level, top >> level, pixels.Width, pixels.All, level);
        }
        arrivals.Clear();
    }

    /// <summary>Each picture brings its own small levels; the GPU would redo the whole page.</summary>
    private protected override void MakeMipmaps() { }

    static int WithGutters(int size) => (size + 3 * Gutter - 1) / Gutter * Gutter;

    Vector4? TryPlace(Sprite sprite)
    {
        int width = WithGutters(sprite.Width), height = WithGutters(sprite.Height);
        var shelf =
            shelves.Find(shelf => shelf.Height >= height && shelf.Height * 2 <= height * 3 && shelf.Filled + width <= Side);
        if (shelf is null)
        {
            if (shelvedHeight + height > Side) return null;
            shelf = new Shelf(shelvedHeight, height);
            shelves.Add(shelf);
            shelvedHeight += height;
        }

        int left = shelf.Filled;
        shelf.Filled += width;
        arrivals.Add((sprite, left, shelf.Top));
        return new Vector4(left + Gutter, shelf.Top + Gutter, sprite.Width, sprite.Height) / Side;
    }
}
