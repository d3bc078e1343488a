namespace ThornveilRenderCameraComponent;

// How the render systems hand cells to each other. The tags that the rules set stand with the tile components.

/// <summary>The cell has come into the window, or has changed there, and waits for its picture.</summary>
public struct AddRenderTileSignComponent : IComponent;

/// <inheritdoc cref="AddRenderTileSignComponent"/>
public struct AddRenderWallSignComponent : IComponent;

/// <summary>A render entity shows the cell's tile.</summary>
public struct HasRenderTileEcsObjectComponent : IComponent;

/// <summary>The cell's tile waits for a scene object to show it.</summary>
public struct AddRenderTileGameObject : IComponent;

/// <summary>A neighbour has changed, so the cell's borders may have.</summary>
public struct ReRenderLinkTileSignComponent : IComponent;

/// <inheritdoc cref="ReRenderLinkTileSignComponent"/>
public struct ReRenderLinkWallSignComponent : IComponent;

/// <summary>The large tile to which this cell belongs has left the window.</summary>
public struct RemoveRenderTilePartSignComponent : IComponent;
