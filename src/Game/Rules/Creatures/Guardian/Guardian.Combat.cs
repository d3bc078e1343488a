using Thornveil.Network;
using ThornveilCreatureSystem;
using static Thornveil.CreatureFigure;
using static Thornveil.FortressGuardianConfig;
using static ThornveilCreatureComponent.FortressGuardianState;

namespace ThornveilFortressGuardianSystem;

// The fight: the hits that it takes, whom it follows, and its blows.
readonly partial struct Guardian
{
    const float TargetRange = 60, SwitchesAtHealth = 0.5f;

    /// <summary>It steps back from whoever is nearer; further from a ledge, since only its weapon reaches up there.</summary>
    const float StepsBackWithin = 4, StepsBackFromLedges = 8;

    /// <summary>Within this of the right distance it stands still, rather than tremble around it.</summary>
    const float StandsWithin = 0.2f;

    /// <summary>Within this it slows down, and matches the pace of a target who walks.</summary>
    const float SlowsWithin = 0.7f;

    /// <summary>Walls stand at the arena's edges, and would hide the shoulder of whoever comes nearer.</summary>
    const float ShoulderWidth = 3.5f;

    /// <summary>Nothing throws or stuns it. Returns whoever took its last health, if anybody did.</summary>
    Entity ProcessIncomingDamage()
    {
        var hits = HitsOf(boss);
        var killer = Entity.None;
        Figure.injured = false;
        foreach (ref var hit in hits)
        {
            // A hit that nobody dealt, such as a burn from lava, is credited to whoever it fights.
            if (hit is { attackerUnitId: 0, attackerEntity.IsNone: true })
                (hit.attackerUnitId, hit.attackerEntity) = (entities.GetOrDefault<UnitIDComponent>(Me.target).id, Me.target);

            float damage = hit.damage * (1 - entities.Get<UnitDefendFactorCpt>(boss).value * Vitals.def);
            if (!IsInCombat || Vitals.hp <= 0 || damage <= 0) continue;

            float hpBefore = Vitals.hp;
            Vitals.hp = MathF.Max(0, hpBefore - damage);
            NetGameManager.Instance?.Report(new UnitReport.Struck(boss, hit, damage, hpBefore));
            Figure.injured = true;
            HurtRule.ShowDamage(entities, boss, damage);
            if (Vitals.hp <= 0) killer = hit.attackerEntity;
            if (IsValidTarget(hit.attackerEntity)) Me.target = hit.attackerEntity;
        }
        hits.Clear();
        if (Figure.injured) Cry();
        return killer;
    }

    /// <summary>Its other sounds come with its clips.</summary>
    void Cry()
    {
        var row = ConfigManager.Instance.CreatureDataMap[CreatureIDConst.FORTRESS_GUARDIAN];
        int audioId = Vitals.hp > 0 ? row.BeAttackAudio : row.DieAudio;
        Sound3DCreateEvent.PostToRoom(entities, audioId, Place, ref Chance.Shared);
    }

    void UpdateCombat(float delta)
    {
        Me.target = SelectTarget();
        if (Me.target.IsNone)
        {
            Stop();
            return;
        }

        var target = PlaceOf(Me.target);
        if (Me.state == Phase1 && (Vitals.hp <= Vitals.hpMax * SwitchesAtHealth || target.Y >= Me.upperSwitchY))
        {
            Me.phase = 2;
            Enter(Switching, IdleLoop, AnimationType.Switch);
        }
        else if (Me.attackType != 0) UpdateAttack(GuardianAttack.OfType(Me.attackType), delta);
        else
        {
            Figure.faceLeft = target.X < Place.X;
            if (Me.attackCooldown <= 0 && SelectAttack() is { } attack) StartAttack(attack);
            else Walk(PaceTo(target - Place));
        }
    }

    /// <summary>
    /// It stays in its arena, at the distance from which it can hit. With its back to a wall it goes past the target.
    /// </summary>
    float PaceTo(Vector2 toTarget)
    {
        if (Place.X <= Me.leftMost) return 1;
        if (Place.X >= Me.rightMost) return -1;
        float kept = toTarget.Y > TrampleSelect.Top ? StepsBackFromLedges : StepsBackWithin;
        float toHisNearSide = toTarget.X - kept * MathF.Sign(toTarget.X), toHisFarSide = 2 * toTarget.X - toHisNearSide;
        // It follows whoever digs a niche into a wall as far as it takes to hit him.
        float toLeftWall = MathF.Min(Me.leftMost + ShoulderWidth - Place.X, toTarget.X + kept);
        float toRightWall = MathF.Max(Me.rightMost - ShoulderWidth - Place.X, toTarget.X - kept);
        bool isCornered = toHisNearSide < toLeftWall || toHisNearSide > toRightWall;
        float way = Math.Clamp(isCornered ? toHisFarSide : toHisNearSide, toLeftWall, toRightWall);
        return MathF.Abs(way) < StandsWithin ? 0 : Math.Clamp(way / SlowsWithin, -1, 1);
    }

    bool IsValidTarget(Entity player) => IsAlive(player) && DistanceTo(player) <= TargetRange;

    float DistanceTo(Entity player) => Vector2.Distance(PlaceOf(player), Place);

    Entity SelectTarget()
    {
        if (IsValidTarget(Me.target)) return Me.target;
        var nearest = Entity.None;
        foreach (var player in players)
            if (IsValidTarget(player) && (nearest.IsNone || DistanceTo(player) < DistanceTo(nearest))) nearest = player;
        return nearest;
    }

    GuardianAttack? SelectAttack()
    {
        foreach (var attack in GuardianAttack.All)
        {
            if (attack.Phase != 0 && attack.Phase != Me.phase) continue;
            foreach (var area in attack.Provokers)
                if (Overlaps(area, Me.target)) return attack;
        }
        return null;
    }

    void StartAttack(GuardianAttack attack)
    {
        Me.attackType = attack.Type;
        Me.attackElapsed = 0;
        Me.hitMask = 0;
        Animate(IdleLoop, attack.ClipIn(Me.phase));
        Stop();
    }

    void UpdateAttack(GuardianAttack attack, float delta)
    {
        Stop();
        Me.attackElapsed += delta;
        for (int index = 0; index < attack.Hits.Length; index++)
        {
            byte bit = (byte)(1 << index);
            if (Me.attackElapsed < attack.Hits[index].Time || (Me.hitMask & bit) != 0) continue;
            Me.hitMask |= bit;
            Land(attack.Hits[index]);
        }

        if (Me.attackElapsed < GetAttackDuration(attack.Type)) return;
        Me.attackType = 0;
        Me.attackCooldown = AttackCooldown;
        Animate(IdleLoop);
    }

    void Land(GuardianHit hit)
    {
        BreakTiles(InWorld(hit.Splash?.Area ?? hit.Direct));
        foreach (var player in players)
        {
            if (!IsAlive(player) || entities.Has<UnitInvincibleComponent>(player)) continue;
            if (Overlaps(hit.Direct, player)) Strike(player, Damage, force: Vector2.One, stun: 1);
            else if (hit.Splash is { } splash && Overlaps(splash.Area, player)) Strike(player, 0, splash.Force, splash.Stun);
        }
    }

    void Strike(Entity player, float damage, Vector2 force, float stun) => HitsOf(player).Add(new()
    {
        attackerUnitId = UnitId,
        attackerEntity = boss,
        damage = damage,
        force = force * new Vector2(ForceX, ForceY),
        stunTime = stun * StunSeconds,

        // A hit points at where it came from; the player flies the other way, forwards and up.
        direction = new(Figure.faceLeft ? 1 : -1, -1),
    });

    EntityList<UnitBeAttackBufferData> HitsOf(Entity unit) => entities.GetList<UnitBeAttackBufferData>(unit);

    bool Overlaps(Rect area, Entity player)
    {
        if (!entities.TryGet(player, out UnitColliderBounds2DComponent box)) box = UnitColliderBounds2DUtility.DefaultBounds;
        return InWorld(area).Touches(box.At(PlaceOf(player)));
    }

    Rect InWorld(Rect area) => (Figure.faceLeft ? area with { X = -area.Right } : area).Move(Place);
}
