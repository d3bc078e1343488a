namespace ThornveilUnitComponent;

/// <summary>On a creature whose health another game has changed: show its bar, running from this health.</summary>
public record struct UnitHpBarCreateComponent(float hp) : IComponent;
