namespace ThornveilPlayerSystem;

static class Ballistics
{
    /// <summary>
    /// The flatter of the two angles, in degrees, at which a shot that falls passes through a point. For a point out of
    /// range it is the angle that carries furthest that way.
    /// </summary>
    /// <param name="offset">From the muzzle to the point.</param>
    /// <param name="gravity">Positive downwards.</param>
    public static float AngleToHit(Vector2 offset, float speed, float gravity)
    {
        float distance = offset.Length(), ahead = MathF.Abs(offset.X);
        float direct = MathF.Atan2(offset.Y, ahead);
        float sine = (gravity * ahead * ahead / (speed * speed) + offset.Y) / distance;
        float raised = (direct + MathF.Asin(Math.Clamp(sine, -1, 1))) / 2;
        return float.RadiansToDegrees(offset.X < 0 ? MathF.PI - raised : raised);
    }
}
