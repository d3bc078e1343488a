namespace Thornveil;

public sealed partial class ConfigManager
{
    public CreatureData GetCreatureDataById(int id) => CreatureDataMap[id];
    public CreatureSkillData GetCreatureSkillDataById(int id) => CreatureSkillDataMap[id];
    public BulletData GetBulletDataByBulletId(int id) => BulletDataMap[id];
    public EffectData GetEffectDataByEffectId(int id) => EffectDataMap[id];
    public AudioData GetAudioDataByAudioId(int id) => AudioDataMap[id];
    public BiomeData GetBiomeDataByBiomeId(int id) => BiomeDataMap[id];
    public BuffData GetBuffDataByBuffId(int id) => BuffDataMap[id];
    public TagData GetTagDataByTagId(int id) => TagDataMap[id];
    public ConsumableData GetConsumableDataByConsumableId(int id) => ConsumableDataMap[id];
    public MagicData GetMagicDataByMagicId(int id) => MagicDataMap[id];
    public CoordinateData GetCoordinateDataByCoordinateId(int id) => CoordinateDataMap[id];
    public EquipmentData GetEquipmentDataByEquipmentId(int id) => EquipmentDataMap[id];
    public ItemData GetItemDataByItemId(int id) => ItemDataMap[id];
    public TileData GetTileDataByTileId(int id) => TileDataMap[id];
    public MiniMapData GetMiniMapDataByTileId(int id) => MiniMapDataMap[id];
    public TagData GetTagDataByTagId(ItemData.ItemTagType tag) => TagDataMap[(int)tag];
    public BuffLevelData GetBuffLevelData(int id) => BuffLevelDataMap[id];
    public BuffLevelData GetBuffLevelData(int buffId, int buffLv) => BuffLevelDataMap[BuffLevelData.GetId(buffId, buffLv)];

    public TileData GetTileDataByTypeAndState(int type, int state) => TileDataMap[GetTileIdByTypeAndState(type, state)];

    /// <summary>All states of a wall share one record.</summary>
    public WallData GetWallDataByWallId(int wallId) => WallDataMap[GetWallTypeById(wallId)];

    public MagicData[] GetMagicDataByElementLv(MagicData.ElementType element, int lv) =>
        [.. MagicDataMap.Values.Where(magic => magic.Element == element && magic.Lv == lv)];

    public bool TryGetValidItemDataByItemId(int itemId, out ItemData itemData)
    {
        itemData = ItemDataMap[itemId];
        return ItemDataMap.ContainsKey(itemId);
    }

    /// <summary>False when the buff has neither a name nor a description.</summary>
    public bool TryGetBuffDisplayText(int buffId, out string name, out string desc)
    {
        name = BuffDataMap[buffId].Name;
        desc = BuffDataMap[buffId].Desc;
        return name != "" || desc != "";
    }
}
