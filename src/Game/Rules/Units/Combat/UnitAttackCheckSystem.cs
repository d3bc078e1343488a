using Engine.Physics;
using Thornveil.Network;

namespace ThornveilUnitSystem;

/// <summary>
/// Turns every attack request, once, into hits on the units it reaches. What a hit does is the victim's affair.
/// </summary>
[In<PlayerActionGroup>]
public sealed class UnitAttackCheckSystem : EntitySystem
{
    [Gate] readonly Query players = new Query().All<OwnerCombatIntent>();
    [Gate] readonly Query areaAttacks = new Query().All<UnitAttackRectComponent>();
    [Gate] readonly Query aimedAttacks = new Query().All<UnitAttackTargetArrayComponent>();
    readonly Query victims = new Query().All<UnitIDComponent, Position, Collider, UnitBeAttackBufferData>()
        .None<UnitDisappearComponent>();
    readonly BoxIndex<Entity> victimsByPlace = new();

    protected override void OnUpdate()
    {
        foreach (var player in players)
        {
            ref var intent = ref Entities.Get<OwnerCombatIntent>(player);
            intent = new() { lastCombatTarget = intent.lastCombatTarget };
        }

        if (!areaAttacks.IsEmpty)
        {
            victimsByPlace.Clear();
            foreach (var victim in victims) victimsByPlace.Add(victim, Entities.UnitBox(victim));
        }

        foreach (var request in areaAttacks.Snapshot())
        {
            var attack = Entities.Get<UnitAttackRectComponent>(request);
            Strike(attack);
            Finish<UnitAttackRectComponent>(request, attack.destoryEntityAfterAttack);
        }

        foreach (var request in aimedAttacks.Snapshot())
        {
            var attack = Entities.Get<UnitAttackTargetArrayComponent>(request);
            Strike(attack);
            Finish<UnitAttackTargetArrayComponent>(request, attack.destoryEntityAfterAttack);
        }

        foreach (var player in players) NoteWhoStruck(player);
    }

    void Strike(in UnitAttackRectComponent attack)
    {
        foreach (var victim in victimsByPlace.Touching(attack.attackRect))
            if (MayHurt(attack.attackerEntity, victim) && IsMeant(victim, attack.attackerEntity, attack.targetType))
                Land(attack.Hit, victim, attack.attackRectPivot, attack.useWeapon);
    }

    void Strike(in UnitAttackTargetArrayComponent attack)
    {
        ReadOnlySpan<Entity> targets = attack.targetArray;
        for (int index = 0; index < targets.Length; index++)
        {
            var victim = targets[index];
            if (!targets[..index].Contains(victim) && victims.Matches(victim) && MayHurt(attack.attackerEntity, victim))
                Land(attack.Hit, victim, attack.position, attack.useWeapon);
        }
    }

    bool MayHurt(Entity attacker, Entity victim)
    {
        bool isForbiddenDuel = IsPlayer(attacker) && IsPlayer(victim) && NetGameManager.IsInOnlineRoom()
            && !NetPvpSettings.AllowPvp;
        return !isForbiddenDuel && !UnitAllegiance.IsAllied(attacker, victim, Entities);
    }

    bool IsMeant(Entity victim, Entity attacker, TargetType targets) => !PassesForFrog(victim, attacker) && targets switch
    {
        TargetType.PlayerTeam => IsPlayer(victim),
        TargetType.WithOutPlayer => !IsPlayer(victim),
        TargetType.HaveThreat or TargetType.PlayerTeamAndHaveThreat => IsThreatTo(attacker, victim),
        _ => true,
    };

    /// <summary>An attacker without a list of threats treats everybody as a threat.</summary>
    bool IsThreatTo(Entity attacker, Entity victim)
    {
        if (!Entities.TryGetList<CreatureThreatData>(attacker, out var threats)) return true;
        foreach (var threat in threats)
            if (threat.entity == victim) return true;
        return false;
    }

    bool PassesForFrog(Entity victim, Entity attacker) =>
        IsPlayer(victim)
        && (Entities.Has<FrogUnitComponent>(attacker) || Entities.Has<GiantFrogUnitComponent>(attacker))
        && Entities.HasLocalBuff(victim, BuffId.FrogSuit);

    void Land(UnitBeAttackBufferData hit, Entity victim, Vector2 source, bool wearsWeapon)
    {
        var attacker = hit.attackerEntity;
        hit.direction = UnitBeAttackBufferData.Direction(Entities.UnitBox(victim).Center, source);
        Entities.GetList<UnitBeAttackBufferData>(victim).Add(hit);

        if (wearsWeapon && !attacker.IsNone && !Entities.Has<UnLocalUnitComponent>(attacker))
            Commands.Create(new UseWeaponEquipmentCpt());
        if (Entities.TryGet(attacker, out OwnerCombatIntent ofAttacker))
            Entities.Add(attacker, ofAttacker with { activeAttackTarget = victim, lastCombatTarget = victim });
    }

    /// <summary>His list also has the hits that came without a request, such as bites.</summary>
    void NoteWhoStruck(Entity player)
    {
        ref var intent = ref Entities.Get<OwnerCombatIntent>(player);
        foreach (var hit in Entities.GetList<UnitBeAttackBufferData>(player))
            if (!hit.attackerEntity.IsNone) intent.attackingMeTarget = intent.lastCombatTarget = hit.attackerEntity;
    }

    /// <summary>Taken off at once, so that the author may post the next request in this very frame.</summary>
    void Finish<TRequest>(Entity request, bool destroy) where TRequest : struct, IComponent
    {
        Entities.Remove<TRequest>(request);
        if (destroy) Commands.Destroy(request);
    }

    bool IsPlayer(Entity unit) => Entities.Has<PlayerUnitComponent>(unit);
}
