namespace Workshop.Ground;

/// <summary>
/// Ivy and lichen on a wall of stone. It repeats after seven tiles by five, and the stones after four, so that the two
/// together hardly repeat at all.
/// </summary>
class Ivy : IPainter
{
    const int Width = 7 * 64, Height = 5 * 64;

    static readonly Tones Leaf = "#56805A", Stem = "#55503F";
    static readonly Color Lichen = "#9AA88C";

    static readonly (float X, float Y, int Leaves)[] Shoots = [(70, 150, 8), (96, 146, 4), (262, 286, 7), (372, 96, 5)];
    static readonly (float X, float Y)[] Patches = [(178, 62), (40, 252), (300, 130), (160, 214), (398, 232)];

    public IEnumerable<Picture> Pictures() =>
        [Frame.GroundPart("ivy", Width, Height, canvas => canvas.Seamless(Width, Height, Draw)) with { Repeats = true }];

    static void Draw(Canvas canvas)
    {
        var chance = new Chance(4);
        foreach (var (x, y) in Patches)
            for (int spot = 0; spot < 4; spot++)
            {
                float size = 8 - spot * 1.5f;
                float across = spot * chance.Between(4, 9);
                float down = spot * chance.Between(-8, 8);
                canvas.Fill(Shape.Cloud(x + across, y + down, size, size, 6, chance), Lichen.Fade(0.3f));
            }
        foreach (var (x, y, leaves) in Shoots) canvas.At(x, y, () => Shoot(canvas, leaves, chance.Between(0, MathF.Tau)));
    }

    /// <summary>It winds upwards from 0, 0; its leaves stand left and right in turn, and get smaller.</summary>
    static void Shoot(Canvas canvas, int leaves, float sway)
    {
        const float rise = 13;
        float Across(float leaf) => 9 * MathF.Sin(leaf * 0.7f + sway);

        var way = Enumerable.Range(0, 2 * leaves + 1).Select(half => $"{Across(half / 2f)} {-half * rise / 2}");
        canvas.Cord($"M {string.Join(" L ", way)}", Stem, width: 2, outline: 1);
        for (int number = 1; number <= leaves; number++)
        {
            int side = number % 2 * 2 - 1;
            float size = 10.5f - 4f * number / leaves;
            Shape leaf = Shape.Leaf(Across(number) + side * size * 0.9f, -number * rise - 3, size, 270 + side * 58, width: 0.62f);
            canvas.Fill(leaf.Moved(1.5f, 3), Leaf.Ink.Fade(0.3f));
            canvas.Solid(leaf, Leaf, shade: 2.4f, light: 1.6f, outline: 1.3f);
        }
    }
}
