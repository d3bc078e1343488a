using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>The air that a diver has left: the children of its node are bubbles that shrink one after the other.</summary>
public sealed class UICreatureOxygen : Behaviour
{
    /// <summary>From full to almost gone.</summary>
    static readonly string[] Frames = [.. Enumerable.Range(1, 6).Select(frame => $"UI_OxygenBubble_{frame}")];

    /// <summary>From 0 to 1.</summary>
    [NotCopied]
    public float Oxygen
    {
        get;
        set
        {
            field = value;
            var bubbles = Object.Children;
            for (int i = 0; i < bubbles.Count; i++) Show(bubbles[i], Math.Min(1, value * bubbles.Count - i));
        }
    }

    static void Show(SceneObject bubble, float share)
    {
        bubble.Active = share > 0;
        int frame = Math.Min(Frames.Length - 1, (int)((1 - share) * Frames.Length));
        if (bubble.Active) bubble.Get<Image>()!.SetSpriteWithAtlas(AtlasName.UI1, Frames[frame]);
    }
}
