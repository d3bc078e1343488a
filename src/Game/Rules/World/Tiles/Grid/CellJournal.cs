namespace Thornveil;

/// <summary>The cells that have changed since somebody last looked, whichever rule changed them.</summary>
public sealed class CellJournal
{
    public Page Tiles { get; } = new();
    public Page Walls { get; } = new();
    public Page Shapes { get; } = new();
    public Page Records { get; } = new();
    public Page Liquids { get; } = new();

    /// <summary>Each cell once, the one that has waited longest first.</summary>
    public sealed class Page
    {
        readonly Queue<Cell> order = [];
        readonly HashSet<int> noted = [];

        public void Note(Cell cell)
        {
            if (noted.Add(cell.Index)) order.Enqueue(cell);
        }

        public bool TryTake(out Cell cell) => order.TryDequeue(out cell) && noted.Remove(cell.Index);
    }
}
