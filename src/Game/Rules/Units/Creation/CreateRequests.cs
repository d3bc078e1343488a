namespace ThornveilUnitComponent;

public enum CreateType : byte { None, NatureCreate, NestCreate }

/// <summary>The order for one unit, waiting in the unit manager's queue.</summary>
public struct UnitCreateBufferData : IListElement
{
    /// <summary>The summoner or shooter, if there is one.</summary>
    public Entity creatorEntity;

    public uint creatorUnitId;
    public uint creatorBuffId;
    public uint unitId;
    public int unitType;
    public short unitKind;
    public Vector2 unitPos;

    /// <summary>The direction of its motion in degrees, counter-clockwise from the right.</summary>
    public float angle;

    public float velocity;

    /// <summary>False when another peer simulates the unit.</summary>
    public bool local;

    public InfoBlob info;
    public CreateType createType;
}

/// <summary>On an entity of its own: an order that has no unit id yet. It takes a frame longer than a queued one.</summary>
public struct UnitCreateComponent : IComponent
{
    public float velocity;
    public Entity creatorEntity;
    public uint creatorUnitId;
    public uint creatorBuffId;
    public int unitType;
    public short unitKind;
    public Vector2 unitPos;
    public float angle;
    public bool local;
    public InfoBlob info;
    public CreateType createType;

    public readonly UnitCreateBufferData ToRecord(uint unitId) => new()
    {
        creatorEntity = creatorEntity,
        creatorUnitId = creatorUnitId,
        creatorBuffId = creatorBuffId,
        unitId = unitId,
        unitType = unitType,
        unitKind = unitKind,
        unitPos = unitPos,
        angle = angle,
        velocity = velocity,
        local = local,
        info = info,
        createType = createType,
    };
}

/// <summary>On an entity of its own: a request that waits for some seconds.</summary>
public record struct UnitCreateDelayComponent(float delayTimer, UnitCreateComponent request) : IComponent;
