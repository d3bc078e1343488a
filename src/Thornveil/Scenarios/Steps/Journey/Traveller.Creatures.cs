using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Scenarios;

// Hunting and self-defence.
sealed partial class Traveller
{
    const int MaxFramesOfAFight = 20 * 60, FramesOfALook = 6 * 60, FramesBetweenSteps = 30, MaxLooks = 150, MaxFoes = 8;
    const float SwordReach = 1.4f, Threatening = 3, HuntingGround = 90;

    static readonly int[] Swords = [50000008, 50000006, 50000004, 50000002, 50000000];

    /// <summary>Columns from the camp. Creatures appear off screen: fish come only when he is far from their pool.</summary>
    static readonly int[] Stroll = [0, 20, 38, -20, -38];

    /// <summary>Creatures that he could not get at.</summary>
    readonly HashSet<Entity> spared = [];

    int looks;

    /// <summary>Fights those of these kinds that turn up around here, and picks up the item if one is named.</summary>
    public void Hunt(int[] kinds, int? itemId, Condition goal)
    {
        var camp = Footing;
        Persist(goal.Holds, MaxLooks, () =>
        {
            MakeRoom();
            if (itemId is { } lying) PickUp(lying);
            if (goal.Holds() || Await(kinds, camp) is not { } prey) return;
            Fight(prey, pursues: true);
            player.Frames(FramesBetweenSteps);
            if (itemId is { } dropped) PickUp(dropped);
        }, () => $"it is still {goal.Actual}");
    }

    public void Saddle(int[] kinds, int saddleId)
    {
        var camp = Footing;
        Persist(() => Count(saddleId) == 0, MaxLooks, () =>
        {
            if (Await(kinds, camp) is not { } mount) return;
            Take(saddleId);
            StepUpTo(mount);
            if (IsAlive(mount)) RightClick(Entities.UnitBox(mount).Center);
        }, () => "the saddle is still in the bag");
    }

    /// <summary>The nearest; while there is none he strolls about his camp.</summary>
    Entity? Await(int[] kinds, Cell camp)
    {
        if (Nearest(IsPrey) is { } prey) return prey;
        GoTo(PlaceNear(camp.Offset(0, Stroll[looks++ % Stroll.Length]), FarthestSite) ?? camp);
        player.FramesUntil(() => Nearest(creature => IsPrey(creature) || Threatens(creature)) is not null, FramesOfALook);
        return Nearest(IsPrey);

        bool IsPrey(Entity creature) =>
            kinds.Contains(Entities.Get<UnitKindComponent>(creature).kind) && Entities.Has<NatureCreatureComponent>(creature)
            && Entities.GetOrDefault<MountableCreatureComponent>(creature).saddleId == 0
            && Vector2.Distance(Entities.UnitBox(creature).Center, camp.Center) < HuntingGround;
    }

    void Defend()
    {
        for (int foes = 0; foes < MaxFoes && !IsDead && Nearest(Threatens) is { } foe; foes++) Fight(foe, pursues: false);
    }

    static bool Threatens(Entity creature) =>
        Entities.UnitBox(creature).Touches(Body.Grow(Threatening))
        && World.GetSystem<CreatureScene>().Find(creature) is { State: PositiveAttack or PassiveAttack };

    Entity? Nearest(Func<Entity, bool> test) => Entities.Query().All<CreatureUnitComponent>().ToList()
        .Where(creature => IsAlive(creature) && !spared.Contains(creature) && test(creature))
        .OrderBy(DistanceTo).Cast<Entity?>().FirstOrDefault();

    static bool IsAlive(Entity creature) => Entities.GetOrDefault<CreatureInfomationComponent>(creature).hp > 0;

    void Fight(Entity foe, bool pursues)
    {
        WieldBestOf(Swords);
        for (int frame = 0; frame < MaxFramesOfAFight && IsOn(); frame += FramesBetweenSteps)
        {
            EatIfHurt();
            if (IsOn() && !Entities.UnitBox(foe).Touches(Body.Grow(SwordReach))) StepUpTo(foe);
            if (!IsOver()) player.HoldUntil(GameAction.Dig, IsOver, FramesBetweenSteps);
        }
        if (IsOn()) spared.Add(foe);

        bool IsOn() => IsAlive(foe) && !IsDead && (pursues || DistanceTo(foe) < FarthestPile);

        bool IsOver()
        {
            if (!IsOn()) return true;
            var way = Entities.UnitBox(foe).Center - Body.Center;
            PointAt(Body.Center + way / MathF.Max(1, way.Length() / SwordReach));
            return false;
        }
    }

    void StepUpTo(Entity creature)
    {
        var cell = Grid.At(Entities.UnitBox(creature).Center);
        if ((DiveTo(cell) ?? PlaceBeside(cell, 3 * Reach)) is { } place) GoTo(place);
    }
}
