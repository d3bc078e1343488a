namespace ThornveilUnitComponent;

/// <summary>Another unit that this one touches. A pair found in two ways is in the list twice.</summary>
[ListCapacity(192)]
public record struct UnitTriggerEventBufferData(Entity selfEntity, Entity otherEntity, UnitTriggerEventBufferData.EventType state)
    : IListElement
{
    public enum EventType { Enter, Stay, Exit }

    public readonly bool IsTouching => state != EventType.Exit;
}
