namespace ThornveilUnitComponent;

/// <summary>
/// A pile that lies in the world; one that has gone into another pile or into the bag has the count 0 until it ends.
/// The statue fields belong to creature statues, the magic to bound spells.
/// </summary>
public record struct ItemUnitComponent(
    int itemId,
    int count,
    short statueCreatureKind = 0,
    byte statueLoopAnima = 0,
    bool statueFaceLeft = false,
    int boundMagicId = 0) : IComponent;

public record struct ItemSurfaceComponent(float opacity) : IComponent;

public record struct ItemCreateTimeCpt(float time) : IComponent;

// Merging.

/// <summary>A fresh pile, which claims older piles of its item nearby.</summary>
public record struct ItemUnitCombineCpt(float createTime, bool canStack) : IComponent;

/// <summary>The fresh piles that claim this older one.</summary>
public record struct ItemBeCombineBuffer(Entity target) : IListElement;

/// <summary>Claimed; nobody else may claim it until that is settled.</summary>
public struct LockBeCombineCpt : IComponent;

/// <summary>On an entity of its own: show a pile flying into another.</summary>
public record struct ItemCombineAnimaCpt(int itemId, Vector2 startPos, Vector2 endPos) : IComponent;

// Picking up.

/// <summary>On an entity of its own: the local player reaches for this pile.</summary>
public record struct LocalPlayerItemPickUpComponent(Entity sourceEntity) : IComponent;

/// <summary>The pile is on its way into the bag, shrinking from scale 1.</summary>
public record struct ItemPickUpVisualComponent(float scale) : IComponent;

/// <summary>The bag was full; the player tries again at this time.</summary>
public record struct ItemPickUpBagFullCooldownComponent(float retryAt) : IComponent;
