using Engine.Time;
using Thornveil.Network;
using ThornveilUnitSystem;
using ThornveilWorldSystem;

namespace ThornveilCreatureSystem;

/// <summary>Wildlife comes and goes. Only the peer that decides runs it.</summary>
[In<CreatureGroup>, After<CreatureScene>]
public sealed class NatureCreateGroup : SystemGroup
{
    public static bool IsOn => NetGameManager.HasAuthority && !WorldEntryWarmupGate.Active;

    protected override void OnUpdate()
    {
        if (IsOn) base.OnUpdate();
    }
}

/// <summary>Every three seconds at most one wild creature appears, just beside the view of one of the players.</summary>
[In<NatureCreateGroup>]
public sealed class NatureCreateAnalysisSystem : EntitySystem
{
    const float SecondsBetweenTries = ConfigManager.NATURECREATURE_CREATE_INTERAVL;
    const int Attempts = 20;
    const int AtAnyTime = 0, ByDay = 1, ByNight = 2;
    const int DEBUG_NEW_CREATURE_MIN_ID = 200026, DEBUG_NEW_CREATURE_MAX_ID = 200046;

    static int Difficulty => CurrentWorld.Instance.WorldInfo.difficult;

    readonly Query encounters = new Query().All<FortressEncounterComponent>();
    readonly Query wild = new Query().All<NatureCreatureComponent, CreatureUnitComponent>();
    readonly List<NatureCreateData> candidates = [];
    Viewers viewers = null!;
    CreatureScene scene = null!;
    Interval pause = new(SecondsBetweenTries);

    /// <summary>The kinds that were new once. Nothing calls this.</summary>
    public static bool IsDebugNewCreature(int creatureId) =>
        creatureId is >= DEBUG_NEW_CREATURE_MIN_ID and <= DEBUG_NEW_CREATURE_MAX_ID;

    /// <summary>Kinds that fill one cap together are counted under the first of them.</summary>
    public static int CountedAs(int creatureId) => creatureId switch
    {
        CreatureIDConst.BROWNALPACA => CreatureIDConst.ALPACA,
        CreatureIDConst.SLIME_FIRE or CreatureIDConst.SLIME_ICE => CreatureIDConst.SLIME,
        CreatureIDConst.GIANT_GHOUL => CreatureIDConst.GHOUL,
        CreatureIDConst.GIANT_SKELETON => CreatureIDConst.SKELETON,
        _ => creatureId,
    };

    /// <summary>The wild ones in all the world that count against this kind's cap, the dying too.</summary>
    public int getTargetCreatureExistNum(int creatureId)
    {
        int counted = CountedAs(creatureId), count = 0;
        foreach (var creature in wild) count += CountedAs(Entities.UnitIndex(creature)) == counted ? 1 : 0;
        return count;
    }

    protected override void OnCreate()
    {
        viewers = new(Entities);
        scene = World.GetSystem<CreatureScene>();
    }

    protected override void OnUpdate()
    {
        if (encounters.TryFirst(out var encounter) && Entities.Get<FortressEncounterComponent>(encounter).active) return;
        if (!viewers.Look())
        {
            Log.WarningOnce("NatureCreateAnalysisSystem: 找不到玩家或相机，跳过本轮刷怪");
            return;
        }

        if (!pause.Tick(Time.Delta)) return;
        if (TileManager.Current is { IsGridReady: true }) SpawnBesideAView();
        else Log.WarningOnce("NatureCreateAnalysisSystem: TileManager 未准备好！");
    }

    void SpawnBesideAView()
    {
        var view = Rect.FromCenter(viewers.Places[scene.Random.NextInt(viewers.Places.Count)], viewers.ViewSize);
        var strips = new SpawnStrips(scene, (int)view.Bottom, (int)view.Top, (int)view.Left, (int)view.Right);
        for (int attempt = 0; attempt < Attempts; attempt++)
            if (TrySpawn(strips)) return;
    }

    bool TrySpawn(SpawnStrips strips)
    {
        if (strips.Draw() is not { } drawn || Choose(scene.HabitatAt(drawn.I, drawn.J)) is not { } row) return false;
        if (strips.Place(drawn, row) is not (var i, var j)) return false;

        // The middle of the cell. On its edge, a chest that lies in wait would stay half in a wall, or half over a drop.
        var place = new Vector2(j + 0.5f, i);
        if (viewers.CouldWatch(place)) return false;
        if (Requests.IsLit?.Invoke(Entities, i, j, row.UnitSpaceSize.X, row.UnitSpaceSize.Y) == true) return false;
        if (IsTrap(new(i, j), row)) return false;
        var kind = (short)UnitManager.GetUnitKind(row.Id);
        UnitManager.Instance.NatureCreateLocalCreature(place, kind, CreateType.NatureCreate);
        return true;
    }

    /// <summary>
    /// A pit or a pillar that it could never leave. It would fill its cap there, and nobody would meet it. What hunts players may
    /// lie in wait there.
    /// </summary>
    bool IsTrap(Spot place, NatureCreateData row)
    {
        var species = ConfigManager.Instance.CreatureDataMap[row.Id];
        bool huntsPlayers = species.DefaultThreats.Any(threat => threat.TargetKind == UnitType.PLAYER);
        return species.MoveType == CreatureParts.Walks && !huntsPlayers
            && !World.GetSystem<CreatureSearchPathSystem>().CanLeave(place, row.UnitSpaceSize, species);
    }

    NatureCreateData? Choose(BiomeType biome)
    {
        candidates.Clear();
        foreach (var row in ConfigManager.Instance.NatureCreateDataMap.Values)
            if (row.CanSpawnInBiome((int)biome + 1) && IsItsDay(row) && SpeciesOf(row) is { } species
                && IsItsHour(row, species, biome) && getTargetCreatureExistNum(row.Id) < row.MaxAt(Difficulty))
                candidates.Add(row);
        return candidates.Count == 0 ? null : candidates[scene.Random.NextInt(candidates.Count)];
    }

    static Species? SpeciesOf(NatureCreateData row)
    {
        var species = Bestiary.Find(row.Id);
        if (species is null) Log.ErrorOnce($"查询已登场自然生物时没有配置生物UnitComponent id={row.Id}");
        return species;
    }

    bool IsItsDay(NatureCreateData row)
    {
        int firstDay = row.CreateDayLimits.ElementAtOrDefault(Difficulty - 1);
        return firstDay == 0 || firstDay <= World.GetSystem<WorldTimeSystem>().WorldDay;
    }

    bool IsItsHour(NatureCreateData row, Species species, BiomeType biome) =>
        row.DayType == AtAnyTime || row.DayType == (scene.IsDay ? ByDay : ByNight)
        || (species.ShunsDaylight && biome is (BiomeType.UnderGround or BiomeType.Hell));
}
