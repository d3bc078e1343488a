using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>An endless wheel seen from the front: its rows shrink, fade and crowd away from the middle.</summary>
public abstract class DrumScrollView : ScrollViewCircle
{
    /// <summary>Just short of the half at which the row before would still count.</summary>
    const float RollIn = 0.45f;

    /// <summary>Above 1 the drum is flatter.</summary>
    protected virtual float ScalePeriodRate => 1;

    protected virtual float ScaleCenterRate => 1;

    /// <summary>The row this many further on is the centre at once, and rolls into its place.</summary>
    public void Turn(int rows) => StopAt((RowsScrolled + rows - Math.Sign(rows) * (autoFixPos ? RollIn : 0)) * cellSizeY);

    public override void Reset()
    {
        startY = cellSizeY * ((itemCount - 1) / 2);
        base.Reset();
    }

    protected override void Place(SceneObject row, int index)
    {
        float fromCentre = HeightOf(index) + Offset;
        float size = MathF.Cos(MathF.PI * fromCentre / (cellSizeY * itemCount * ScalePeriodRate));
        float scale = index == FirstIndex + itemCount / 2 ? size * ScaleCenterRate : size;
        row.LocalPosition = new(0, HeightOf(index) - Math.Sign(fromCentre) * (1 - size) * cellSizeY, 0);
        row.LocalScale = new(scale);
        row.GetOrAdd<OpacityGroup>().Alpha = size;
        if (index == FirstIndex + itemCount / 2) row.SiblingIndex = int.MaxValue;
    }
}

/// <summary>A drum that reports which row is in front.</summary>
public class InteractiveScrollView : DrumScrollView
{
    /// <summary>Another index has come to the middle.</summary>
    public Action<int>? onSelectIndexChange;

    protected override void OnScrolled()
    {
        int before = CenterIndex;
        base.OnScrolled();
        if (CenterIndex != before) onSelectIndexChange?.Invoke(CenterIndex);
    }
}

/// <summary>The wheel of the count picker.</summary>
public sealed class NumberFilterScrollView : InteractiveScrollView
{
    public void Raise() => Turn(1);

    public void Reduce() => Turn(-1);
}

/// <summary>A wheel of categories. No panel has one: the crafting panel uses <see cref="CraftingTagGrid"/>.</summary>
public sealed class CraftingTagScrollView : DrumScrollView
{
    /// <summary>An index has lost or gained the centre.</summary>
    public Action<SceneObject?, int, bool>? onSelectIndexChange;

    public Action? onAutoFixComplete;

    protected override float ScalePeriodRate => 1.5f;
    protected override float ScaleCenterRate => 1.25f;

    /// <summary>Reports it even if it is already selected.</summary>
    public void SetCenterIndex(int index)
    {
        onSelectIndexChange?.Invoke(RowOf(CenterIndex), CenterIndex, false);
        CenterIndex = index;
        onSelectIndexChange?.Invoke(RowOf(index), index, true);
    }

    protected override void OnScrolled()
    {
        int centre = FirstIndex + itemCount / 2;
        if (centre != CenterIndex) SetCenterIndex(centre);
    }

    protected override void Settle()
    {
        float before = Offset;
        base.Settle();
        if (Offset != before && Offset == RowsScrolled * cellSizeY) onAutoFixComplete?.Invoke();
    }
}
