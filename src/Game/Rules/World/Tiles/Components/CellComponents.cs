namespace ThornveilTileComponent;

// What a cell is. Every cell has the first five; the others come and go with its tile.

/// <summary>Row i counts up from the bottom of the world, column j from the left.</summary>
public record struct TilePosComponent(short i, short j) : IComponent;

public record struct TileTypeComponent(short type) : IComponent
{
    public readonly bool IsEmpty => type == TileTypeConst.Empty;
}

public record struct TileStateComponent(byte state) : IComponent;

public record struct WallTypeComponent(short type) : IComponent
{
    public readonly bool IsEmpty => type == WallTypeConst.Empty;
}

public record struct WallStateComponent(byte state) : IComponent;

/// <summary>The generator or the loader is done with the cell: it may grow and age.</summary>
public struct TileInitedComponent : IComponent;

/// <summary>The facing of furniture, the leaf of a door, or the piece that joins a platform to its neighbours.</summary>
public record struct TileShapeComponent(byte shape) : IComponent;

/// <summary>On a root cell; see <see cref="TileExtraDataBase"/>. The bytes never change: new data is a new array.</summary>
public record struct TileExtraDataComponent(byte[] data) : IComponent;

/// <summary>On the root of a large tile: its other cells, in the order of its footprint.</summary>
public record struct TileRootComponent(Entity[] partData) : IComponent;

/// <summary>On every other cell of a large tile.</summary>
public record struct TilePartComponent(Entity rootEntity) : IComponent;

public struct TileMadeByPlayerComponent : IComponent;

/// <summary>On a root cell: somebody has opened it, works at it or sits in it.</summary>
public struct TileInUseComponent : IComponent;

/// <summary>Seconds until the tile next grows, bears fruit or breeds.</summary>
public record struct UpdateInterval(float interval) : IComponent;

/// <summary>On a nest that had space for more creatures: whether it has still to let some out.</summary>
public record struct TileNestMemberComponent(bool openCreate) : IComponent;

/// <summary>A candidate for the growth of turf. It is passed over once, to prime it.</summary>
public record struct TurfLazyComponent(byte primed) : IComponent;

/// <summary>A body overlaps the cell; the tag outlives it by this many frames.</summary>
public record struct TileOccupyComponent(int frame) : IComponent;

// Copies of flags of the tile's record, for queries.

public struct CrossTileComponent : IComponent;
public struct HaveEcsObject : IComponent;
public struct HaveGameObject : IComponent;
public struct CanDropComponent : IComponent;
