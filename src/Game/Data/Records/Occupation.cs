namespace Thornveil;

/// <summary>Rows (up) and columns (right) from a tile's root cell.</summary>
public readonly record struct CellOffset(int I, int J);

/// <summary>The cells that a large tile covers, its root first, and the box around them and the root.</summary>
public sealed record Occupation(CellOffset[] Offsets)
{
    public int MinI { get; } = Math.Min(0, Offsets.Min(offset => offset.I));
    public int MaxI { get; } = Math.Max(0, Offsets.Max(offset => offset.I));
    public int MinJ { get; } = Math.Min(0, Offsets.Min(offset => offset.J));
    public int MaxJ { get; } = Math.Max(0, Offsets.Max(offset => offset.J));

    public static Occupation? Parse(TableCell cell)
    {
        if (cell.Text.IndexOf(':') > 0) return new(cell.List(entry => new CellOffset(entry[0].Int(), entry[1].Int())));
        Debug.LogError("方块配置错误 跨方块 occupation里没有设值");
        return null;
    }
}
