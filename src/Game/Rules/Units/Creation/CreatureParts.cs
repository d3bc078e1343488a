using Engine.Physics;
using static Thornveil.CreatureFigure;

namespace ThornveilUnitSystem;

/// <summary>What a creature is made of: what all have, what its species adds, and what its origin and state add.</summary>
static class CreatureParts
{
    const float RisesFromDepth = 2;
    const uint FirstCallSalt = 159;
    const float FirstCallFrom = 2, FirstCallUntil = 10;
    public const byte Walks = 0;
    const byte Flies = 1, Swims = 2;

    public static void Add(UnitBuilder unit)
    {
        var species = ConfigManager.Instance.CreatureDataMap[unit.UnitIndex];
        var blob = CreatureBlob.Read(unit.Record.info);
        AddBody(unit, species, blob);
        AddMind(unit, species, blob);
        SpeciesParts.Add(unit, blob);
        AddOrigin(unit, blob);

        if (blob.IsRising) AddRising(unit);
        if (blob.Statue is (var pose, var faceLeft)) AddStatue(unit, pose, faceLeft);
        if (blob.Stable is (var i, var j)) AddStable(unit, i, j);
    }

    static void AddBody(UnitBuilder unit, CreatureData species, CreatureBlob blob) => unit
        .With<CreatureUnitComponent>()
        .With(new Position(unit.PlaceIn(GameLayers.CREATURE_LAYER)))
        .With(new GravityFactor(species.Gravity))
        .WithIf<CreatureMoveTypeNormalComponent>(species.MoveType == Walks)
        .WithIf<CreatureMoveTypeFlyComponent>(species.MoveType == Flies)
        .WithIf<CreatureMoveTypeSwimComponent>(species.MoveType == Swims)
        .With(new CreatureInfomationComponent(blob.Hp ?? species.Hp, species.Hp, def: 0, atk: 0))
        .WithList<UnitBeAttackBufferData>()
        .With<TemperatureComponent>()
        .With(new TemperatureResistComponent(species.HeatResisting, species.ColdResistant))
        .WithIf<UnitHaveGameObject>(species.HaveGameObject)
        .With(new CreatureSpineComponent { loopAnima = AnimationType.Idle, opacity = 1 });

    static void AddMind(UnitBuilder unit, CreatureData species, CreatureBlob blob) => unit
        .With(new CreatureAIState(CreatureAIStateType.Idle))
        .With(new CreatureTimerComponent
        {
            wanderAudioTimer = unit.RandomFor(FirstCallSalt).NextFloat(FirstCallFrom, FirstCallUntil),
        })
        .WithList<CreatureThreatData>()
        .With<CreatureTargetComponent>()
        .With(new CreatureTargetPosComponent((short)unit.Record.unitPos.Y, (short)unit.Record.unitPos.X))
        .With<CreatureShouldSearchPathComponent>()
        .WithList<CreatureMovingPathData>()
        .With<CreatureClipClock>()
        .With<RecoveryState>()
        .WithIf<CreatureSearchItemComponent>(species.SearchItems.Count > 0)
        .WithIf(species.SkillId > 0, new CreatureSkillRuntimeComponent
        {
            skillId = species.SkillId,
            triggered = blob.HasUsedSkill ? (byte)1 : (byte)0,
        });

    static void AddOrigin(UnitBuilder unit, CreatureBlob blob)
    {
        var record = unit.Record;
        bool isTame = blob.SaddleId != 0 || blob.Statue is not null;
        unit.WithIf<NatureCreatureComponent>(record.createType == CreateType.NatureCreate && !isTame);
        unit.WithIf<CreatureMarkedForeverComponent>(isTame);
        if (record.createType == CreateType.NestCreate)
            unit.With(new CreatureNestTileComponent(TileManager.Instance.Grid[blob.Nest.I, blob.Nest.J].Entity));

        // A statue that he has set up is not his summon: it would go when he dies.
        if (!record.creatorEntity.IsNone && blob.Statue is null)
            unit.With(new SuitSummonOwner(record.creatorEntity, record.creatorUnitId, record.creatorBuffId))
                .With(new UnitOwnerComponent(record.creatorEntity, record.creatorUnitId))
                .With(new UnitFactionComponent(UnitAllegiance.PlayerTeamFactionId));
    }

    static void AddRising(UnitBuilder unit) => unit
        .With<UnitSummonRising>()
        .With(new Position(unit.PlaceIn(GameLayers.CREATURE_LAYER) - RisesFromDepth * Vector3.UnitY))
        .With(new GravityFactor(0));

    static void AddStatue(UnitBuilder unit, byte pose, bool faceLeft) => unit
        .With(new PetrifiedStatueComponent(unit.Record.unitKind, pose, faceLeft, breakHitNeed: 1, breakHitCount: 0))
        .With(new PetrifiedAnchorCpt(unit.PlaceIn(GameLayers.CREATURE_LAYER)))
        .With(new CreatureSpineComponent { loopAnima = (AnimationType)pose, faceLeft = faceLeft, opacity = 1 })
        .With(new UnitStunCounterCpt(1))
        .With<BuffPetrificationCpt>()
        .With<UnitInvincibleComponent>();

    static void AddStable(UnitBuilder unit, short i, short j)
    {
        var place = CreatureContainerUtil.GetStableCenter(i, j);
        unit.With(new PrisonedInContainerComponent(i, j))
            .With(new Position(new(place, GameLayers.GetPrisonedPosZ(UnitIds.DepthRank(unit.Record.unitId)))))
            .With(new UnitLastPosCpt(place));
    }
}
