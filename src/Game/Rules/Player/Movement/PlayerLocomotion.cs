using Engine.Physics;
using static Thornveil.PlayerFigure;

namespace ThornveilPlayerSystem;

/// <summary>The four ways in which a player gets about, each for the length of one physics step.</summary>
readonly struct PlayerLocomotion(EntityManager entities, Entity player, PlayerIntent intent, float delta)
{
    /// <summary>How far the stick must be pushed.</summary>
    const float StirsFrom = 0.01f, FliesFrom = 0.1f, SwimsFrom = 0.15f, RunsFrom = 0.5f;

    /// <summary>What is left of the stick while he runs and swings at once.</summary>
    const float SwingSlowdown = 0.4f;

    const float FlyBoost = 3;

    /// <summary>The speed of a stroke upwards. Whoever sinks faster than that must first let the water slow him.</summary>
    const float StrokeSpeed = ConfigManager.UNIT_FLOAT_SPEED;

    /// <summary>Of a jump's speed: enough for two blocks.</summary>
    const float BankLeapShare = 0.85f;

    const float LooksAirborneFrom = 2;
    const float LeftAfterBraking = 0.85f;
    const float FrogLeapOnLand = 1.3f, FrogLeapInLiquid = 1.1764706f;

    public bool Stands => Contacts.Bottom;

    static PlayerData Row => ConfigManager.Instance.PlayerData;

    Vector2 Move => intent.Move;
    ref Vector2 Velocity => ref entities.Get<Velocity>(player).Linear;
    ref PlayerSpineComponent Figure => ref entities.Get<PlayerSpineComponent>(player);
    UnitColliderStatusComponent Contacts => entities.Get<UnitColliderStatusComponent>(player);
    float SpeedFactor => entities.Get<UnitMoveSpeedFactorCpt>(player).value;

    bool PushesIntoWall => (Move.X < 0 && Contacts.Left) || (Move.X > 0 && Contacts.Right);
    Vector2 MoveWhileSwinging => intent.Swings && MathF.Abs(Move.X) >= RunsFrom ? Move * SwingSlowdown : Move;

    /// <summary>The stick points more up than sideways; two keys held together count as that.</summary>
    bool PointsUp => Move.Y > 0 && (MathF.Abs(Move.X) <= SwimsFrom || MathF.Abs(Move.X) <= Move.Y);

    bool StrokesUp => PointsUp && Velocity.Y > -StrokeSpeed;

    public void Walk()
    {
        Stride();
        if (Move.X == 0 && Stands) Velocity.X = 0;

        bool wades = entities.Has<UnitOnWaterComponent>(player) || entities.Has<UnitOnLavaComponent>(player);
        bool climbsBank = wades && PushesIntoWall && Move.Y > 0 && Velocity.Y > -StrokeSpeed;

        // With a mere stroke he would never get out of a pond whose bank stands a block above the water.
        if (!TryJump(Stands, FrogLeapOnLand) && climbsBank) Velocity.Y = Row.JumpVelocity * BankLeapShare;

        if (MathF.Abs(Velocity.Y) > LooksAirborneFrom)
            Figure.loopAnima = Velocity.Y > 0 ? AnimationType.Air_Up : AnimationType.Air_Down;
    }

    public void Swim()
    {
        if (entities.IsRiding(player))
        {
            Stride();
            if (StrokesUp) Velocity.Y = StrokeSpeed;
            if (Velocity.Y < 0 && MoveWhileSwinging.Y < -SwimsFrom) Velocity.Y = 0;
        }
        else
        {
            Figure.loopAnima = AnimationType.Swim;
            Go(Side(Move.X, SwimsFrom), Row.WalkMaxVelocity, AnimationType.Swim_Forward, AnimationType.Swim_Backward);
            if (StrokesUp && (entities.Has<CanFloatCpt>(player) || PushesIntoWall)) Velocity.Y = StrokeSpeed;
        }
        TryJump(Contacts.Left || Contacts.Right, FrogLeapInLiquid);
    }

    public void Fly() => Soar(MoveWhileSwinging, FlyBoost);

    /// <summary>Returns the way he goes.</summary>
    public Vector2 Glide() => Soar(Move, boost: 1);

    /// <summary>Pushing against his own speed on the ground stops him sooner.</summary>
    public void Brake()
    {
        if (Stands && Move.X * Velocity.X < 0) Velocity.X *= LeftAfterBraking;
    }

    Vector2 Soar(Vector2 move, float boost)
    {
        var way = new Vector2(Side(move.X, FliesFrom), intent.Jump ? 1 : Side(move.Y, FliesFrom));
        Velocity = way * Row.RunMaxVelocity * SpeedFactor * boost;

        int side = Side(move.X, StirsFrom);
        if (side != 0) Figure.faceLeft = side < 0;
        FaceTheAim();
        if (side != 0 || Side(move.Y, StirsFrom) != 0 || intent.Jump) Figure.loopAnima = AnimationType.Walk;
        return way;
    }

    /// <summary>On legs, his own or a mount's. Nobody runs while he swings.</summary>
    void Stride()
    {
        bool runs = !intent.Swings && MathF.Abs(Move.X) >= RunsFrom;
        if (runs) Go(MathF.Sign(Move.X), Row.RunMaxVelocity, AnimationType.Run, backwards: null);
        else Go(MathF.Sign(Move.X), Row.WalkMaxVelocity, AnimationType.Walk, AnimationType.Walk_Backward);
    }

    /// <param name="backwards">His gait while he aims behind him, if this one lets him turn round.</param>
    void Go(int side, float topSpeed, AnimationType forwards, AnimationType? backwards)
    {
        if (side == 0)
        {
            FaceTheAim();
            return;
        }

        Velocity.X = side * MathF.Min(side * Velocity.X + Row.Acceleration * delta * SpeedFactor, topSpeed * SpeedFactor);
        var backwardGait = intent.AimsTo(-side) ? backwards : null;
        Figure.loopAnima = backwardGait ?? forwards;
        Figure.faceLeft = backwardGait is null ? side < 0 : side > 0;
    }

    void FaceTheAim() => Figure.faceLeft = intent.AimsTo(-1) || (Figure.faceLeft && !intent.AimsTo(1));

    bool TryJump(bool hasFooting, float frogLeap)
    {
        if (!intent.Jump || !hasFooting || entities.Has<UnitIgnorePlatform>(player)) return false;
        Velocity.Y = Row.JumpVelocity * (entities.HasLocalBuff(player, BuffId.FrogSuit) ? frogLeap : 1);
        return true;
    }

    static int Side(float push, float deadZone) => MathF.Abs(push) > deadZone ? MathF.Sign(push) : 0;
}
