using System.Runtime.InteropServices;

namespace Engine.Input;

public enum TouchStage { Began, Moved, Stationary, Ended, Canceled }

/// <param name="Position">Screen pixels from the lower left corner.</param>
/// <param name="Delta">The movement since the last frame.</param>
public readonly record struct Touch(int FingerId, Vector2 Position, Vector2 Delta, TouchStage Phase)
{
    public bool IsOver => Phase is TouchStage.Ended or TouchStage.Canceled;
}

/// <summary>The fingers on the screen, oldest first. Each is seen to begin in one frame and to end in a later one.</summary>
public static class Touches
{
    /// <summary>The left mouse button. Real fingers count from 1.</summary>
    public const int MouseFinger = 0;

    static readonly List<Touch> touches = [];

    public static ReadOnlySpan<Touch> All => CollectionsMarshal.AsSpan(touches);

    /// <summary>From the first touch of a real finger until a mouse button, the wheel or a key is used again.</summary>
    public static bool AreInUse { get; internal set; }

    public static Touch? Find(int fingerId)
    {
        int index = IndexOf(fingerId);
        return index < 0 ? null : touches[index];
    }

    internal static void BeginFrame()
    {
        touches.RemoveAll(touch => touch.IsOver);
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
            touch = touch with { Delta = default, Phase = TouchStage.Stationary };
    }

    /// <summary>False when this must wait a frame, because it would hide the finger's beginning or end.</summary>
    internal static bool TryApply(int fingerId, Vector2 position, TouchStage phase)
    {
        int index = IndexOf(fingerId);
        if (index < 0)
        {
            if (phase == TouchStage.Began) touches.Add(new(fingerId, position, default, phase));
            return true;
        }

        var touch = touches[index];
        if (touch.IsOver) return phase != TouchStage.Began;
        if (touch.Phase == TouchStage.Began) return false;
        if (phase == TouchStage.Began) phase = TouchStage.Moved;
        touches[index] = new(fingerId, position, touch.Delta + position - touch.Position, phase);
        return true;
    }

    internal static void CancelAll()
    {
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
            if (!touch.IsOver) touch = touch with { Phase = TouchStage.Canceled };
    }

    static int IndexOf(int fingerId)
    {
        for (int index = 0; index < touches.Count; index++)
            if (touches[index].FingerId == fingerId) return index;
        return -1;
    }
}
