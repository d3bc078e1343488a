namespace Workshop.Ground;

/// <summary>
/// What sits in the corners of a stretch of wall. A sheet is the smallest such stretch, two tiles by two.
/// Each piece is written for the upper left, from 0, 0 inwards; only its shapes are mirrored, so the light stays where it is.
/// </summary>
class WallCorners : IPainter
{
    /// <param name="Right">1 where inwards is to the right, else -1.</param>
    /// <param name="Down">The same for downwards.</param>
    readonly record struct Corner(int Right, int Down)
    {
        public bool IsUpper => Down > 0;

        public Shape this[Shape shape] => shape.Scaled(Right, Down).Moved(Tile - Right * Tile, Tile - Down * Tile);
    }

    const int Tile = 64;

    static readonly Corner[] Corners = [new(1, 1), new(-1, 1), new(1, -1), new(-1, -1)];

    static readonly Tones Timber = "#8F5238", Iron = "#69708C";

    public static readonly Picture Timbered = Sheet("timber", Fretwork);

    public IEnumerable<Picture> Pictures() =>
        [Sheet("stone", Quoin), Timbered, Sheet("iron", Gusset), Sheet("mirror", Scroll), Sheet("glass", Bow)];

    static Picture Sheet(string name, Action<Canvas, Corner> draw) =>
        Frame.GroundPart($"corner-{name}", 2 * Tile, 2 * Tile, canvas =>
        {
            foreach (var corner in Corners) draw(canvas, corner);
        }) with
        { Joins = true };

    /// <summary>A square stone with a curl carved into it, between two flat ones.</summary>
    static void Quoin(Canvas canvas, Corner at)
    {
        Tones stone = Frames.WallStone;
        Shape[] stones = [Shape.Box(32, 1, 25, 20, 4), Shape.Box(1, 32, 20, 25, 4), Shape.Box(1, 1, 35, 35, 5)];
        foreach (var shape in stones) canvas.Fill(at[shape].Moved(1.5f, 3.5f), stone.Ink.Fade(0.3f));
        foreach (var shape in stones) canvas.Solid(at[shape], stone, shade: 3.5f, light: 2.4f, outline: 2.2f, soft: 0.3f);

        Shape curl = at[Shape.Curl(18.5f, 18.5f, 10, start: 160, turns: 1.4f)];
        canvas.Line(curl.Moved(0.8f, 1.6f), stone.Hi.Fade(0.45f), 3);
        canvas.Line(curl, stone.Deep, 3);
    }

    /// <summary>A bracket of laths below the ceiling; on the floor, only its innermost bend.</summary>
    static void Fretwork(Canvas canvas, Corner at)
    {
        Shape laths = at.IsUpper
            ? "M 3 54 L 14 54 L 14 32 L 32 32 L 32 14 L 54 14 L 54 3 M 3 32 L 14 32 M 32 3 L 32 14 M 3 17 L 17 17 L 17 3"
            : "M 3 20 L 20 20 L 20 3";
        canvas.Line(at[laths].Moved(1.5f, 3), Timber.Ink.Fade(0.25f), 7);
        canvas.Cord(at[laths], Timber, width: 4, outline: 1.8f);
    }

    /// <summary>A plate with three rivets.</summary>
    static void Gusset(Canvas canvas, Corner at)
    {
        Shape plate = at["M 8 8 L 50 8 L 50 19 Q 25 25 19 50 L 8 50 Z"];
        canvas.Fill(plate.Moved(1.5f, 3.5f), Iron.Ink.Fade(0.3f));
        canvas.Solid(plate, Iron, shade: 3, light: 2, outline: 2.2f);
        foreach (var (x, y) in new[] { (22f, 22f), (37, 17.5f), (17.5f, 37) })
        {
            Shape rivet = at[Shape.Circle(x, y, 2.6f)];
            canvas.Fill(rivet.Moved(0.7f, 1.3f), Iron.Deep);
            canvas.Fill(rivet, Iron.Hi);
        }
    }

    /// <summary>A gilded leaf between two tendrils.</summary>
    static void Scroll(Canvas canvas, Corner at)
    {
        Tones gold = Palette.Gold;
        Shape tendrils = "M 14 14 C 26 26 46 28 47 19 C 47 14 39 14 39 19 M 14 14 C 26 26 28 46 19 47 C 14 47 14 39 19 39";
        canvas.Cord(at[tendrils], gold, width: 3.2f, outline: 1.7f);
        canvas.Solid(at[Shape.Leaf(25, 25, 14, 45)], gold, shade: 2.4f, light: 1.6f, outline: 1.8f);
    }

    /// <summary>A thin bow of brass on a stay, which leaves the view free.</summary>
    static void Bow(Canvas canvas, Corner at) =>
        canvas.Cord(at["M 5 28 A 23 23 0 0 0 28 5 M 6 6 L 21 21"], Palette.Brass, width: 2.6f, outline: 1.5f);
}
