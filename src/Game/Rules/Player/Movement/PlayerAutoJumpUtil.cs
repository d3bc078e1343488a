namespace ThornveilPlayerSystem;

/// <summary>
/// Whether a body that is steered against a step of one block has space to hop onto it.
/// The game does not ask it: the step-up that the player feels is <see cref="ThornveilUnitSystem.PlayerFooting"/>.
/// </summary>
public static class PlayerAutoJumpUtil
{
    /// <summary>How far the stick must be pushed: sideways, or upwards with a lean.</summary>
    const float SidewaysFrom = 0.15f, UpwardFrom = 0.25f, LeansFrom = 0.05f;

    const float LookAhead = 0.5f, UnderTheSoles = 0.001f;

    public static bool IsUpwardJoystickMove(Vector2 move) => move.Y > UpwardFrom && move.Y >= MathF.Abs(move.X);

    public static bool ShouldAutoJump(Vector2 move, Rect body, TileGrid grid)
    {
        bool isSteered = MathF.Abs(move.X) > SidewaysFrom || (IsUpwardJoystickMove(move) && MathF.Abs(move.X) >= LeansFrom);
        int side = MathF.Sign(move.X);
        return isSteered
            && (IsOneBlockStepAhead(side, body, grid) || IsOneBlockStepAhead(side, body.Move(new(side * LookAhead, 0)), grid));
    }

    /// <param name="side">-1 for left, 1 for right.</param>
    public static bool IsOneBlockStepAhead(int side, Rect body, TileGrid grid)
    {
        var first = Round.Down(body.Left);
        var beyond = (int)MathF.Ceiling(body.Right);
        var step = grid[Round.Down(body.Bottom - UnderTheSoles) + 1, side < 0 ? first - 1 : beyond];

        // Over the step and over the body alike, up to the second row above its head.
        int rows = (int)MathF.Ceiling(body.Top) + 1 - step.I;
        var space = grid.Box(step.I + 1, Math.Min(first, step.J), rows, beyond - first + 1);
        return step is { Exists: true, IsFullBlock: true } && !space.Any(cell => cell.Exists && cell.IsFullBlock);
    }
}
