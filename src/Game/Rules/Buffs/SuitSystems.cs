using Thornveil.Network;

namespace ThornveilBuffSystem;

/// <summary>Seconds that a suit has gathered towards its next effect. The entry is there while the suit is worn.</summary>
public record struct SuitTimer(BuffId suit, float elapsed) : IListElement;

/// <summary>A companion that a suit has called. One that has only been ordered counts for this many frames more.</summary>
public record struct SuitSummonedUnit(uint unitId, BuffId suit, int pendingResolveFrames) : IListElement;

/// <summary>What the suits that act by the clock have in common.</summary>
public abstract class SuitSystem : EntitySystem
{
    [Gate]
    readonly Query wearers = new Query().All<PlayerUnitComponent, BuffComponent_Local, Position>()
        .None<UnitDieComponent, UnitDisappearComponent, UnitDestroyComponent>();

    protected abstract void Serve(Entity wearer);

    protected sealed override void OnUpdate()
    {
        foreach (var wearer in wearers.Snapshot()) Serve(wearer);
    }

    /// <summary>Runs the suit's timer. False when the suit is not worn; the timer then starts anew the next time.</summary>
    protected bool Advance(Entity wearer, BuffId suit)
    {
        int index = IndexOf(wearer, suit);
        bool isWorn = Entities.HasLocalBuff(wearer, suit);
        if (index >= 0 && isWorn) Entities.GetList<SuitTimer>(wearer)[index].elapsed += Time.Delta;
        else if (isWorn) Entities.EnsureList<SuitTimer>(wearer).Add(new(suit, 0));
        else if (index >= 0) Entities.GetList<SuitTimer>(wearer).RemoveAt(index);
        return isWorn;
    }

    /// <summary>Takes the interval off the timer of a worn suit, if that much has gathered.</summary>
    protected bool TrySpend(Entity wearer, BuffId suit, float interval)
    {
        ref var timer = ref Entities.GetList<SuitTimer>(wearer)[IndexOf(wearer, suit)];
        if (timer.elapsed < interval) return false;
        timer.elapsed -= interval;
        return true;
    }

    int IndexOf(Entity wearer, BuffId suit)
    {
        if (!Entities.TryGetList<SuitTimer>(wearer, out var timers)) return -1;
        int index = timers.Count - 1;
        while (index >= 0 && timers[index].suit != suit) index--;
        return index;
    }
}

[In<BuffRootSystemGroup>, After<BuffCreateSystem>, Before<BuffUpdateSystem>]
public sealed class BuffPlagueDoctorSystem : SuitSystem
{
    const float HealInterval = 10, Health = 10, Mana = 20;

    protected override void Serve(Entity wearer)
    {
        if (!Advance(wearer, BuffId.PlagueDoctorSuit) || !TrySpend(wearer, BuffId.PlagueDoctorSuit, HealInterval)) return;
        Entities.Heal(wearer, Health);
        Entities.ChangeMana(wearer, Mana);
    }
}

/// <summary>Three suits keep companions beside their wearer. Their timers run on while all are there.</summary>
[In<BuffRootSystemGroup>, After<BuffCreateSystem>, Before<BuffUpdateSystem>]
public sealed class BuffSummonSystem : SuitSystem
{
    const float TeleportDistance = 25;
    const int PendingResolveFrames = 5;

    /// <param name="Birthplace">Around the wearer's feet.</param>
    readonly record struct SummonRule(BuffId Suit, int CreatureId, int MaxCount, float SpawnInterval, Rect Birthplace);

    static readonly SummonRule[] Rules =
    [
        new(BuffId.BearSuit, CreatureIDConst.BEE, MaxCount: 3, SpawnInterval: 30, new(1, 0, 0, 0)),
        new(BuffId.KitsuneSuit, CreatureIDConst.GHOST, MaxCount: 1, SpawnInterval: 60, new(0, 1.5f, 0, 0)),
        new(BuffId.ScholarSuit, CreatureIDConst.TREESPIRIT, MaxCount: 2, SpawnInterval: 60, new(-2, -1.5f, 4, 3)),
    ];

    static readonly Vector2 BesideHim = new(1, 0.5f);

    /// <summary>Creatures are the host's: he keeps the companions of his guests too.</summary>
    protected override void Serve(Entity wearer)
    {
        if (!NetGameManager.HasAuthority) return;
        var companions = Entities.EnsureList<SuitSummonedUnit>(wearer);
        for (int index = companions.Count - 1; index >= 0; index--)
            if (!Keep(wearer, ref companions[index])) companions.RemoveAt(index);

        foreach (var rule in Rules)
            if (Advance(wearer, rule.Suit)) FillUp(wearer, rule, companions);
    }

    /// <summary>False for a companion who is gone, or goes now with his suit.</summary>
    bool Keep(Entity wearer, ref SuitSummonedUnit entry)
    {
        var companion = UnitManager.Instance.GetEntity(entry.unitId);
        if (companion.IsNone)
        {
            entry.pendingResolveFrames--;
            return entry.pendingResolveFrames >= 0;
        }

        entry.pendingResolveFrames = 0;
        if (!Entities.HasLocalBuff(wearer, entry.suit)) Entities.Add<UnitDestroyComponent>(companion);
        if (Entities.Has<UnitDestroyComponent>(companion)) return false;

        var feet = Entities.Get<Position>(wearer).XY;
        if (Vector2.Distance(Entities.Get<Position>(companion).XY, feet) > TeleportDistance)
        {
            Entities.PlaceUnit(companion, CreatureSummonUtil.Reachable(feet + BesideHim, feet));
            Entities.GetList<CreatureMovingPathData>(companion).Clear();
        }
        return true;
    }

    void FillUp(Entity wearer, SummonRule rule, EntityList<SuitSummonedUnit> companions)
    {
        int count = 0;
        foreach (var companion in companions)
            if (companion.suit == rule.Suit) count++;

        for (; count < rule.MaxCount && TrySpend(wearer, rule.Suit, rule.SpawnInterval); count++)
        {
            var feet = Entities.Get<Position>(wearer).XY;
            var share = new Vector2(Chance.Shared.NextFloat(), Chance.Shared.NextFloat());
            var place = CreatureSummonUtil.Reachable(feet + rule.Birthplace.Min + share * rule.Birthplace.Size, feet);
            uint unitId = CreatureSummonUtil.Spawn(
                rule.CreatureId, place, riseFromGround: false, wearer, Entities.Get<UnitIDComponent>(wearer).id, rule.Suit);
            if (unitId == 0) return;
            companions.Add(new(unitId, rule.Suit, PendingResolveFrames));
        }
    }
}
