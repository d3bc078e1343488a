namespace Engine.Entities;

/// <summary>Anything an entity can have and a query can ask for.</summary>
public interface IEntityData;

/// <summary>One value on an entity. A struct without fields is a tag and costs one bit.</summary>
public interface IComponent : IEntityData;

/// <summary>An entity has a list of these, or none; an empty list is still a list.</summary>
public interface IListElement : IEntityData;

/// <summary>How many of these elements a new list has space for, so that it need not grow while the game is played.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class ListCapacityAttribute(int elements) : Attribute
{
    public int Elements => elements;
}

/// <summary>Hides an entity from all queries that do not ask for it.</summary>
public struct Disabled : IComponent;

/// <summary>Marks a template: hidden from queries like <see cref="Disabled"/>, and not handed on to copies.</summary>
public struct Prototype : IComponent;

/// <summary>On a root: the entities that are copied and destroyed with it, in order, the root itself first.</summary>
public record struct LinkedEntity(Entity Value) : IListElement;

/// <summary>Where an entity stands in the world; z is depth.</summary>
public struct Position(Vector3 value) : IComponent
{
    public Vector3 Value = value;

    public Vector2 XY
    {
        readonly get => new(Value.X, Value.Y);
        set => Value = new(value, Value.Z);
    }
}

/// <summary>How an entity is turned in the plane, counter-clockwise.</summary>
public record struct Rotation(float Degrees) : IComponent;
