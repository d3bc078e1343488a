namespace Thornveil;

/// <summary>What eating or drinking an item grants; the id is that of the item.</summary>
public sealed record ConsumableData : ITableRecord<ConsumableData>
{
    public enum AnimaType : byte { Eat = 1, Drink = 2 }

    public int Id { get; init; }
    public AnimaType Anima { get; init; }
    public IReadOnlyList<BuffGrant> Buffs { get; init; } = [];

    public static ConsumableData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Anima = row["anima"].Enum<AnimaType>(),
        Buffs = row["buff"].List(BuffGrant.Parse),
    };
}
