using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>
/// Sends a walker or flyer that gets nowhere a few tiles aside, differently each time, and then on to its goal.
/// </summary>
[In<CreatureGroup>, After<CreatureAIGroup>, Before<CreaturePathSearchGroup>]
public sealed class CreatureStuckRecoverySystem : CreatureSystem
{
    const float LongestFrame = 0.1f;
    const float NearEnough = 1.25f, Progress = 0.1f, Creeping = 0.1f;
    const float PatienceAtAWall = 0.45f, PatienceOnAPath = 0.9f, PatienceWithoutAPath = 1.4f;
    const float DetourSeconds = 1.2f, MinPushAside = 0.35f, MinPushUpOrDown = 0.25f;
    const int KindsOfDetour = 6, WorldMargin = 2;

    protected override void OnUpdate()
    {
        float seconds = MathF.Min(Time.Delta, LongestFrame);
        foreach (var me in Scene.Acting)
        {
            if (me.Has<CreatureMoveTypeSwimComponent>() || me.Has<BuffPetrificationCpt>()
                || me.Has<PrisonedInContainerComponent>() || me.Figure.loopAnima == AnimationType.Hided
                || me.IsAsleep || me.Row is { WalkMaxVelocity: <= 0, RunMaxVelocity: <= 0 })
                continue;

            ref var state = ref me.Get<RecoveryState>();
            if (me.IsOnDetour) ContinueDetour(me, ref state, seconds);
            else Watch(me, ref state, seconds);
        }
    }

    static void Watch(Creature me, ref RecoveryState state, float seconds)
    {
        bool flies = me.Has<CreatureMoveTypeFlyComponent>();
        var contacts = me.Contacts;
        bool isBlocked = contacts.Left || contacts.Right || (flies && (contacts.Top || contacts.Bottom));

        // A search that finds no way leaves a flyer without path or request, and its next turn comes too late to tell.
        bool isHunting = flies && me.State == CreatureAIStateType.PositiveAttack;
        bool standsToStrike = me.IsAtItsPrey || me.Figure.actAnima is AnimationType.Attack or AnimationType.Skill_1;
        bool staysPut = Vector2.Distance(me.Place, state.lastPosition) < Progress;

        // Short of its prey, a flyer that bites has not arrived: a wall or a door may stand between the two. One that shoots has.
        bool closesIn = flies && me.Prey is not null;
        bool isThere = !closesIn && Vector2.Distance(me.Place, new(me.Goal.J, me.Goal.I)) <= NearEnough;
        bool isFailing = staysPut && !isThere && !standsToStrike && (flies || contacts.Bottom)
            && (isBlocked || isHunting || IsUnderWay(me));
        if (!isFailing)
        {
            state.stillTime = 0;
            state.lastPosition = me.Place;
            return;
        }

        state.stillTime += seconds;
        float patience = me.Path.Count > 0 ? PatienceOnAPath : PatienceWithoutAPath;
        if (isBlocked) patience = PatienceAtAWall;
        if (state.stillTime >= patience) BeginDetour(me, ref state, flies);
    }

    static bool IsUnderWay(Creature me) => me.WantsPath || me.Path.Count > 0 || me.Velocity.Length() > Creeping;

    static void BeginDetour(Creature me, ref RecoveryState state, bool flies)
    {
        var contacts = me.Contacts;
        int attempt = state.attempt, odd = attempt % 2;
        bool goesLeft = contacts.Left != contacts.Right ? contacts.Right : me.Place.X <= me.Goal.J;
        if (attempt >= 2 && odd == 1) goesLeft = !goesLeft;
        bool goesUp = contacts.Top != contacts.Bottom ? contacts.Bottom : odd == 0;

        int side = goesLeft ? -1 : 1, rise = goesUp ? 1 : -1;
        int columns = side * (flies ? 3 + odd : 4 + attempt % 3);
        int rows = flies ? rise * (2 + odd) : 0;
        state = new()
        {
            lastPosition = me.Place,
            recoveryTime = DetourSeconds,
            originalTarget = me.Goal,
            detour = new(Within(me.Place.Y, rows, me.Scene.Grid.Height), Within(me.Place.X, columns, me.Scene.Grid.Width)),
            attempt = (byte)((attempt + 1) % KindsOfDetour),
        };
        Follow(me, state.detour);

        ref var velocity = ref me.Velocity;
        velocity.X = side * MathF.Max(MathF.Abs(velocity.X) / 2, MinPushAside);
        if (flies)
        {
            int upOrDown = me.Place.Y <= state.detour.I ? 1 : -1;
            velocity.Y = upOrDown * MathF.Max(MathF.Abs(velocity.Y) / 2, MinPushUpOrDown);
        }
        me.Figure.faceLeft = goesLeft;
    }

    static void ContinueDetour(Creature me, ref RecoveryState state, float seconds)
    {
        state.recoveryTime -= seconds;

        // Its mind has chosen another goal meanwhile.
        if (me.Goal != state.detour) state.originalTarget = me.Goal;

        if (state.recoveryTime > 0 && Vector2.Distance(me.Place, state.lastPosition) < NearEnough)
        {
            Follow(me, state.detour);
            return;
        }

        state.recoveryTime = 0;
        state.lastPosition = me.Place;
        me.Path.Clear();
        me.HeadFor(state.originalTarget);
    }

    static void Follow(Creature me, Spot detour)
    {
        me.Goal = detour;
        me.WantsPath = false;
        me.Path.Replace([new(new(detour.I, detour.J), Way.Move)]);
    }

    static int Within(float place, int offset, int size) =>
        Math.Max(WorldMargin, Math.Min(Round.HalfToEven(place) + offset, size - 1 - WorldMargin));
}
