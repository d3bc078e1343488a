using Engine.Physics;
using Thornveil.Network;

namespace ThornveilPlayerSystem;

// A creature of stone that the aim crosses takes a hit in every frame, through walls too, and breaks into an item.
public sealed partial class DigHandleSystem
{
    const float PETRIFIED_STATUE_DIG_HIT_RADIUS = 1.2f;

    /// <summary>Heads and wings reach beyond the body, but not below. Most of a block beside it stays free to be dug.</summary>
    const float PictureMargin = 0.25f;

    /// <summary>The guardian of the fortress has to be fought, whatever he is made of at the moment.</summary>
    readonly Query statues = new Query()
        .All<PetrifiedStatueComponent, Position, Collider>()
        .None<UnitDestroyComponent, UnitDisappearComponent, FortressGuardianComponent>();

    /// <param name="pointedAt">A mouse means only the statue that is seen there, so that the blocks around it can be dug.</param>
    Entity FindStatue(DigAim aim, Vector2 way, Vector2? pointedAt)
    {
        var nearest = Entity.None;
        var least = float.PositiveInfinity;
        foreach (var statue in statues)
        {
            var body = Entities.UnitBox(statue);
            bool isMeant = pointedAt is not { } point || (point.Y >= body.Bottom && body.Grow(PictureMargin).Contains(point));
            var box = body.Grow(PETRIFIED_STATUE_DIG_HIT_RADIUS);
            if (!isMeant || aim.DistanceTo(box, way) is not { } distance || distance >= least) continue;
            nearest = statue;
            least = distance;
        }
        return nearest;
    }

    void BreakPetrifiedStatue(Entity entity)
    {
        ref var statue = ref Entities.Get<PetrifiedStatueComponent>(entity);
        statue.breakHitCount = byte.CreateSaturating(statue.breakHitCount + 1);
        if (statue.breakHitCount < statue.breakHitNeed) return;

        statue.breakHitCount = 0;
        if (NetGameManager.HasAuthority) TurnIntoItem(entity);
        else NetGameManager.Instance?.Report(new UnitReport.Claimed(Entities.Get<UnitIDComponent>(entity).id));
    }

    /// <summary>Nothing happens to what is not a statue, or has been broken already.</summary>
    public void TurnIntoItem(Entity entity)
    {
        if (!statues.Matches(entity)) return;
        var statue = Entities.Get<PetrifiedStatueComponent>(entity);
        var item = new ItemUnitComponent(
            ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, 1, statue.creatureKind, statue.loopAnima, statue.faceLeft);
        var place = Entities.Get<Position>(entity).XY;

        // Broken behind a wall, perhaps unnoticed, it must not be swept up.
        PlayerDeathTombstoneUtil.LayDown(item, place);

        // The item remembers no saddle.
        if (Riding.RecordOf(entity) is { saddleId: > 0 and var saddle }) PlayerDeathTombstoneUtil.LayDown(new(saddle, 1), place);
        Entities.Add<UnitDestroyComponent>(entity);
    }
}
