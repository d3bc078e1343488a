using System.Runtime.InteropServices;
using Engine.Scene;

namespace Engine.Interface;

/// <summary>What a node inherits from those above it.</summary>
/// <param name="Box">In world units: the part that all masks leave.</param>
/// <param name="Shape">The innermost mask that is not a box.</param>
readonly record struct Surroundings(
    float Alpha, bool CatchesPointers, Rect? Box, Mask? Shape, (bool AboveBlur, int Layer, int Order) Rank);

/// <summary>The graphics that a tree shows, back to front: the one list that both drawing and pointers go by.</summary>
sealed class Showing
{
    public readonly record struct Entry(Graphic Graphic, Surroundings Surroundings, int Arrival) : IComparable<Entry>
    {
        public int CompareTo(Entry other) => (Surroundings.Rank, Arrival).CompareTo((other.Surroundings.Rank, other.Arrival));
    }

    readonly List<Entry> entries = [];
    (int Revision, Matrix3x2 Place) collectedAt = (-1, default);
    bool isSorted;

    public ReadOnlySpan<Entry> Entries => CollectionsMarshal.AsSpan(entries);

    /// <summary>Grows with every change.</summary>
    public int Version { get; private set; }

    public Vector2 RootScale { get; private set; }

    public void Update(SceneObject root)
    {
        if (collectedAt == (root.Revision, root.LocalToWorld)) return;
        Layout.Update(root);
        entries.Clear();
        isSorted = true;
        Collect(root, new(Alpha: 1, CatchesPointers: true, Box: null, Shape: null, Rank: default));
        if (!isSorted) CollectionsMarshal.AsSpan(entries).Sort();
        DropWhatIsHidden();
        collectedAt = (root.Revision, root.LocalToWorld);
        RootScale = root.Scale;
        Version++;
    }

    public void Raycast(Vector2 world, List<SceneObject> hits)
    {
        for (int i = entries.Count - 1; i >= 0; i--)
        {
            ref readonly var entry = ref Entries[i];
            if (entry.Graphic.TakesPointers && entry.Surroundings.CatchesPointers
                && entry.Surroundings.Box?.Contains(world) != false && entry.Graphic.Catches(world))
                hits.Add(entry.Graphic.Object);
        }
    }

    void Collect(SceneObject node, Surroundings around)
    {
        var behaviours = node.Behaviours;
        if (node.Layer == Canvas.AboveBlurLayer) around = around with { Rank = around.Rank with { AboveBlur = true } };
        for (int i = 0; i < behaviours.Count; i++)
            if (behaviours[i].Enabled) Inherit(behaviours[i], ref around);

        for (int i = 0; i < behaviours.Count; i++)
            if (behaviours[i] is Graphic { Enabled: true } graphic)
                Add(new(graphic, graphic.Maskable ? around : around with { Box = null, Shape = null }, entries.Count));

        if (node.Get<Mask>() is { Enabled: true, Shape: MaskShape.Picture } stencil) around = around with { Shape = stencil };
        for (int i = 0; i < node.Children.Count; i++)
            if (node.Children[i].Active) Collect(node.Children[i], around);
    }

    void DropWhatIsHidden()
    {
        int curtain = entries.FindLastIndex(
            static entry => entry.Surroundings.Alpha >= 1 && entry.Graphic.Object.Get<Curtain>() is not null);
        if (curtain > 0) entries.RemoveRange(0, curtain);
    }

    void Add(in Entry entry)
    {
        isSorted &= entries.Count == 0 || entries[^1].Surroundings.Rank.CompareTo(entry.Surroundings.Rank) <= 0;
        entries.Add(entry);
    }

    static void Inherit(Behaviour behaviour, ref Surroundings around)
    {
        switch (behaviour)
        {
            case OpacityGroup group:
                around = around with
                { Alpha = around.Alpha * group.Alpha, CatchesPointers = around.CatchesPointers && group.TakesPointers };
                break;
            case CanvasOrder order:
                around = around with { Rank = (around.Rank.AboveBlur, order.Layer, order.Order) };
                break;
            case Mask { Shape: MaskShape.Box } mask:
                var box = mask.Box.Rect.Bounds(mask.Object.LocalToWorld);
                around = around with { Box = around.Box?.Intersect(box) ?? box };
                break;
            case Mask { Shape: MaskShape.Round } oval:
                around = around with { Shape = oval };
                break;
        }
    }
}
