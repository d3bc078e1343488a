using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>An endless wheel that looks like one: its rows shrink, fade and draw together towards the ends.</summary>
public sealed class InteractiveScrollView : ScrollViewCircle
{
    /// <summary>Another index has come to the middle.</summary>
    public Action<int>? onSelectIndexChange;

    protected override float HeightOf(int index) => (startIndex + itemCount / 2 - index) * cellSizeY;

    protected override void Place(SceneObject row, int index)
    {
        float fromMiddle = HeightOf(index) + Offset, size = Math.Max(0, float.CosPi(fromMiddle / (cellSizeY * itemCount)));
        row.LocalScale = new(size);
        row.GetOrAdd<OpacityGroup>().Alpha = size;
        row.LocalPosition = new(0, HeightOf(index) - MathF.CopySign((1 - size) * cellSizeY, fromMiddle), 0);
    }

    protected override void OnScrolled()
    {
        int before = CenterIndex;
        base.OnScrolled();
        RowOf(CenterIndex)?.SiblingIndex = int.MaxValue;
        if (CenterIndex != before) onSelectIndexChange?.Invoke(CenterIndex);
    }
}
