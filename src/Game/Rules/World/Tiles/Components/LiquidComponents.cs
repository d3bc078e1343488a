namespace ThornveilTileComponent;

/// <summary>Up to 255, which fills the cell. A dry cell has no such component.</summary>
public record struct LiquidWaterComponent(byte volume) : IComponent;

/// <inheritdoc cref="LiquidWaterComponent"/>
public record struct LiquidLavaComponent(byte volume) : IComponent;

/// <summary>The sum of what was poured in or scooped out since the last step. Absent while nothing waits.</summary>
public record struct LiquidWaterAddBufferData(int volume) : IComponent;

/// <inheritdoc cref="LiquidWaterAddBufferData"/>
public record struct LiquidLavaAddBufferData(int volume) : IComponent;

/// <summary>The next step must look at this cell.</summary>
public struct LiquidActiveComponent : IComponent;
