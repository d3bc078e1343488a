namespace Thornveil.Network;

/// <summary>
/// The last places that another game has told of its player. He is shown a little in the past, between two of them: a guess
/// would carry him past where he stops and into the ground where he lands. The places are taken to be one tick apart however
/// they arrive, so an uneven line does not show in his steps.
/// </summary>
struct Trail(Vector2 place) : IComponent
{
    /// <summary>How far he is behind a place when that arrives. The next may then be a frame late.</summary>
    const float UsualTicksBehind = 1.5f;

    const float MaxTicksBehind = 3;

    /// <summary>The share by which each arrival puts that distance right.</summary>
    const float Correction = 0.1f;

    Vector2 newest = place, second = place, third = place, oldest = place;
    float ticksBehind = UsualTicksBehind;

    public readonly Vector2 Newest => newest;

    /// <summary>Above 0 when the trail has run out.</summary>
    public readonly float SecondsOverdue => -ticksBehind * RoomGame.SyncInterval;

    public readonly Vector2 Now => ticksBehind switch
    {
        <= 0 => newest,
        <= 1 => Vector2.Lerp(newest, second, ticksBehind),
        <= 2 => Vector2.Lerp(second, third, ticksBehind - 1),
        _ => Vector2.Lerp(third, oldest, ticksBehind - 2),
    };

    public void Extend(Vector2 to)
    {
        oldest = third;
        third = second;
        second = newest;
        newest = to;
        ticksBehind = Math.Clamp(float.Lerp(ticksBehind + 1, UsualTicksBehind, Correction), 0, MaxTicksBehind);
    }

    public void Advance(float seconds) => ticksBehind -= seconds / RoomGame.SyncInterval;
}
