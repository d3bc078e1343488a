using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace Thornveil.Gallery;

/// <summary>A page for each figure, with all its clips side by side.</summary>
sealed class FigurePages : IPages
{
    /// <summary>Blows land about now.</summary>
    const float Moment = 0.25f;

    const float PauseAfterClip = 0.6f;

    public IEnumerable<Page> All =>
        from rig in Rigs.Content.All
        where rig.Slots.Any(slot => slot.Picture?.Contains('{') == false)
        select new Page($"figures/{rig.Name}", root => ShowClips(root, rig)) { Seconds = Moment };

    static void ShowClips(SceneObject root, Rig rig)
    {
        var shelf = new Shelf(root, rig.Clips.Count, CellFor(rig));
        foreach (var clip in rig.Clips.Values)
        {
            var clock = shelf.Next(clip.Name).Add(new FigureRenderer { Rig = rig }).Figure.Clock;
            clock.Play(0, "Idle");
            clock.Play(clip.Track, clip.Name);
            if (clip.LoopStart is null) Tween.After(clip.Length + PauseAfterClip, () => { }).Looped()
                .OnLoopComplete(() => clock.Play(clip.Track, clip.Name));
        }
    }

    /// <summary>Space for the figure at rest, and a little for what it does.</summary>
    static Vector2 CellFor(Rig rig)
    {
        var skeleton = new Figure(rig).Skeleton;
        var reach = rig.Slots
            .SelectMany(slot => new[] { slot.Box.Min, slot.Box.Max }
                .Select(corner => Vector2.Abs(Vector2.Transform(corner, skeleton[slot.Bone]))))
            .Aggregate(Vector2.Max);
        return reach * new Vector2(2.2f, 1.15f) / Sprite.PixelsPerUnit;
    }
}
