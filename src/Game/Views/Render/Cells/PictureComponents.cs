using Engine.Graphics;
using static Thornveil.WallTypeConst;

namespace ThornveilRenderCameraComponent;

/// <summary>
/// Makes an entity a render entity: the picture of a cell's tile or wall. Its quads are its <see cref="CellPiece"/> list.
/// </summary>
public record struct CellPictureComponent(Entity cell, CellLook look, int layer = RenderLayers.Default) : IComponent;

/// <summary>One quad of a cell's picture, in world units.</summary>
/// <param name="Texture">Null where the stratum's material brings its own.</param>
[ListCapacity(16)]
public readonly record struct CellPiece(Stratum Stratum, Texture? Texture, Quad Quad) : IListElement;

/// <summary>On a tile's render entity: choose its pieces anew.</summary>
/// <param name="same">The neighbours that join it; none beyond the edge of the world does.</param>
public record struct RenderTileMatUpdateComponent(Neighbours same) : IComponent
{
    /// <summary>A tile joins its own kind; one that links joins every state of its type.</summary>
    public static RenderTileMatUpdateComponent Of(Cell cell) => new(cell.Data.Link
        ? cell.NeighboursThat(static (self, other) => other.Type == self.Type)
        : cell.NeighboursThat(static (self, other) => other.Type == self.Type && other.State == self.State));
}

/// <summary>On a wall's render entity: choose its pieces anew.</summary>
/// <param name="link">Those that are the same, and those that blend into it without an edge.</param>
public record struct RenderWallMatUpdateComponent(Neighbours same, Neighbours link) : IComponent
{
    /// <summary>Hidden walls count too, and a fence holds on to a solid block beside it.</summary>
    public static RenderWallMatUpdateComponent Of(Cell cell)
    {
        var held = Neighbours.None;
        if (cell.WallType is WoodenFence or IronFence)
            held = cell.NeighboursThat(static (_, other) => other.IsFullBlock) & (Neighbours.L | Neighbours.R);
        return new(
            held | cell.NeighboursThat(static (a, b) => SameForEdged(a.WallType, a.WallState, b.WallType, b.WallState)),
            held | cell.NeighboursThat(static (a, b) => LinkForEdged(a.WallType, a.WallState, b.WallType, b.WallState)));
    }
}

/// <summary>On the render entity of a mirror.</summary>
public struct ShaderTileMirrorComponent : IComponent;

/// <summary>On a highlighted render entity: the layer that it goes back to.</summary>
public record struct PreLayerComponent(int layer) : IComponent;
