using Engine.Physics;
using Engine.Time;

namespace Thornveil;

// The entity templates that units are copied from: made on first use, kept until the world is left.
public sealed partial class UnitManager
{
    const string ItemTemplate = "PF_Unit_1_0";
    const string EntityTemplateFolder = "Thornveil/ABResources/Unit/EcsObject/";

    readonly Dictionary<int, Entity> unitPrefabMap = [];
    readonly HashSet<int> missingTemplates = [];
    Dictionary<string, UnitBodyData>? bodies;

    public IReadOnlyDictionary<int, Entity> UnitPrefabMap => unitPrefabMap;
    public int CachedUnitPrefabCount => unitPrefabMap.Count;
    public int UnitPrefabLoadCount { get; private set; }
    public float LastUnitPrefabLoadRealtime { get; private set; } = float.NegativeInfinity;

    public UnitBodyData? BodyOf(string templateName) => (bodies ??= UnitBodyData.Load()).GetValueOrDefault(templateName);

    /// <summary>All players share one template, and so do all items.</summary>
    public static int GetUnitPrefabIndex(int type, int kind) => type is UnitType.PLAYER or UnitType.ITEM ? type : type + kind;

    public Entity GetUnitEcsObject(int type, int kind) => GetUnitEcsObject(GetUnitPrefabIndex(type, kind));

    /// <summary>None when the content has no such template, which is logged once.</summary>
    public Entity GetUnitEcsObject(int prefabIndex)
    {
        if (unitPrefabMap.TryGetValue(prefabIndex, out var template) || prefabIndex < 0) return template;

        string name = TemplateName(prefabIndex);
        if (BodyOf(name) is not { } body)
        {
            if (missingTemplates.Add(prefabIndex))
                Debug.LogError($"加载不到该类型对应的预制物, type = {GetUnitType(prefabIndex)},kind = {GetUnitKind(prefabIndex)},"
                    + $"path = {EntityTemplateFolder}{name}");
            return Entity.None;
        }

        template = entityMgr.Create(new Prototype());
        entityMgr.Add(template, body.Collider);
        entityMgr.Add<Velocity>(template);
        entityMgr.Add<Damping>(template);
        entityMgr.Mark<UnitHaveGameObject>(template, body.Picture != "");
        UnitPrefabLoadCount++;
        LastUnitPrefabLoadRealtime = (float)Clock.Real;
        return unitPrefabMap[prefabIndex] = template;
    }

    public bool WarmupUnitPrefab(int prefabIndex, bool prewarmVisual)
    {
        if (GetUnitEcsObject(prefabIndex).IsNone) return false;
        if (prewarmVisual) PrewarmUnitGameObject(prefabIndex);
        return true;
    }

    /// <summary>
    /// What the first frames of a world will need: whatever is ordered, and the wildlife where the player arrives.
    /// </summary>
    public List<int> CollectInitialWarmupUnitPrefabIndices()
    {
        var config = ConfigManager.Instance;
        var biomeIds = PendingRecords.Where(record => record.unitType == UnitType.PLAYER)
            .Select(player => BiomeManager.GetBiomeType(Round.HalfToEven(player.unitPos.Y), Round.HalfToEven(player.unitPos.X)))
            .Select(biome => (int)biome + 1)
            .ToList();
        var wildlife = config.NatureCreateDataMap.Values
            .Where(rule => config.CreatureDataMap.ContainsKey(rule.Id)
                && (biomeIds.Count == 0 || biomeIds.Exists(rule.CanSpawnInBiome)))
            .Select(rule => rule.Id);
        var ordered = PendingRecords.Select(record => GetUnitPrefabIndex(record.unitType, record.unitKind))
            .Where(index => index >= 0);

        return [.. ((int[])[UnitType.PLAYER, UnitType.ITEM, .. ordered, .. wildlife]).Distinct()];
    }

    /// <summary>The name of both the entity template and the view template; empty when the tables have no such unit.</summary>
    internal static string TemplateName(int prefabIndex) => GetUnitType(prefabIndex) switch
    {
        UnitType.PLAYER => ConfigManager.Instance.PlayerData.PrefabUrl,
        UnitType.ITEM => ItemTemplate,
        UnitType.CREATURE => ConfigManager.Instance.CreatureDataMap[prefabIndex].PrefabUrl,
        _ => ConfigManager.Instance.BulletDataMap[prefabIndex].PrefabUrl,
    };

    void ForgetTemplates()
    {
        foreach (var template in unitPrefabMap.Values) entityMgr.Destroy(template);
        unitPrefabMap.Clear();
    }
}
