namespace ThornveilCreatureComponent;

// What only some creatures carry: where they come from and what has happened to them.

/// <summary>Appeared by itself, and may vanish again when nobody is near.</summary>
public struct NatureCreatureComponent : IComponent;

/// <summary>Never vanishes by itself, and is saved with the world.</summary>
public struct CreatureMarkedForeverComponent : IComponent;

/// <summary>The cell of the nest it came from.</summary>
public record struct CreatureNestTileComponent(Entity entity) : IComponent;

/// <summary>The dropped item it has set out to fetch.</summary>
public record struct CreaturePickUpItemComponent(Entity entity) : IComponent;

public record struct CreatureSkillRuntimeComponent(int skillId, float cooldownTimer, byte triggered) : IComponent;

public record struct MountableCreatureComponent(int isSaddled, int saddleId, Entity riderEntity) : IComponent;

/// <summary>An alpaca that wears the dark rider's saddle and colour.</summary>
public struct DarkAlpacaAppearanceComponent : IComponent;

/// <summary>Shut in the stable whose root cell this is.</summary>
public record struct PrisonedInContainerComponent(short containerI, short containerJ) : IComponent;

/// <summary>Turned to stone in this pose; enough hits break it into a statue item.</summary>
public record struct PetrifiedStatueComponent(
    short creatureKind, byte loopAnima, bool faceLeft, byte breakHitNeed, byte breakHitCount) : IComponent;

/// <summary>Where a petrified creature is pinned.</summary>
public record struct PetrifiedAnchorCpt(Vector3 pos) : IComponent;

/// <summary>Near enough to some player to keep its grudges, its wounds and its path.</summary>
public struct UnitInAnyPlayerPauseView : IComponent;

/// <summary>Where its jump or drop should end.</summary>
public record struct CreatureMovePointCheckComponent(float pointI, float pointJ) : IComponent;

/// <summary>It has begun a blow that has not landed yet.</summary>
public struct EasyAttackComponent : IComponent;

/// <summary>It wants to look for a dropped item, once.</summary>
public struct CreatureSearchItemComponent : IComponent;

// Its clip has passed the event of that name. Whoever acts on one takes it off.

public struct SpineAnimaOnAttack : IComponent;
public struct SpineAnimaOnJump : IComponent;
public struct SpineAnimaOnReload : IComponent;
public record struct SpineAnimaOnSkill(int arg) : IComponent;
