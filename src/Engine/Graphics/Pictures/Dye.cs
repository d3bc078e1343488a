namespace Engine.Graphics;

/// <summary>
/// Hair and effects are drawn in greys; a dye says which colour each grey becomes. It is a row of a table that shaders
/// know as "dyes". The default leaves a picture as it is.
/// </summary>
public readonly record struct Dye(byte Row)
{
    const int Greys = 256, Rows = 256;

    static readonly Dictionary<string, Dye> known = [];

    internal static readonly PixelTexture Table = new(Greys, Rows);

    /// <summary>The tones are evenly spaced from black to white.</summary>
    public static Dye FromTones(params Color[] tones) => Named(string.Join(' ', tones), grey =>
    {
        float step = grey * (tones.Length - 1);
        return Color.Lerp(tones[(int)step], tones[Math.Min((int)step + 1, tones.Length - 1)], step % 1);
    });

    /// <summary>The top row of a picture, from what black becomes to what white becomes.</summary>
    public static Dye FromPicture(string path)
    {
        var strip = new Lazy<Pixels>(() => Sprite.Load(path).Decode());
        return Named(path, grey => strip.Value[(int)(grey * (strip.Value.Width - 1)), 0]);
    }

    static Dye Named(string name, Func<float, PackedColor> colorOf)
    {
        if (known.TryGetValue(name, out var dye)) return dye;
        int row = known.Count + 1;
        if (row == Rows)
        {
            Log.WarningOnce("[Dye] The table of dyes is full; further ones stay grey.");
            return default;
        }

        for (int grey = 0; grey < Greys; grey++) Table.Pixels[grey, row] = colorOf(grey / (Greys - 1f));
        Table.MarkChanged(row, 1);
        return known[name] = new Dye((byte)row);
    }
}
