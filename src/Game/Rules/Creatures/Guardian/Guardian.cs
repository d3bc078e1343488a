using Engine.Physics;
using ThornveilUnitSystem;
using static Thornveil.CreatureFigure;
using static Thornveil.FortressGuardianConfig;
using static ThornveilCreatureComponent.FortressGuardianState;

namespace ThornveilFortressGuardianSystem;

/// <summary>The guardian's entity, and what it does. This file: its round from sleep to sleep.</summary>
/// <param name="players">Those of all peers, dead or alive.</param>
readonly partial struct Guardian(EntityManager entities, Entity boss, Query players)
{
    const float ArenaToTheLeft = 22, ArenaToTheRight = 28, ArenaHeight = 30;

    /// <summary>A target that climbs this high brings on the second phase, whose blows reach him.</summary>
    const float SwitchHeight = 15;

    const float AtHomeWithin = 0.15f;
    static readonly Vector2 WakesWithin = new(4, 8);

    public ref FortressGuardianComponent Me => ref entities.Get<FortressGuardianComponent>(boss);
    public uint UnitId => entities.Get<UnitIDComponent>(boss).id;
    public bool IsInEncounter => Me.state is Intro or Phase1 or Switching or Phase2;
    public Rect Arena => new(Me.leftMost, Me.moveHeight, Me.rightMost - Me.leftMost, ArenaHeight);

    /// <summary>It backs away as far as the arena's edge, and whoever is close behind it there has not left the fight.</summary>
    Rect Battlefield => new(
        Me.leftMost - StepsBackWithin, Me.moveHeight - FloorSlack, Arena.Width + 2 * StepsBackWithin, ArenaHeight + FloorSlack);

    /// <summary>Not while it dies, rises, walks home or lies down.</summary>
    bool LooksAsleep => Figure is { loopAnima: AnimationType.Hided, actAnima: AnimationType.None };

    bool IsInCombat => Me.state is Phase1 or Phase2;
    Vector2 Place => PlaceOf(boss);
    ref CreatureInfomationComponent Vitals => ref entities.Get<CreatureInfomationComponent>(boss);
    ref CreatureSpineComponent Figure => ref entities.Get<CreatureSpineComponent>(boss);
    AnimationType IdleLoop => Me.phase == 2 ? AnimationType.Idle_2 : AnimationType.Idle;

    public bool CanBeWokenBy(Entity player)
    {
        if (Me is not { initialized: not 0, state: Dormant } || !IsAlive(player)) return false;
        var away = Vector2.Abs(PlaceOf(player) - Place);
        return away.X <= WakesWithin.X && away.Y <= WakesWithin.Y;
    }

    public void Wake(Entity player)
    {
        Me.phase = 1;
        Me.target = player;
        Me.outsideSeconds = 0;
        Enter(Intro, AnimationType.Showed, AnimationType.Show);
    }

    public void Update(float delta)
    {
        if (Me.initialized == 0)
        {
            CaptureHome();
            Vitals.hpMax = MaxHp;
            FinishDormant();
        }
        Me.stateElapsed += delta;
        Me.attackCooldown = MathF.Max(0, Me.attackCooldown - delta);

        var killer = ProcessIncomingDamage();
        if (IsInCombat || Me.state == Returning) ClearTheWay();
        if (IsInCombat && Vitals.hp <= 0) BeginDying(killer);
        else if (IsInEncounter && ShouldReset(delta)) BeginReturning();
        else UpdateState(delta);
    }

    /// <summary>On a guest. Place, clips and health come from the host, and so does the fight.</summary>
    public void Mirror(bool isFighting)
    {
        if (Me.initialized == 0)
        {
            CaptureHome();
            if (!isFighting) Animate(AnimationType.Hided);
        }
        if (isFighting) Me.state = Phase1;
        else Me.state = LooksAsleep ? Dormant : Returning;
        Me.phase = (byte)(isFighting ? 1 : 0);
        HitsOf(boss).Clear();
    }

    void CaptureHome()
    {
        Me.initialized = 1;
        Me.homeX = Place.X;
        Me.moveHeight = Place.Y;
        Me.leftMost = Place.X - ArenaToTheLeft;
        Me.rightMost = Place.X + ArenaToTheRight;
        Me.upperSwitchY = Place.Y + SwitchHeight;
        Me.originalFaceLeft = Figure.faceLeft;
        Me.lastClearColumn = int.MinValue;
    }

    void UpdateState(float delta)
    {
        switch (Me.state)
        {
            case Phase1 or Phase2: UpdateCombat(delta); break;
            case Returning: UpdateReturning(); break;
            case Intro when Me.stateElapsed >= IntroSeconds: BeginPhase(Phase1); break;
            case Switching when Me.stateElapsed >= SwitchSeconds: BeginPhase(Phase2); break;
            case Dying when Me.stateElapsed >= RespawnSeconds: BeginReviving(); break;
            case Reviving when Me.stateElapsed >= ReviveSeconds: FinishDormant(); break;
            default: Stop(); break;
        }
    }

    /// <summary>At once when everybody is dead; after a while when the living stay out of the arena.</summary>
    bool ShouldReset(float delta)
    {
        bool anyLives = false, anyInside = false;
        foreach (var player in players)
        {
            if (!IsAlive(player)) continue;
            anyLives = true;
            anyInside |= Battlefield.Contains(PlaceOf(player));
        }
        Me.outsideSeconds = anyInside ? 0 : Me.outsideSeconds + delta;
        return !anyLives || Me.outsideSeconds >= OutsideResetSeconds;
    }

    void BeginPhase(FortressGuardianState phase)
    {
        Me.attackCooldown = 0;
        Enter(phase, IdleLoop);
    }

    void BeginReturning()
    {
        Me.target = Entity.None;
        Me.returnArrived = false;
        Vitals.hp = Vitals.hpMax;
        Enter(Returning, IdleLoop);
    }

    void UpdateReturning()
    {
        float way = Me.homeX - Place.X;
        if (Me.returnArrived)
        {
            Stop();
            if (Me.stateElapsed >= HideSeconds) FinishDormant();
        }
        else if (MathF.Abs(way) > AtHomeWithin && Me.stateElapsed < LongestWayHomeSeconds)
        {
            Figure.faceLeft = way < 0;
            Walk(MathF.Sign(way));
        }
        else
        {
            entities.PlaceUnit(boss, new(Me.homeX, Me.moveHeight));
            Me.returnArrived = true;
            Enter(Returning, AnimationType.Hided, AnimationType.Hide_2);
        }
    }

    void BeginDying(Entity killer)
    {
        Me.target = Entity.None;
        Me.deathSequence++;
        Enter(Dying, AnimationType.Die);
        DropBook();

        // After so long a fight the last blow counts for him even when his summon strikes it.
        var victor = UnitAllegiance.GetOwnerEntity(killer, entities) is { IsNone: false } owner ? owner : killer;
        if (!victor.IsNone && victor == UnitManager.Instance.GetLocalPlayer())
            entities.Create(new TaskKillCreatureCpt(CreatureIDConst.FORTRESS_GUARDIAN));
    }

    void DropBook()
    {
        const uint GoldenRatio = 0x9E3779B9;
        var random = XorShift32.FromIndex(UnitId ^ (Me.deathSequence * GoldenRatio));
        var place = Place + new Vector2(random.NextFloat(-0.125f, 0.125f), random.NextFloat(0, 0.25f));
        var toss = new Vector2(random.NextFloat(-4, 4), random.NextFloat(6, 12));
        int charges = InventoryReceive.GetBoundChargeMax(PetrificationMagicId, MagicBookItemId);
        var book = UnitManager.GetBoundMagicDropInfo(MagicBookItemId, charges, PetrificationMagicId);
        UnitManager.Instance.CreateLocalItemWithVelocity(place, book, toss);
    }

    void BeginReviving()
    {
        Vitals.hp = Vitals.hpMax;
        Enter(Reviving, AnimationType.Hided, AnimationType.Revive);
    }

    void FinishDormant()
    {
        Me.phase = 0;
        Me.target = Entity.None;
        Vitals.hp = Vitals.hpMax;
        entities.PlaceUnit(boss, new(Me.homeX, Me.moveHeight));
        Figure.faceLeft = Me.originalFaceLeft;
        Enter(Dormant, AnimationType.Hided);
    }

    /// <summary>Every state begins at rest, and only in the two phases can it be hurt.</summary>
    void Enter(FortressGuardianState state, AnimationType loop, AnimationType act = AnimationType.None)
    {
        Me.state = state;
        Me.stateElapsed = 0;
        Me.attackType = 0;
        entities.Mark<UnitInvincibleComponent>(boss, !IsInCombat);
        Animate(loop, act);
        Stop();
    }

    void Animate(AnimationType loop, AnimationType act = AnimationType.None)
    {
        Figure.loopAnima = loop;
        Figure.actAnima = act;
    }

    /// <param name="pace">From -1, to the left as fast as it can, to 1.</param>
    void Walk(float pace)
    {
        entities.Get<Velocity>(boss).Linear = new(pace * MoveSpeed, 0);
        var stride = Me.phase == 2 ? AnimationType.Walk_2 : AnimationType.Walk;
        Animate(pace == 0 ? IdleLoop : stride);
    }

    void Stop() => entities.Get<Velocity>(boss) = default;

    bool IsAlive(Entity player) => entities.GetOrDefault<PlayerInfomationComponent>(player).hp > 0;

    Vector2 PlaceOf(Entity unit) => entities.Get<Position>(unit).XY;
}
