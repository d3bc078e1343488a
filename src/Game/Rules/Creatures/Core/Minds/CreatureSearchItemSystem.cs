using System.Runtime.InteropServices;
using Engine.Time;

namespace ThornveilCreatureSystem;

/// <summary>Creatures with a taste for certain items look for the nearest: at their birth, and then every few seconds.</summary>
[In<CreatureAIGroup>, After<CreatureAIAnalyseSystem>]
public sealed class CreatureSearchItemSystem : CreatureSystem
{
    const float SecondsBetweenSearches = 4;

    readonly Query items = new Query().All<ItemUnitComponent, Position>().None<UnitDestroyComponent>();
    readonly List<Entity> lying = [];
    Interval appetite = new(SecondsBetweenSearches);

    protected override void OnUpdate()
    {
        bool allLookAgain = appetite.Tick(Time.Delta);
        items.CopyTo(lying);
        foreach (var me in Scene.Acting)
        {
            if (allLookAgain && me.Row.SearchItems.Count > 0 && me.IsSeen) me.Add<CreatureSearchItemComponent>();
            if (lying.Count == 0 || !me.Remove<CreatureSearchItemComponent>()) continue;
            if (me.Nearest(CollectionsMarshal.AsSpan(lying), Fancies) is { IsNone: false } item)
                me.Add(new CreaturePickUpItemComponent(item));
        }
    }

    /// <summary>What waits for its owner is nobody's food.</summary>
    static readonly UnitPredicate Fancies = (me, item) =>
        me.Row.SearchItems.Contains(me.Entities.Get<ItemUnitComponent>(item).itemId) && !UnitManager.Instance.IsPersistent(item);
}
