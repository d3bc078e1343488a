namespace ThornveilCreatureSystem;

public record struct DarkAlpacaBlinkMotionComponent(Vector2 start, Vector2 destination, float elapsed, float duration)
    : IComponent;

/// <summary>
/// The dark rider's dash: as far towards his target as there is a place to stand, through whatever lies between.
/// </summary>
public static class Blink
{
    const int Farthest = 10, Nearest = 2;
    const int Effect = 60, Audio = 192;
    const float Seconds = 0.22f, Skin = 0.05f;

    public static bool TryBegin(Creature me)
    {
        if (!me.Has<DarkAlpacaRiderUnitComponent>() || me.Has<DarkAlpacaBlinkMotionComponent>() || !me.IsGrounded) return false;
        if (me.TargetPlace is not { } target) return false;
        int side = me.Place.X <= target.X ? 1 : -1;
        if (FindDestination(me, side) is not { } destination) return false;

        me.Add(new DarkAlpacaBlinkMotionComponent(me.Place, destination, elapsed: 0, Seconds));
        me.Velocity = default;
        me.Path.Clear();
        me.WantsPath = true;
        me.ShowEffect(Effect, me.Place);
        me.ShowEffect(Effect, destination);
        me.Sound(Audio, destination);
        return true;
    }

    static Vector2? FindDestination(Creature me, int side)
    {
        for (int distance = Farthest; distance >= Nearest; distance--)
            foreach (int rise in (ReadOnlySpan<int>)[0, 1, -1, 2, -2])
            {
                var way = new Vector2(side * distance, rise);
                if (CanStand(me.Scene, me.Box.Move(way).Grow(-Skin))) return me.Place + way;
            }

        return null;
    }

    static bool CanStand(CreatureScene scene, Rect body)
    {
        bool hasFloor = false;
        for (int j = Round.Down(body.Left); j <= body.Right; j++)
        {
            for (int i = Round.Down(body.Bottom); i <= body.Top; i++)
                if (scene.IsObstacle(i, j)) return false;
            hasFloor |= scene.Grid[Round.Down(body.Bottom - 2 * Skin), j].IsFullBlock;
        }

        return hasFloor;
    }
}

[In<CreatureControlGroup>, After<CreatureSkillRuntimeSystem>]
public sealed class DarkAlpacaBlinkMotionSystem : EntitySystem
{
    [Gate] readonly Query riders = new Query().All<DarkAlpacaBlinkMotionComponent>();

    protected override void OnUpdate()
    {
        foreach (var rider in riders.Snapshot())
        {
            ref var blink = ref Entities.Get<DarkAlpacaBlinkMotionComponent>(rider);
            blink.elapsed += Time.Delta;
            float share = Scalar.Clamp01(blink.elapsed / blink.duration);
            Entities.PlaceUnit(rider, Vector2.Lerp(blink.start, blink.destination, share));
            if (blink.elapsed >= blink.duration) Entities.Remove<DarkAlpacaBlinkMotionComponent>(rider);
        }
    }
}
