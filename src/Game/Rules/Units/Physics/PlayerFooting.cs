namespace ThornveilUnitSystem;

/// <summary>
/// The small aids that carry a player over steps, out of the water and up and down stairs, and the sound of his landing.
/// </summary>
static class PlayerFooting
{
    const float PushesFrom = 0.15f;
    const float StillBelow = 0.05f;
    const float PushSeconds = 0.1f;
    const float HopSpeed = 9;

    /// <summary>How far a stroke takes a swimmer above the height at which he floats.</summary>
    const float StrokeRise = 0.09f;

    /// <summary>How much the surface may fall from one step to the next, since it is seldom quite even.</summary>
    const float Unevenness = 0.02f;

    const float PLATFORM_ERROR_VALUE = 0.05f;
    const float RiseShare = 0.25f;

    const float LoudestImpact = -20;
    const float Slack = 0.001f;

    public static void Help(ref TileBody body, ref Vector2 velocity, ref PlayerTimerComponent timer, bool isWet, float delta)
    {
        bool hops = isWet ? SwimOut(body, ref velocity) : StepUp(body, ref velocity, ref timer, delta);
        if (hops) return;

        StepDown(ref body, velocity);
        ClimbStair(ref body, ref velocity);
    }

    /// <summary>
    /// Whether a stroke keeps a swimmer afloat though it has taken him above the height at which he floats. He rests up there: if
    /// he sank back before the next, the whole picture would tremble.
    /// </summary>
    public static bool TreadWater(ref TileBody body, ref Vector2 velocity, float surface, float delta)
    {
        float floats = surface - body.Size.Y * Immersion.FloatsFromShare, highest = floats + StrokeRise;
        bool strokes = velocity.Y is > 0 and <= ConfigManager.UNIT_FLOAT_SPEED && !body.IsBlocked(Sides.Left | Sides.Right);
        bool isAtSurface = body.Bottom > floats && body.Bottom - velocity.Y * delta <= highest + Unevenness;
        if (!strokes || !isAtSurface) return false;

        // Onto a raft, or ground that lies almost as high, he must come down again.
        if (Obstacle.At(body.Grid.At(new(body.Center.X, floats))).Kind != ObstacleKind.None) return false;
        if (body.Bottom > highest)
        {
            body.Lay(Sides.Bottom, highest);
            velocity.Y = 0;
        }
        return true;
    }

    /// <summary>The heavy step of the tile under his feet, louder the faster he came down.</summary>
    public static void SoundLanding(CommandBuffer commands, in TileBody body, float impact)
    {
        var ground = body.Grid.At(new(body.Center.X, body.Bottom + Slack)).Below;
        float volume = Scalar.Clamp01(impact / LoudestImpact);
        Sound3DCreateEvent.PostUnvaried(commands, ground.Data.FootStepHeavyAudio, body.Position, volume > Slack ? volume : 1);
    }

    static bool SwimOut(in TileBody body, ref Vector2 velocity)
    {
        if (!HasSpaceAbove(body, PushedWall(body, velocity.X, 0))) return false;
        velocity.Y = MathF.Max(velocity.Y, HopSpeed);
        return true;
    }

    /// <summary>Leaning against a single block for a moment, he hops onto it; and so on up a whole flight of them.</summary>
    static bool StepUp(in TileBody body, ref Vector2 velocity, ref PlayerTimerComponent timer, float delta)
    {
        var wall = PushedWall(body, InputManager.Instance?.MoveVector.X ?? 0, PushesFrom);
        bool stands = body.IsBlocked(Sides.Bottom);
        if (wall != Sides.None && (!stands || MathF.Abs(velocity.Y) > StillBelow)) return false;

        if (!HasSpaceAbove(body, wall))
        {
            timer.autoJumpHoldTimer = 0;
            return false;
        }
        timer.autoJumpHoldTimer += delta;
        if (timer.autoJumpHoldTimer < PushSeconds) return false;

        velocity.Y += HopSpeed;
        timer.autoJumpHoldTimer = 0;
        return true;
    }

    static Sides PushedWall(in TileBody body, float push, float threshold)
    {
        if (push < -threshold) return body.Blocked & Sides.Left;
        return push > threshold ? body.Blocked & Sides.Right : Sides.None;
    }

    /// <summary>Whether he would fit one block higher on that side, and his head would get there.</summary>
    static bool HasSpaceAbove(in TileBody body, Sides wall)
    {
        if (wall == Sides.None) return false;

        var height = (int)MathF.Ceiling(body.Size.Y);
        var width = (int)MathF.Ceiling(body.Size.X);
        int column = wall == Sides.Left ? Round.Down(body.Left) - 1 : Round.Down(body.Right);
        int back = wall == Sides.Left ? 1 : -1;
        var step = body.Grid[Round.Down(body.Bottom), column];
        if (!step.Exists) return false;

        for (int up = 1; up <= height; up++)
            if (step.Offset(up, 0).IsFullBlock) return false;
        for (int along = 1; along <= width; along++)
            if (step.Offset(height, along * back).IsFullBlock) return false;
        return true;
    }

    /// <summary>
    /// Where stairs lead down through a floor, his head meets the floor's edge while the step behind him still holds his heel.
    /// He sinks through that step.
    /// </summary>
    static void StepDown(ref TileBody body, Vector2 velocity)
    {
        bool goesRight = velocity.X > 0;
        if (!body.IsBlocked(goesRight ? Sides.Right : Sides.Left) || !body.IsBlocked(Sides.Bottom)) return;

        byte falling = goesRight ? TileStateConst.WOODEN_PLATFORM_LEFT : TileStateConst.WOODEN_PLATFORM_RIGHT;
        var stair = body.Grid.At(new(goesRight ? body.Left : body.Right, body.Bottom - PLATFORM_ERROR_VALUE));
        if (stair.Type != TileTypeConst.Platform || stair.State % TileFacingRules.PlatformStatesPerStyle != falling) return;

        int ahead = goesRight ? body.LastColumn : body.FirstColumn;
        for (int row = stair.I; row < stair.I + body.Size.Y; row++)
            if (Obstacle.At(body.Grid[row, ahead]).Kind != ObstacleKind.None) return;

        body.Lay(Sides.Bottom, body.Bottom - TileBody.ERROR_VALUE);
    }

    /// <summary>Walking into a wooden stair from its low side eases him towards its top.</summary>
    static void ClimbStair(ref TileBody body, ref Vector2 velocity)
    {
        if (velocity.X == 0) return;
        bool goesRight = velocity.X > 0;
        byte rising = goesRight ? TileStateConst.WOODEN_PLATFORM_RIGHT : TileStateConst.WOODEN_PLATFORM_LEFT;

        for (int row = Round.Down(body.Bottom); row <= Round.Down(body.Top); row++)
            for (int column = Round.Down(body.Left); column <= Round.Down(body.Right); column++)
            {
                if (body.Grid[row, column] is not { Type: TileTypeConst.Platform } stair || stair.State != rising) continue;
                if (EndsAtCeiling(stair, way: goesRight ? 1 : -1)) continue;

                var (lowStep, highStep) = goesRight ? (column, column + 0.5f) : (column + 0.5f, (float)column);
                if (!IsAtFootOf(body, lowStep, row) && !IsAtFootOf(body, highStep, row + 0.5f)) continue;

                body.Stop(Sides.Bottom, float.Lerp(body.Bottom, row + 1, RiseShare));
                velocity.Y = 0;
                return;
            }
    }

    /// <summary>He has no room up there. But where the flight leads on through a narrow opening, he may squeeze in.</summary>
    static bool EndsAtCeiling(Cell stair, int way) =>
        stair.Above.Above.IsFullBlock && stair.Offset(2, 2 * way).Type != TileTypeConst.Platform;

    /// <summary>A step is half a tile wide and half a tile high.</summary>
    static bool IsAtFootOf(in TileBody body, float left, float foot) =>
        body.Right > left && body.Left < left + 0.5f && body.Bottom >= foot - PLATFORM_ERROR_VALUE && body.Bottom < foot + 0.5f;
}
