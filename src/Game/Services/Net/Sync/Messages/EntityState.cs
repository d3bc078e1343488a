namespace Thornveil.Network;

[Flags]
public enum StateFlags : byte
{
    FaceLeft = 1,
    Injured = 2,
    Riding = 4,

    // Its buffs stay in its own game, but all see what they do to its body. Other versions read none of these.
    Burning = 8,
    Freezing = 16,
    SeesStars = 32,

    /// <summary>The hit points have changed and are to be taken over.</summary>
    HasHp = 128,
}

/// <summary>Where a unit is in one tick and what it shows. Older games wrote shorter rows, which lack the later fields.</summary>
public record struct EntityState(uint UnitId, Vector2 Place, Vector2 Velocity, byte LoopAnima, byte ActAnima)
    : ILayout<EntityState>
{
    /// <summary>The aim of one who aims at nothing.</summary>
    public static readonly Vector2 Nowhere = new(-1);

    const int WithAim = 36, WithMount = 38, WithHands = 60, WithBody = 68, WithSaddle = 72;

    /// <summary>A player's <see cref="Thornveil.ArmAction"/>; or the flags of an archer or a hook.</summary>
    public byte ArmAction { get; set; }

    public Vector2 TouchWorld { get; set; } = Nowhere;
    public StateFlags Flags { get; set; }
    public float Hp { get; set; }
    public short MountCreatureKind { get; set; }
    public int MountSaddleId { get; set; }
    public PlayerHands Hands { get; set; }
    public float BodyTemperature { get; set; }
    public float CatchedByMonsterTimer { get; set; }

    public readonly bool Is(StateFlags flag) => (Flags & flag) != 0;

    public readonly EntityState Layout(MessageCodec c)
    {
        var state = Motion(c);
        if (c.RowBytes >= WithAim)
        {
            state.ArmAction = c.Field(ArmAction);
            state.TouchWorld = c.Field(TouchWorld);
        }
        state.Flags = (StateFlags)c.Field((byte)Flags);
        state.Hp = c.Field(Hp);
        if (c.RowBytes >= WithMount) state.MountCreatureKind = c.Field(MountCreatureKind);
        if (c.RowBytes >= WithSaddle) state.MountSaddleId = c.Field(MountSaddleId);
        if (c.RowBytes >= WithHands) state.Hands = Hands.Layout(c);
        return c.RowBytes >= WithBody ? Body(c, state) : state;
    }

    internal readonly EntityState Motion(MessageCodec c) =>
        new(c.Field(UnitId), c.Field(Place), c.Field(Velocity), c.Field(LoopAnima), c.Field(ActAnima));

    internal readonly EntityState Body(MessageCodec c, in EntityState soFar) =>
        soFar with { BodyTemperature = c.Field(BodyTemperature), CatchedByMonsterTimer = c.Field(CatchedByMonsterTimer) };
}

/// <summary>What a player holds, eats and digs. A bite is told in one tick only.</summary>
public readonly record struct PlayerHands(
    bool IsAttacking, byte BackHandAnimation, int EatPulseItemId, int ThrowHoldItemId, byte DigNetMode, short DigTileI,
    short DigTileJ, short DigTileType, byte DigTileState, float DigProgress01) : ILayout<PlayerHands>
{
    public const int Bytes = 22;

    public PlayerHands Layout(MessageCodec c) => new(
        c.Field(IsAttacking), c.Field(BackHandAnimation), c.Field(EatPulseItemId), c.Field(ThrowHoldItemId), c.Field(DigNetMode),
        c.Field(DigTileI), c.Field(DigTileJ), c.Field(DigTileType), c.Field(DigTileState), c.Field(DigProgress01));
}

[Message(56)]
public readonly record struct H2R_EntityUpdate(IReadOnlyList<EntityState> Rows) : ILayout<H2R_EntityUpdate>
{
    public H2R_EntityUpdate Layout(MessageCodec c) => new(c.Rows(Rows));
}

/// <summary>The fields of a row in another order.</summary>
[Message(2)]
public readonly record struct C2H_PlayerState(EntityState State) : ILayout<C2H_PlayerState>
{
    const int TouchBytes = 8, BodyBytes = 8;

    public C2H_PlayerState Layout(MessageCodec c)
    {
        var state = State.Motion(c);
        state.ArmAction = c.Field(State.ArmAction);
        state.Flags = (StateFlags)c.Field((byte)State.Flags) & ~StateFlags.HasHp;
        state.Hp = c.Field(State.Hp);
        if (!c.Has(TouchBytes)) return new(state);

        state.TouchWorld = c.Field(State.TouchWorld);
        if (c.Has(sizeof(short))) state.MountCreatureKind = c.Field(State.MountCreatureKind);
        if (!c.Has(PlayerHands.Bytes)) return new(state);

        if (c.Has(sizeof(int) + PlayerHands.Bytes + BodyBytes)) state.MountSaddleId = c.Field(State.MountSaddleId);
        state.Hands = State.Hands.Layout(c);
        return new(c.Has(BodyBytes) ? State.Body(c, state) : state);
    }
}
