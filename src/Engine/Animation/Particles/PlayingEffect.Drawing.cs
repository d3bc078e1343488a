using Engine.Graphics;

namespace Engine.Animation;

public sealed partial class PlayingEffect
{
    /// <summary>The share of matter that is drawn once more over the light, so that a hit is seen at night too.</summary>
    const float UnlitShare = 0.4f;

    const float TailWidth = 0.68f, BeamHalo = 2.6f;

    /// <summary>Pixels a second at which a piece has grown longer by its line's "stretch".</summary>
    const float StretchingSpeed = 100;

    /// <summary>Pixels; anything smaller is not drawn.</summary>
    const float MinSize = 0.5f;

    /// <summary>What the shader makes of a quad.</summary>
    enum Shape : byte { Whole, Body, Inside, Glow, Tail, Beam, Light }

    static readonly Material PieceMaterial = new("effect"), LightMaterial = new("effect", Blend.Screen);
    static readonly Matrix3x2 ToUnits = Matrix3x2.CreateScale(1f / Sprite.PixelsPerUnit);
    static readonly Rect AroundOrigin = Rect.FromCenter(default, Vector2.One);

    /// <summary>Draws what belongs to the batch's stage: either what lies behind the figures, or the rest.</summary>
    public void Draw(Batch batch, bool behind)
    {
        foreach (var line in effect.Lines)
        {
            if (line.Quality > stage.Quality || (line.Kind == LineKind.Light) != (batch.Stage == DrawStage.Light)) continue;
            if (line.Kind == LineKind.Light)
            {
                DrawLight(batch, line);
                continue;
            }

            float strength = StrengthIn(batch.Stage, line, behind);
            if (strength == 0) continue;
            if (line.HasPieces) DrawPieces(batch, line, behind, strength);
            else if (line.IsBehind != behind) continue;
            else if (line.Kind == LineKind.Beam) DrawBeam(batch, line, strength);
            else if (strength == 1) TrailBand.Draw(batch, path, line, time, Scale);
        }
    }

    static float StrengthIn(DrawStage drawStage, EffectLine line, bool behind)
    {
        if (drawStage == DrawStage.Matter) return behind || line.Colors.IsMatter ? 1 : 0;
        return line.Colors.IsMatter ? UnlitShare : 1;
    }

    /// <summary>
    /// Pieces that melt are drawn in three rounds, all edges, all bodies, all insides: so they become one mass.
    /// </summary>
    void DrawPieces(Batch batch, EffectLine line, bool behind, float strength)
    {
        batch.Use(PieceMaterial);
        for (var round = Shape.Whole; round <= (line.Melts ? Shape.Inside : Shape.Whole); round++)
            foreach (ref readonly var piece in PiecesOf(line))
                if ((line.IsBehind || piece.IsFar) == behind) DrawPiece(batch, line, piece, round, strength);
    }

    void DrawPiece(Batch batch, EffectLine line, in Piece piece, Shape round, float strength)
    {
        float age = piece.Age / piece.Life;
        float pulse = 1 + line.Pulse.X * MathF.Sin(MathF.Tau * line.Pulse.Y * time);
        var size = line.Grow.At(age) * piece.Size * Scale * pulse;
        float alpha = line.Fade.At(age).X * strength;
        if (Math.Max(size.X, size.Y) < MinSize || alpha <= 0) return;

        var tint = (line.TintValue is { } value ? Color.FromVector(values[value]) : line.Tint).WithAlpha(alpha);
        if (round == Shape.Whole) DrawGlowAndTail(batch, line, piece, size, tint);
        if (line.Picture is not { } picture) return;

        size.X *= 1 + line.Stretch * piece.Velocity.Length() / StretchingSpeed;
        if (line.Flip == Flip.Yes || (line.Flip == Flip.Any && ChanceFor(line, piece.Number, Purpose.Flip) < 0.5f))
            size.X = -size.X;
        int variant = (int)(ChanceFor(line, piece.Number, Purpose.Variant) * picture.Variants);
        batch.Add(picture.Cell(FrameOf(line, picture, piece), variant), AroundOrigin,
            Space(piece.Position, size, TurnOf(line, piece)), line.Adds ? PackedColor.Additive(tint) : tint,
            new(line.Colors.Dye.Row, (byte)round));
    }

    static void DrawGlowAndTail(Batch batch, EffectLine line, in Piece piece, Vector2 size, Color tint)
    {
        if (line.Glow > 0)
        {
            var glow = new Vector2(Math.Max(size.X, size.Y) * line.Glow);
            AddShape(batch, Shape.Glow, Space(piece.Position, glow, 0), line.Colors.Glow.WithAlpha(tint.A));
        }

        if (line.Tail > 0)
        {
            var way = piece.Velocity * line.Tail;
            AddShape(batch, Shape.Tail, Space(piece.Position - way / 2, new(way.Length(), size.X * TailWidth), AngleOf(way)),
                line.Colors.Light * tint);
        }
    }

    float TurnOf(EffectLine line, in Piece piece)
    {
        if (line.FacesWay) return piece.Turn + piece.Heading;
        return line.Follows && !line.IsUpright ? piece.Turn + Angle : piece.Turn;
    }

    int FrameOf(EffectLine line, EffectPicture picture, in Piece piece) => picture.FramesASecond > 0
        ? (int)((time + ChanceFor(line, piece.Number, Purpose.Phase)) * picture.FramesASecond) % picture.Frames
        : (int)(piece.Age / piece.Life * picture.Frames);

    void DrawBeam(Batch batch, EffectLine line, float strength)
    {
        float age = AgeShareOf(line);
        if (age is < 0 or >= 1) return;
        float width = line.Width * line.Scale * Scale * line.Grow.At(age).X * BeamHalo;
        var size = new Vector2(Vector2.Distance(Point, Target), width);
        var tint = Color.White.WithAlpha(line.Fade.At(age).X * strength);
        batch.Use(PieceMaterial);
        AddShape(batch, Shape.Beam, Space((Point + Target) / 2, size, AngleOf(Target - Point)), tint, line.Colors.Dye);
    }

    void DrawLight(Batch batch, EffectLine line)
    {
        float age = AgeShareOf(line);
        if (age is < 0 or >= 1) return;
        var size = new Vector2(2 * line.Size.At(0.5f, values) * line.Scale * Scale);
        batch.Use(LightMaterial);
        AddShape(batch, Shape.Light, Space(Point, size, 0),
            line.Colors.Glow.WithAlpha(line.Grow.At(age).X * line.Fade.At(age).X));
    }

    static void AddShape(Batch batch, Shape shape, in Matrix3x2 space, Color tint, Dye dye = default) =>
        batch.Add(Sprite.White, AroundOrigin, space, tint, new(dye.Row, (byte)shape));

    static Matrix3x2 Space(Vector2 middle, Vector2 size, float degrees)
    {
        var forward = Towards(degrees);
        return new Matrix3x2(forward.X * size.X, forward.Y * size.X,
            -forward.Y * size.Y, forward.X * size.Y, middle.X, middle.Y) * ToUnits;
    }
}
