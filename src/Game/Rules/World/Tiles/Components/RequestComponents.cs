namespace ThornveilTileComponent;

// What is asked of a cell, and what it reports. Each of these stays for a frame or two.

/// <param name="dropItem">Without it the tile goes silently, and its contents with it.</param>
/// <param name="contentsLast">Nobody may be there to gather what spills, so it is never swept up.</param>
public record struct TileDigComponent(bool dropItem, bool contentsLast = false) : IComponent;

/// <param name="force">What is in the way is dug first, and the placement waits for that.</param>
public record struct TilePlaceComponent(
    int tileId, bool force = false, bool digDropsWhenRemoving = false, bool madeByPlayer = false) : IComponent;

/// <summary>On the other cells of a large tile while its placement waits on the root.</summary>
public record struct TileReservedComponent(Entity rootEntity) : IComponent;

/// <param name="restoreWallType">The natural wall that comes to light, or 0.</param>
public record struct WallDigComponent(bool dropItem, short restoreWallType = 0) : IComponent;

public record struct WallPlaceComponent(int wallId, bool force = false) : IComponent;

public record struct TileTypeChangeComponent(short type) : IComponent;
public record struct TileStateChangeComponent(byte state) : IComponent;
public record struct TileShapeChangeComponent(byte shape) : IComponent;
public record struct TileExtraDataChangeComponent(byte[] data) : IComponent;
public record struct WallTypeChangeComponent(short type) : IComponent;
public record struct WallStateChangeComponent(byte state) : IComponent;

/// <summary>Present in the first frame in which the cell has its new tile.</summary>
public record struct TileChangeEventComponent(int oldTileId, int newTileId) : IComponent;

/// <summary>The tile may have lost its footing.</summary>
public struct TileDropActiveComponent : IComponent;

/// <summary>A platform must choose its piece anew.</summary>
public struct TileShapeInitingComponent : IComponent;

/// <summary>A platform that was drawn by hand keeps its state the next time it chooses its piece.</summary>
public struct TileShapeStateLockComponent : IComponent;

public struct TileInteractiveStartComponent : IComponent;
public struct TileInteractiveEndComponent : IComponent;

/// <summary>The tile that the player would use now.</summary>
public struct TileInteractSelectedComponent : IComponent;

/// <summary>On a player who sits or lies: the root of the furniture, and where it holds them.</summary>
public record struct InteractivingComponent(Entity tileEntity, Vector3 lockPos) : IComponent;
