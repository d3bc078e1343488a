namespace ThornveilTileComponent;

// What the rules tell the picture, and the picture notes on the cells it shows.

/// <summary>The cell is in view; the entity, if any, shows its tile and goes with the grid.</summary>
public record struct RenderTileSignComponent(Entity entity) : IComponent;

/// <inheritdoc cref="RenderTileSignComponent"/>
public record struct RenderWallSignComponent(Entity entity) : IComponent;

/// <summary>The tile looks different now. Nothing is placed here until the picture has caught up.</summary>
public struct ReRenderTileSignComponent : IComponent;

/// <inheritdoc cref="ReRenderTileSignComponent"/>
public struct ReRenderWallSignComponent : IComponent;

/// <summary>Only the turf on the tile has changed.</summary>
public struct TurfVisualUpdateComponent : IComponent;

/// <summary>The tile that a scene object showed is gone.</summary>
public struct HaveGameObjectBefore : IComponent;

public struct AddTileHightlightComponent : IComponent;
public struct RemoveTileHightlightComponent : IComponent;
