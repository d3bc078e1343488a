using Engine.Graphics;
using Engine.Resources;

namespace Thornveil.Gallery;

sealed class DrawingPages : IPages
{
    static readonly string[] PictureFolders = ["items", "furniture", "plants"];

    /// <summary>It keeps a texture as large as the screen.</summary>
    static readonly FlattenedQuads flattened = new();

    public IEnumerable<Page> All =>
    [
        Blends(),
        Page.Drawn("drawing/formats", DrawFormats),
        Page.Drawn("drawing/quads", DrawQuads),
        Page.Drawn("drawing/one-picture", DrawOnePicture),
        .. PictureFolders.Select(Pictures),
    ];

    /// <summary>Three discs over stripes from black to white, once for each blend, in reading order.</summary>
    static Page Blends()
    {
        const int Columns = 4, Stripes = 5;
        Material[] materials = [.. Enum.GetValues<Blend>().Select(blend => new Material("sprite", blend))];
        Color[] colors = [Color.Parse("#E2483D"), Color.Parse("#6FC043"), Color.Parse("#3C8FE8")];
        return Page.Drawn("drawing/blends", batch =>
        {
            foreach (var (index, material) in materials.Index())
            {
                var field = new Rect(index % Columns * 4.9f - 9.7f, 0.2f - index / Columns * 5.4f, 4.6f, 5);
                batch.Use(Material.Sprite);
                for (int stripe = 0; stripe < Stripes; stripe++)
                    batch.Fill(field with { Y = field.Y + stripe, Height = 1 },
                        Color.Lerp(Color.Black, Color.White, stripe / (Stripes - 1f)));
                batch.Use(material);
                foreach (var (number, color) in colors.Index())
                {
                    var place = Rect.FromCenter(field.Center + new Vector2(number - 1, number % 2 - 0.5f), new(2.6f));
                    batch.Add(Sprite.Load("effects/soft"), place, Color.White, Dye.FromTones(color));
                }
            }
        });
    }

    /// <summary>
    /// Four layers of white are added up in each format, and shown at an eighth: grey where more than white was kept,
    /// dark where not, red where there is one channel.
    /// </summary>
    static void DrawFormats(Batch batch)
    {
        const int Layers = 4;
        var screen = batch.Target;
        var view = batch.View;
        var adding = new Material("sprite", Blend.Add);
        foreach (var (index, format) in Enum.GetValues<TextureFormat>().Index())
        {
            using var target = new RenderTarget(8, 8, format);
            batch.Begin(target, view, Color.Black);
            for (int layer = 0; layer < Layers; layer++) batch.Cover(adding, Texture.White);

            batch.Begin(screen, view);
            batch.Add(target, new Quad(new(index * 3 - 9, -1, 2.8f, 2), Sprite.Whole, new Color(0.125f, 0.125f, 0.125f)));
            batch.Flush();
        }
    }

    /// <summary>
    /// By rows: turned and shrunk; mirrored, tinted and fading; dyed; clipped twice, and what a missing file looks like.
    /// </summary>
    static void DrawQuads(Batch batch)
    {
        const int Count = 8;
        Sprite sword = Sprite.Load("items/iron-sword"), flame = Sprite.Load("effects/puff").Cut(40, 40)[1];
        for (int index = 0; index < Count; index++)
        {
            float x = index * 2.4f - 8.4f, share = index / (Count - 1f);
            var space = Matrix3x2.CreateScale(2 - 1.7f * share) * Matrix3x2.CreateRotation(share * MathF.Tau);
            batch.Add(sword, Rect.FromCenter(default, Vector2.One), space * Matrix3x2.CreateTranslation(x, 4), Color.White);
            batch.Add(sword, Rect.FromCenter(new(x, 1.4f), new(-1.5f, 1.5f)),
                new Color(1, 1 - share, 1 - share, 1 - 0.7f * share));
            var tone = Color.Lerp(Color.Parse("#F4702A"), Color.Parse("#3C8FE8"), share);
            batch.Add(flame, Rect.FromCenter(new(x, -1), new(1.5f)), Color.White, Dye.FromTones(Color.Black, tone, Color.White));
        }

        batch.PushClip(new(-6, -5, 6, 2));
        batch.Fill(batch.View, Color.Parse("#FBEFD2"));
        batch.PushClip(new(-3, -9, 9, 9));
        batch.Add(Sprite.Load("items/apple"), Rect.FromCenter(new(-3, -4), new(3)), Color.White);
        batch.PopClip();
        batch.PopClip();
        batch.Add(Sprite.Missing, new(3, -5, 2, 2), Color.White);
    }

    /// <summary>A white square over a black one, ever fainter: above each by itself, below as one picture.</summary>
    static void DrawOnePicture(Batch batch)
    {
        const int Count = 5;
        for (int index = 0; index < Count; index++)
        {
            float opacity = 1 - index / (float)Count;
            Quad Square(float x, float y, Color color) => new(new(index * 3.8f - 9 + x, y, 2, 2), Sprite.Whole, color);
            batch.Add(Texture.White, Square(0, 2, Color.Black.WithAlpha(opacity)));
            batch.Add(Texture.White, Square(1, 1, Color.White.WithAlpha(opacity)));

            flattened.Add(Texture.White, Square(0, -3, Color.Black));
            flattened.Add(Texture.White, Square(1, -4, Color.White));
            flattened.Draw(batch, new ShaderValues(), opacity);
        }
    }

    /// <summary>All pictures of a folder, each fitted into a square.</summary>
    static Page Pictures(string folder)
    {
        string[] paths = [.. Directory.GetFiles(ContentFolder.PathOf(folder), "*.png").Order()
            .Select(file => $"{folder}/{Path.GetFileName(file)[..^4]}")];
        return Page.Drawn($"pictures/{folder}", batch =>
        {
            int columns = (int)MathF.Ceiling(MathF.Sqrt(paths.Length * Screen.Aspect)) + 1;
            float side = batch.View.Width / columns;
            foreach (var (index, sprite) in paths.Select(Sprite.Load).Index())
            {
                var center = new Vector2(batch.View.Left, batch.View.Top) + new Vector2(index % columns + 0.5f,
                    -(index / columns) - 0.5f) * side;
                batch.Add(sprite, Rect.FromCenter(center, sprite.Size / Math.Max(sprite.Width, sprite.Height) * side),
                    Color.White);
            }
        });
    }
}
