using Engine.Graphics;

namespace Engine.Animation;

public sealed partial class PlayingEffect
{
    const float GoldenStep = 0.618034f;

    /// <summary>How far a piece of a burst may stray within its own share of the angle and area.</summary>
    const float BurstStray = 0.7f, RoundStray = 0.08f;

    void Emit(EffectLine line)
    {
        if (!line.HasPieces || line.IsOffspring || line.Quality > stage.Quality || line.StartsAtStop != IsStopped) return;
        float running = time - (stopTime ?? line.Start);
        if (running < 0) return;

        var emitter = emitters[line.Index];
        if (line.Kind == LineKind.Stream)
        {
            bool hasRunDry = running > line.Duration;
            if (!hasRunDry) Stream(line, emitter);
            return;
        }
        int due = line.Every > 0 ? 1 + (int)(running / line.Every) : 1;
        for (; emitter.Bursts < due; emitter.Bursts++) Burst(line, Point, Angle);
    }

    /// <summary>The births of one step are spread along the path that the effect has covered in it.</summary>
    void Stream(EffectLine line, Emitter emitter)
    {
        var from = lastPoint ?? Point;
        float gained = line.Step is { } step
            ? Vector2.Distance(from, Point) / (step * Scale)
            : line.Rate.At(0.5f, values) * stage.ShareOfPieces * Step;
        int births = (int)(emitter.Owed + gained);
        for (int i = 1; i <= Math.Min(births, MaxPieces); i++)
        {
            float share = (emitter.Born * GoldenStep + ChanceFor(line, 0, Purpose.Start)) % 1;
            Birth(line, share, Vector2.Lerp(from, Point, Scalar.Clamp01((i - emitter.Owed) / gained)), Angle);
        }
        emitter.Owed += gained - births;
    }

    void Burst(EffectLine line, Vector2 home, float angle)
    {
        int count = line.Kind == LineKind.One
            ? 1
            : Math.Max(1, Round.HalfToEven(line.Count.At(0.5f, values) * stage.ShareOfPieces));
        for (int i = 0; i < count; i++)
        {
            float stray = (ChanceFor(line, emitters[line.Index].Born, Purpose.Share) - 0.5f) * BurstStray;
            Birth(line, (i + 0.5f + stray) / count, home, angle);
        }
    }

    /// <param name="share">The piece's place in its line's range of angles and in its area, 0 to 1.</param>
    void Birth(EffectLine line, float share, Vector2 home, float angle)
    {
        int number = emitters[line.Index].Born++;
        int budget = EffectStage.MaxPieces - (line.Kind == LineKind.Stream ? EffectStage.KeptForBursts : 0);
        if (IsUnseen || PieceCount >= MaxPieces || stage.PieceCount >= budget) return;

        if (line.IsUpright) angle = 0;
        float scale = line.Scale * Scale;
        var offset = line.Area == Area.Beam ? (Target - Point) * share : OffsetInArea(line, number, share) * scale;
        float heading = line.Heading switch
        {
            Heading.Out => AngleOf(offset),
            Heading.In => AngleOf(-offset),
            _ => line.Angle.At(share, values) + angle,
        };
        var piece = new Piece
        {
            Number = number,
            Home = line.Area == Area.Points && Points.Count > 0 ? SpotOnSurface(line, number) : home,
            Offset = offset,
            Moved = Turned(new Vector2(Draw(line.Place.X, Purpose.PlaceX), Draw(line.Place.Y, Purpose.PlaceY)) * scale, angle),
            Velocity = Towards(heading) * Draw(line.Speed, Purpose.Speed) * scale,
            Life = Draw(line.Life, Purpose.Life),
            Size = Draw(line.Size, Purpose.Size) * line.Scale,
            Turn = Draw(line.Turn, Purpose.Turn) + (line.Follows || line.FacesWay ? 0 : angle),
            Spin = Draw(line.Spin, Purpose.Spin),
            Orbit = Draw(line.Orbit, Purpose.Orbit),
            Heading = heading,
        };
        Locate(line, ref piece);
        if ((line.OnHit != OnHit.No && stage.Blocks(piece.Position)) || IsUnderShelter(piece.Position)) return;
        emitters[line.Index].Pieces.Add(piece);
        Count(1);

        float Draw(Amount amount, Purpose purpose) => amount.At(ChanceFor(line, number, purpose), values);
    }

    /// <summary>Lines and boxes are filled from the right, as angles are: what stands on the left flies to the left.</summary>
    Vector2 OffsetInArea(EffectLine line, int number, float share)
    {
        var (width, height) = line.AreaSize;
        float depth = ChanceFor(line, number, Purpose.Depth);
        return line.Area switch
        {
            Area.Ring => Around() * width.At(depth, values),
            Area.Disc => Around() * width.At(1, values) * MathF.Sqrt(depth),
            Area.Line or Area.Box => new(width.At(0, values) * (0.5f - share), height.At(0, values) * (depth - 0.5f)),
            _ => Vector2.Zero,
        };

        Vector2 Around() => Towards(360 * (share + ChanceFor(line, number, Purpose.Round) * RoundStray));
    }

    Vector2 SpotOnSurface(EffectLine line, int number) =>
        Points[(int)(ChanceFor(line, number, Purpose.Spot) * Points.Count)]
        + new Vector2((ChanceFor(line, number, Purpose.SpotX) - 0.5f) * Sprite.PixelsPerUnit, 0);

    /// <summary>Chance without memory, 0 to 1: lines and pieces never disturb each other.</summary>
    float ChanceFor(EffectLine line, int number, Purpose purpose)
    {
        uint ofLine = XorShift32.WangHash(seed ^ (uint)(line.Index << 24 | (int)purpose << 16));
        return XorShift32.FromIndex(ofLine + (uint)number).NextFloat();
    }
}
