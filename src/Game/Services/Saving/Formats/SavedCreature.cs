using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace Thornveil;

/// <summary>A record of "creature.sav".</summary>
/// <param name="IsPersistent">It belongs to a structure, and stays however far the players are.</param>
public sealed record SavedCreature(Vector2 Position, short Kind, float Hp, bool IsPersistent)
{
    /// <summary>A statue has no nest. It stands in the file as one in this row, with pose and facing for the column.</summary>
    const short StatueRow = -2;

    /// <summary>The guardian's record ends with this once its ruin is known to be complete.</summary>
    const byte CurrentRuinVersion = 2;

    const short GuardianKind = CreatureIDConst.FORTRESS_GUARDIAN - UnitType.CREATURE;

    static readonly (short I, short J) Nowhere = (-1, -1);

    public CreateType Origin { get; init; }
    public (short I, short J) Nest { get; init; } = Nowhere;
    public (short I, short J)? Stable { get; init; }
    public int SaddleId { get; init; }
    public bool RuinIsUnchecked { get; init; }
    public bool HasUsedSkill { get; init; }
    public (byte LoopAnima, bool FaceLeft)? Statue { get; init; }

    /// <summary>
    /// Those simulated here that are in view or matter to the world. Wildlife far away is made anew anyway, and a summon
    /// goes with its owner: it would come back as his enemy. The dead and the broken have left their items already.
    /// </summary>
    public static IEnumerable<SavedCreature> AllOf(EntityManager entities) =>
        entities.Query().All<CreatureUnitComponent>()
            .None<UnLocalUnitComponent, UnitOwnerComponent>().None<UnitDieComponent, UnitDestroyComponent>()
            .ToList().Where(creature => IsWorthSaving(entities, creature)).Select(creature => Of(entities, creature))
            .Concat(Ridden(entities));

    static bool IsWorthSaving(EntityManager entities, Entity creature) =>
        entities.Has<UnitFollowByGameObject>(creature) || entities.Has<CreatureMarkedForeverComponent>(creature)
        || entities.Has<FortressGuardianComponent>(creature) || UnitManager.Instance.IsPersistent(creature);

    /// <summary>A ridden mount is in no query for creatures. It is saved where its rider is, and waits there.</summary>
    static IEnumerable<SavedCreature> Ridden(EntityManager entities)
    {
        foreach (var player in entities.Query().All<PlayerUnitComponent, Position>().ToList())
        {
            if (Riding.MountOf(player) is not { } mount) continue;
            var unit = entities.Get<PlayerSpineComponent>(player).mountEntity;
            bool isPersistent = entities.Has<MapEntityPersistentComponent>(unit);
            yield return new(entities.Get<Position>(player).XY, mount.mountKind, mount.mountHp, isPersistent)
            {
                SaddleId = mount.saddleId,
            };
        }
    }

    /// <summary>Those that matter to the world and are about to appear: dwellers of structures, statues and mounts.</summary>
    public static IEnumerable<SavedCreature> QueuedIn(UnitManager units) =>
        from record in units.PendingRecords.ToArray()
        where record is { unitType: UnitType.CREATURE, local: true }
        let blob = CreatureBlob.Read(record.info)
        let isPersistent = units.IsToBePersistent(record.unitId)
        where isPersistent || blob.Statue is not null || blob.SaddleId != 0
        select new SavedCreature(record.unitPos, record.unitKind, blob.Hp ?? FullHealth(record.unitKind), isPersistent)
        {
            Stable = blob.Stable,
            SaddleId = blob.SaddleId,
            RuinIsUnchecked = blob.RuinIsUnchecked,
            HasUsedSkill = blob.HasUsedSkill,
            Statue = blob.Statue,
        };

    /// <summary>The dwellers of structures whom nobody has come near yet.</summary>
    public static IEnumerable<SavedCreature> Waiting() =>
        from waiting in WorldBuildingEntitySpawnCoordinator.PendingCreatures
        let kind = (short)UnitManager.GetUnitKind(waiting.typeId)
        let blob = CreatureBlob.Read(waiting.runtimePayload)
        select new SavedCreature(new(waiting.x, waiting.y), kind, blob.Hp ?? FullHealth(kind), waiting.options.persistent)
        {
            HasUsedSkill = blob.HasUsedSkill,
        };

    public static SavedCreature Read(BytePackage record)
    {
        var position = new Vector2(record.ReadFloat(), record.ReadFloat());
        var origin = (CreateType)record.ReadByte();
        var kind = record.ReadShort();
        var hp = record.ReadFloat();
        var nest = (I: record.ReadShort(), J: record.ReadShort());
        var stable = (record.ReadShort(), record.ReadShort());
        var isShutIn = record.ReadBool();
        var saddleId = record.ReadInt();
        var isPersistent = record.ReadBool();
        var last = record.ReadByte();
        return new(position, kind, hp, isPersistent)
        {
            Origin = origin,
            Nest = nest,
            Stable = isShutIn ? stable : null,
            SaddleId = saddleId,
            RuinIsUnchecked = kind == GuardianKind && last < CurrentRuinVersion,
            HasUsedSkill = kind != GuardianKind && last == 1,
            Statue = nest.I == StatueRow ? ((byte)(nest.J >> 1), (nest.J & 1) == 1) : null,
        };
    }

    public static void Write(BytePackage file, SavedCreature creature)
    {
        var nest = creature.Nest;
        if (creature.Statue is (var pose, var faceLeft)) nest = (StatueRow, (short)(pose << 1 | (faceLeft ? 1 : 0)));
        var stable = creature.Stable ?? Nowhere;
        file.WriteFloat(creature.Position.X);
        file.WriteFloat(creature.Position.Y);
        file.WriteByte((byte)creature.Origin);
        file.WriteShort(creature.Kind);
        file.WriteFloat(creature.Hp);
        file.WriteShort(nest.I);
        file.WriteShort(nest.J);
        file.WriteShort(stable.I);
        file.WriteShort(stable.J);
        file.WriteBool(creature.Stable is not null);
        file.WriteInt(creature.SaddleId);
        file.WriteBool(creature.IsPersistent);
        if (creature is { Kind: GuardianKind, RuinIsUnchecked: false }) file.WriteByte(CurrentRuinVersion);
        else if (creature.HasUsedSkill) file.WriteBool(true);
    }

    /// <summary>The dweller of a structure waits again until somebody is near, or it would wander off unseen.</summary>
    public void Restore(UnitManager units)
    {
        int creatureId = UnitType.CREATURE + Kind;
        if (this is { IsPersistent: true, Stable: null, Statue: null, SaddleId: 0 }
            && creatureId != CreatureIDConst.FORTRESS_GUARDIAN)
        {
            byte[] payload = [.. CreatureBlob.Write(Hp, hasUsedSkill: HasUsedSkill).Span];
            WorldBuildingEntitySpawnCoordinator.Enqueue(
                [new(MapEntityKind.Creature, creatureId, Position.X, Position.Y, false, payload,
                    MapEntityRuntimeOptions.Default)]);
            return;
        }

        uint id = units.Enqueue(new()
        {
            unitId = units.NextUnitId(),
            unitType = UnitType.CREATURE,
            unitKind = Kind,
            unitPos = Position,
            local = true,
            info = CreatureBlob.Write(Hp, Nest, Stable, SaddleId, RuinIsUnchecked, HasUsedSkill, Statue),
            createType = Origin,
        });
        if (IsPersistent) units.MarkMapEntityPersistent(id);
    }

    static float FullHealth(short kind) => ConfigManager.Instance.CreatureDataMap[UnitType.CREATURE + kind].Hp;

    static SavedCreature Of(EntityManager entities, Entity creature)
    {
        var life = entities.Get<CreatureInfomationComponent>(creature);
        var mount = entities.GetOrDefault<MountableCreatureComponent>(creature);
        var nestCell = entities.GetOrDefault<CreatureNestTileComponent>(creature).entity;
        bool hasNest = entities.TryGet(nestCell, out TilePosComponent nest);
        bool isShutIn = entities.TryGet(creature, out PrisonedInContainerComponent stable);
        var originOutsideNests = entities.Has<NatureCreatureComponent>(creature) ? CreateType.NatureCreate : CreateType.None;
        var saved = new SavedCreature(
            entities.Get<Position>(creature).XY, entities.Get<UnitKindComponent>(creature).kind, life.hp,
            UnitManager.Instance.IsPersistent(creature))
        {
            Origin = hasNest ? CreateType.NestCreate : originOutsideNests,
            Nest = hasNest ? (nest.i, nest.j) : Nowhere,
            Stable = isShutIn ? (stable.containerI, stable.containerJ) : null,
            SaddleId = mount.isSaddled != 0 ? mount.saddleId : 0,
            RuinIsUnchecked = entities.GetOrDefault<FortressGuardianComponent>(creature).ruinIsUnchecked,
            HasUsedSkill = entities.GetOrDefault<CreatureSkillRuntimeComponent>(creature).triggered != 0,
        };

        if (entities.TryGet(creature, out PetrifiedStatueComponent statue))
            return saved with { Origin = CreateType.None, Statue = (statue.loopAnima, statue.faceLeft) };

        // A fight with the guardian begins anew.
        return entities.GetOrDefault<FortressGuardianComponent>(creature) is { initialized: not 0 } guardian
            ? saved with { Position = new(guardian.homeX, guardian.moveHeight), Hp = life.hpMax }
            : saved;
    }
}
