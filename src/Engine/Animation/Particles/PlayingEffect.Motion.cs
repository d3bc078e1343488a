using Engine.Graphics;

namespace Engine.Animation;

public sealed partial class PlayingEffect
{
    /// <summary>A piece that bounces slower than this, in pixels a second, comes to rest.</summary>
    const float RestingSpeed = 30;

    const float KeptAlongTheGround = 0.7f, SpinKept = 0.5f;

    /// <summary>Swaying sets in over this many seconds, so that a piece leaves from where it was born.</summary>
    const float SwayOnset = 1f / 3;

    /// <summary>A shorter move than this, in pixels, says nothing about where a piece is heading.</summary>
    const float MinWay = 0.2f;

    float Wind => windValue >= 0 ? values[windValue].X : stage.Wind;

    void MovePieces(EffectLine line)
    {
        var pieces = PiecesOf(line);
        int living = 0;
        foreach (ref var piece in pieces)
            if (Live(line, ref piece)) pieces[living++] = piece;
        emitters[line.Index].Pieces.RemoveRange(living, pieces.Length - living);
        Count(living - pieces.Length);
    }

    /// <summary>One step of a piece's life; false when it has ended.</summary>
    bool Live(EffectLine line, ref Piece piece)
    {
        bool waitsForStop = line.Stays && !IsStopped && piece.Age >= piece.Life / 2;
        if (!waitsForStop) piece.Age += Step;
        if (piece.Age >= piece.Life)
        {
            EmitOffspring(line.AtEnd, piece.Position);
            return false;
        }
        if (piece.IsStuck) return true;

        var before = piece.Position;
        if (line.Drag > 0) piece.Velocity *= MathF.Exp(-line.Drag * Step);
        piece.Velocity.Y -= line.Gravity * line.Scale * Scale * Step;
        // The wind carries; it does not push.
        piece.Moved += (piece.Velocity + new Vector2(Wind * line.Wind, 0)) * Step;
        piece.Turn += piece.Spin * Step;
        Locate(line, ref piece);
        if (line.FacesWay && Vector2.Distance(before, piece.Position) > MinWay)
            piece.Heading = AngleOf(piece.Position - before);
        if (line.OnHit != OnHit.No && stage.Blocks(piece.Position)) return Hit(line, ref piece, before);

        bool hasWrapped = Wrap(ref piece);
        return !(hasWrapped && line.OnHit != OnHit.No && stage.Blocks(piece.Position)) && !IsUnderShelter(piece.Position);
    }

    bool Wrap(ref Piece piece)
    {
        if (WrapWidth <= 0) return false;
        float shift = MathF.Round((Point.X - piece.Position.X) / (WrapWidth * Scale)) * WrapWidth * Scale;
        piece.Moved.X += shift;
        piece.Position.X += shift;
        return shift != 0;
    }

    bool IsUnderShelter(Vector2 pixels) =>
        IsSheltered?.Invoke(Round.Down(pixels.X / Sprite.PixelsPerUnit), Round.Down(pixels.Y / Sprite.PixelsPerUnit)) == true;

    bool Hit(EffectLine line, ref Piece piece, Vector2 before)
    {
        EmitOffspring(line.AtHit, before);
        if (line.OnHit == OnHit.Die) return false;

        bool isWall = stage.Blocks(new(piece.Position.X, before.Y));
        piece.Moved -= piece.Position - before;
        piece.Position = before;
        piece.Velocity *= isWall ? new Vector2(-line.Bounce, 1) : new Vector2(KeptAlongTheGround, -line.Bounce);
        piece.Spin *= SpinKept;
        piece.IsStuck = line.OnHit == OnHit.Stick || piece.Velocity.Length() < RestingSpeed;
        if (piece.IsStuck) piece.Velocity = default;
        return true;
    }

    void EmitOffspring(EffectLine[] offspring, Vector2 place)
    {
        foreach (var line in offspring)
            if (line.Quality <= stage.Quality) Burst(line, place, 0);
    }

    void Locate(EffectLine line, ref Piece piece)
    {
        var offset = piece.Orbit == 0 ? piece.Offset : Turned(piece.Offset, piece.Orbit * piece.Age);
        if (line.Reach is not null) offset *= line.Reach.At(piece.Age / piece.Life).X;
        if (line.Flat is { } flat)
        {
            piece.IsFar = offset.Y > 0;
            offset.Y *= flat;
        }
        if (line.Sway.X != 0)
        {
            float phase = line.Sway.Y * piece.Age + ChanceFor(line, piece.Number, Purpose.Sway);
            offset.X += line.Sway.X * MathF.Sin(MathF.Tau * phase) * Math.Min(1, piece.Age / SwayOnset);
        }
        piece.Position = (line.Follows ? Point : piece.Home) + offset + piece.Moved;
    }
}
