namespace Thornveil.MapEditor;

/// <summary>What one tile remembers: a chest's contents, a furnace's fire.</summary>
public sealed record TileExtraSnapshot
{
    public int cellIndex;

    /// <summary>Names the format of the payload, such as "Chest/v1".</summary>
    public string extraType = "";

    public byte[] payload = [];

    public TileExtraSnapshot Copy() => this with { payload = [.. payload] };
}

/// <summary>A piece of furniture that covers several cells, or a single one that faces a side.</summary>
public sealed record MultiTileSnapshot
{
    public int rootCellIndex;
    public int itemId;
    public short width;
    public short height;
    public byte shape;
    public bool flipX;

    /// <summary>The root among them.</summary>
    public List<int> occupiedCellIndices = [];

    /// <summary>The shape as a cell of the world holds it.</summary>
    public byte ShapeWithFacing =>
        (byte)(flipX ? shape | TileFacingRules.FlipXShapeMask : shape & ~TileFacingRules.FlipXShapeMask);
}

public enum MapEntityKind : byte { Item = 1, Creature = 2 }

/// <summary>An item or creature placed in a map, at a position in cells.</summary>
public sealed record MapEntitySnapshot
{
    public string guid = "";
    public MapEntityKind kind;
    public int typeId;
    public float x;
    public float y;
    public bool flipX;
    public byte[] payload = [];

    /// <summary>The cell it stands in; no map has the cell of a position that is not a number.</summary>
    public (int I, int J) Cell => float.IsNaN(x) || float.IsNaN(y) ? (-1, -1) : (Round.Down(y), Round.Down(x));
}

public enum MapMarkerType : byte { SpawnPoint = 1, TeleportPoint = 2, SectionAnchor = 3, Boundary = 4 }

/// <summary>A named cell. The payload has no format and is carried unchanged.</summary>
public sealed record MapMarker
{
    public string guid = "";
    public MapMarkerType type;
    public int i;
    public int j;
    public string name = "";
    public byte[] payload = [];
}
