namespace Thornveil.WorldGeneration;

public enum GeneratedLiquid : byte { None, Water, Lava, PartialWater }

// Reading and writing cells. Beyond the edge of the world nothing is there and nothing can be written.
public sealed partial class WorldDraft
{
    // Only noted until the last pass, because later passes often take back what earlier ones poured or shaped.
    readonly byte[] shapes;
    readonly GeneratedLiquid[] liquids;

    public bool Contains(int i, int j) => Grid[i, j].Exists;

    public short TypeAt(int i, int j) => Grid[i, j].Type;

    public Block TileAt(int i, int j) => new(Grid[i, j].Type, Grid[i, j].State);

    public GeneratedLiquid LiquidAt(int i, int j) => Contains(i, j) ? liquids[i * Width + j] : GeneratedLiquid.None;

    public byte ShapeAt(int i, int j) => shapes[i * Width + j];

    public bool HasLiquid(int i, int j) => LiquidAt(i, j) != GeneratedLiquid.None;

    public bool IsFullBlock(int i, int j) => Grid[i, j].IsFullBlock;

    public bool IsMudOrStone(int i, int j) => TypeAt(i, j) is TileTypeConst.Mud or TileTypeConst.Stone;

    /// <summary>Inside the world, with neither tile nor liquid.</summary>
    public bool IsOpen(int i, int j) => Contains(i, j) && Grid[i, j].IsEmpty && !HasLiquid(i, j);

    public void SetTile(int i, int j, Block tile) => Grid[i, j].Write(tile.Type, tile.State);

    /// <summary>For terrain. Where furniture or a tree may stand already, <see cref="Replace"/> is the one.</summary>
    public void Set(int i, int j, Fill fill)
    {
        SetTile(i, j, fill.Tile);
        Grid[i, j].WriteWall(fill.Wall);
    }

    public void Set(int i, int j, Fill fill, GeneratedLiquid liquid)
    {
        Set(i, j, fill);
        SetLiquid(i, j, liquid);
    }

    public void SetLiquid(int i, int j, GeneratedLiquid liquid)
    {
        if (Contains(i, j)) liquids[i * Width + j] = liquid;
    }

    public void SetShape(int i, int j, byte shape)
    {
        if (Contains(i, j)) shapes[i * Width + j] = shape;
    }

    /// <summary>A tile with nothing to remember gets no bytes at all.</summary>
    public void SetExtra(int i, int j, byte[] bytes) => Grid[i, j].Mark(bytes.Length > 0, new TileExtraDataComponent(bytes));

    public void Replace(int i, int j, Fill fill)
    {
        Remove(i, j);
        Set(i, j, fill);
    }

    /// <summary>Places a tile with all its cells or not at all. Without <paramref name="force"/> they must be empty.</summary>
    public bool TryPlace(int i, int j, Block tile, bool force = false)
    {
        var footprint = new Footprint(Grid[i, j], tile.Data);
        if (!footprint.Cells.All(cell => cell.Exists && (force || cell.IsEmpty))) return false;

        foreach (var cell in footprint.Cells) Remove(cell.I, cell.J);
        foreach (var cell in footprint.Cells) cell.Write(tile.Type, tile.State);
        if (footprint.IsLarge) footprint.Link();
        return true;
    }

    /// <summary>Takes away the whole tile that a cell belongs to, and what it held.</summary>
    public void Remove(int i, int j)
    {
        if (Grid[i, j].IsEmpty) return;
        var root = Grid[i, j].Root;
        Erase(root);
        if (root.TryGet(out TileRootComponent large))
            foreach (var part in large.partData) Erase(Grid[part]);
        root.Remove<TileRootComponent>();
    }

    void Erase(Cell cell)
    {
        cell.Write(TileTypeConst.Empty, TileStateConst.Empty);
        cell.Remove<TilePartComponent>();
        cell.Remove<TileExtraDataComponent>();
        shapes[cell.Index] = 0;
    }
}
