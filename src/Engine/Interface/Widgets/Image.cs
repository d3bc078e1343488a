using Engine.Graphics;

namespace Engine.Interface;

/// <summary>Where a picture that is shown in part begins. Round is clockwise from the top.</summary>
public enum FillFrom { Left, Bottom, Round }

/// <summary>
/// A picture, stretched in nine slices if it has a border. See <see cref="IsPlain"/> for what it shows without one.
/// </summary>
public sealed class Image : Graphic, IContent
{
    /// <summary>
    /// From the middle to the top of a square, then clockwise through its corners and the middles of its sides.
    /// </summary>
    static readonly Vector2[] Spokes =
        [new(0, 1), new(1, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, -1), new(-1, 0), new(-1, 1)];

    (Sprite? Of, Pixels Pixels) decoded;

    public Sprite? Sprite { get; set => Change(ref field, value); }

    /// <summary>Without a picture it is a field of its colour. With this off it shows nothing instead: an empty slot.</summary>
    public bool IsPlain { get; set => Change(ref field, value); } = true;

    public bool PreserveAspect { get; set => Change(ref field, value); }

    /// <summary>The share that is shown. The finished picture is cropped, never squeezed.</summary>
    public float FillAmount { get; set => Change(ref field, Scalar.Clamp01(value)); } = 1;

    public FillFrom FillFrom { get; set => Change(ref field, value); }

    /// <summary>Above 0, pointers miss where the picture is more see-through than this. Not for sliced pictures.</summary>
    public float MinAlphaToHit { get; set; }

    /// <summary>The part of the node that the picture takes.</summary>
    public Rect PictureArea
    {
        get
        {
            var area = Box.Rect;
            if (!PreserveAspect || Sprite is null) return area;
            var size = Pictures.MeasuresOf(Sprite).Size;
            return Rect.FromCenter(area.Center, size * Math.Min(area.Width / size.X, area.Height / size.Y));
        }
    }

    public Vector2 Measure(float space) => Sprite is null ? Vector2.Zero : Pictures.MeasuresOf(Sprite).Size;

    public void FitToPicture() => Box.Size = Measure(float.PositiveInfinity);

    protected override void Draw(Sketch sketch, Rect area)
    {
        if (FillAmount == 0 || area.Width <= 0 || area.Height <= 0 || (Sprite is null && !IsPlain)) return;
        var sprite = Sprite ?? Sprite.White;
        var (size, border, bleed) = Pictures.MeasuresOf(sprite);
        area = PictureArea;
        Rect whole = WithBleed(area, new(size, border, bleed)), shown = Shown(area, whole);

        if (FillAmount < 1 && FillFrom == FillFrom.Round) DrawWedge(sketch, sprite, whole);
        else if (border == default) DrawSlice(sketch, sprite, whole, new(0, 0, 1, 1), shown);
        else
        {
            var sheet = bleed.Around(new(Vector2.Zero, size));
            var core = border.Inside(new(-sheet.Min, size));
            var squeezed = border * Vector2.Min(Vector2.One, area.Size / Vector2.Max(Vector2.One, border.Sum));
            var coreShare = new Rect(core.Min / sheet.Size, core.Size / sheet.Size);
            DrawNineSlices(sketch, sprite, whole, squeezed.Inside(area), coreShare, shown);
        }
    }

    protected override bool CatchesAt(Vector2 localPoint)
    {
        if (MinAlphaToHit <= 0 || Sprite is null) return base.CatchesAt(localPoint);
        var whole = WithBleed(PictureArea, Pictures.MeasuresOf(Sprite));
        if (!whole.Contains(localPoint)) return false;
        if (decoded.Of != Sprite) decoded = (Sprite, Sprite.Decode());
        var pixel = Vector2.Min((localPoint - whole.Min) / whole.Size * Sprite.Size, Sprite.Size - Vector2.One);
        return decoded.Pixels[(int)pixel.X, Sprite.Height - 1 - (int)pixel.Y].A >= MinAlphaToHit * byte.MaxValue;
    }

    /// <summary>The bleed of a sliced picture keeps its size, like the border.</summary>
    static Rect WithBleed(Rect area, PictureMeasures picture) =>
        (picture.Border == default ? picture.Bleed * (area.Size / picture.Size) : picture.Bleed).Around(area);

    Rect Shown(Rect area, Rect whole)
    {
        if (FillAmount == 1) return whole;
        Vector2 end = FillFrom == FillFrom.Left
            ? new(area.Left + area.Width * FillAmount, whole.Top)
            : new(whole.Right, area.Bottom + area.Height * FillAmount);
        return Rect.FromCorners(whole.Min, end);
    }

    /// <param name="core">The middle slice, as shares of the picture.</param>
    void DrawNineSlices(Sketch sketch, Sprite sprite, Rect whole, Rect middle, Rect core, Rect shown)
    {
        ReadOnlySpan<Vector2> places = [whole.Min, middle.Min, middle.Max, whole.Max];
        ReadOnlySpan<Vector2> shares = [Vector2.Zero, core.Min, core.Max, Vector2.One];
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
                DrawSlice(sketch, sprite, Slice(places, column, row), Slice(shares, column, row), shown);

        static Rect Slice(ReadOnlySpan<Vector2> cuts, int column, int row) =>
            Rect.FromCorners(new(cuts[column].X, cuts[row].Y), new(cuts[column + 1].X, cuts[row + 1].Y));
    }

    /// <param name="share">Of the picture, from its lower left corner.</param>
    void DrawSlice(Sketch sketch, Sprite sprite, Rect place, Rect share, Rect shown)
    {
        var kept = place.Intersect(shown);
        if (kept.Width <= 0 || kept.Height <= 0) return;
        var size = share.Size * kept.Size / place.Size;
        var upperLeft = Uv(sprite, new(share.Left, share.Bottom + size.Y));
        sketch.Add(sprite.Texture, kept, new(upperLeft, size.X * sprite.Part.Z, size.Y * sprite.Part.W), Color);
    }

    void DrawWedge(Sketch sketch, Sprite sprite, Rect whole)
    {
        var (sin, cos) = MathF.SinCos(FillAmount * MathF.Tau);
        var end = new Vector2(sin, cos) / Math.Max(Math.Abs(sin), Math.Abs(cos));
        float eighths = FillAmount * Spokes.Length;
        for (int spoke = 0; spoke < eighths; spoke++)
        {
            var next = Corner(spoke + 1 >= eighths ? end : Spokes[spoke + 1]);
            sketch.AddCorners(sprite.Texture, Corner(Vector2.Zero), Corner(Spokes[spoke]), next, next);
        }

        CanvasVertex Corner(Vector2 spoke) =>
            new(whole.Center + spoke * whole.Size / 2, Uv(sprite, (spoke + Vector2.One) / 2), Color);
    }

    static Vector2 Uv(Sprite sprite, Vector2 share) =>
        new(sprite.Part.X + share.X * sprite.Part.Z, sprite.Part.Y + (1 - share.Y) * sprite.Part.W);
}
