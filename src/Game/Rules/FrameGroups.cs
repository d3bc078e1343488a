namespace Thornveil;

// The simulation phase, in the order it runs. Every system of that phase is in one of these groups, or in a group inside one.

/// <summary>Buffs end, begin and act, and breath runs out: what follows sees each unit as it is in this frame.</summary>
public sealed class BuffGroup : SystemGroup;

/// <summary>Attacks find their victims; the local player strikes, builds, digs, uses his item and casts.</summary>
[After<BuffGroup>]
public sealed class PlayerActionGroup : SystemGroup;

/// <summary>Creatures are spawned, decide, find their paths, move, get hurt and die.</summary>
[After<PlayerActionGroup>]
public sealed class CreatureGroup : SystemGroup;

/// <summary>What touches what: hazards hurt, bullets hit, items are picked up or merge.</summary>
[After<CreatureGroup>]
public sealed class ContactGroup : SystemGroup;

/// <summary>What the room has sent is applied, just before the tiles change.</summary>
[After<ContactGroup>]
public sealed class NetSyncGroup : SystemGroup;

/// <summary>Tiles and walls are changed, dug and placed; liquids flow, plants grow, furniture is used.</summary>
[After<NetSyncGroup>]
public sealed class TileGroup : SystemGroup;

/// <summary>The weather moves on and says how it tints the sky and the light.</summary>
[After<TileGroup>]
public sealed class WeatherGroup : SystemGroup;

/// <summary>The camera moves; the cells around it get their pictures and lights, the sky its colours.</summary>
[After<WeatherGroup>]
public sealed class PictureGroup : SystemGroup;

/// <summary>The sounds and effects that were asked for begin, heard from where the camera now is.</summary>
[After<PictureGroup>]
public sealed class SoundAndEffectGroup : SystemGroup;

/// <summary>Units that were asked for are made and get their views; those that have ended are destroyed.</summary>
[After<SoundAndEffectGroup>]
public sealed class UnitLifeGroup : SystemGroup;

/// <summary>What the frame has left behind: the player's death, gear and figures, the clock, the automatic save.</summary>
[After<UnitLifeGroup>]
public sealed class BookkeepingGroup : SystemGroup;
