namespace Engine.Animation;

public readonly record struct ClipEvent(float Time, string Name, int Number = 0, string Text = "");

/// <summary>A movement of one rig. To the rules of a game it is a length, a loop and events; the rest is for the eye.</summary>
public sealed class Clip
{
    public required string Name { get; init; }
    public required float Length { get; init; }

    /// <summary>Where it goes on after its end: 0 for a loop, later for a held pose that stays alive, null to stop.</summary>
    public required float? LoopStart { get; init; }

    /// <summary>Seconds to blend in.</summary>
    public required float Fade { get; init; }

    /// <summary>The track it was made for; only previews ask.</summary>
    public required int Track { get; init; }

    /// <summary>The lowest sole is set on the floor, whatever the legs do.</summary>
    public required bool OnFloor { get; init; }

    /// <summary>Pixels covered in one loop by a clip without footing, such as swimming; else 0.</summary>
    public required float Stride { get; init; }

    /// <summary>In the order of their times.</summary>
    public required ClipEvent[] Events { get; init; }

    /// <summary>Pixels a second, once somebody has measured it.</summary>
    internal float? GroundSpeed { get; set; }

    internal BoneKeys[] Bones { get; init; } = [];
    internal SlotKeys[] Slots { get; init; } = [];

    internal bool Replaces(int bone, Channel channel)
    {
        foreach (var keys in Bones)
            if (keys.Bone == bone && keys.Channel == channel) return !keys.Adds;
        return false;
    }
}

enum Channel { Turn, Move, Size }

readonly record struct BoneKeys(int Bone, Channel Channel, Keys Keys, bool Adds)
{
    public static Vector2 RestOf(Channel channel) => channel == Channel.Size ? Vector2.One : Vector2.Zero;

    public BoneKeys Changed(Retiming timing, float amount, float cycle) =>
        this with { Keys = Keys.Retimed(timing, cycle).Strengthened(amount, RestOf(Channel)) };
}

/// <param name="Above">The slot to be drawn just over, or -1 for its own place.</param>
sealed record SlotKeys(int Slot, Steps<string?>? Picture, Keys? Alpha, Steps<Color>? Tint, Steps<int>? Above)
{
    public SlotKeys Retimed(Retiming timing, float cycle) =>
        new(Slot, Picture?.Retimed(timing), Alpha?.Retimed(timing, cycle), Tint?.Retimed(timing), Above?.Retimed(timing));
}
