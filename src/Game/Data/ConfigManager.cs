namespace Thornveil;

/// <summary>
/// The content tables. Records never change, so any thread may read them and anything may keep them, even beyond a
/// reset of the managers. A look-up of an unknown id returns a record of zeros, never null.
/// </summary>
public sealed partial class ConfigManager : Manager<ConfigManager>, IManager
{
    public PlayerData PlayerData { get; set; } = new();
    public Table<CreatureData> CreatureDataMap { get; set; } = Table<CreatureData>.Empty;
    public Table<CreatureSkillData> CreatureSkillDataMap { get; set; } = Table<CreatureSkillData>.Empty;
    public Table<NatureCreateData> NatureCreateDataMap { get; set; } = Table<NatureCreateData>.Empty;
    public Table<BulletData> BulletDataMap { get; set; } = Table<BulletData>.Empty;
    public Table<EffectData> EffectDataMap { get; set; } = Table<EffectData>.Empty;
    public Table<AudioData> AudioDataMap { get; set; } = Table<AudioData>.Empty;
    public Table<BiomeData> BiomeDataMap { get; set; } = Table<BiomeData>.Empty;
    public Table<BuffData> BuffDataMap { get; set; } = Table<BuffData>.Empty;
    public Table<TagData> TagDataMap { get; set; } = Table<TagData>.Empty;
    public Table<ConsumableData> ConsumableDataMap { get; set; } = Table<ConsumableData>.Empty;
    public Table<MagicData> MagicDataMap { get; set; } = Table<MagicData>.Empty;
    public Table<CoordinateData> CoordinateDataMap { get; set; } = Table<CoordinateData>.Empty;
    public Table<EquipmentData> EquipmentDataMap { get; set; } = Table<EquipmentData>.Empty;
    public Table<ItemData> ItemDataMap { get; set; } = Table<ItemData>.Empty;
    public Table<WallData> WallDataMap { get; set; } = Table<WallData>.Empty;
    public Table<TileData> TileDataMap { get; set; } = Table<TileData>.Empty;
    public Table<MiniMapData> MiniMapDataMap { get; set; } = Table<MiniMapData>.Empty;
    public Table<BuffLevelData> BuffLevelDataMap { get; set; } = Table<BuffLevelData>.Empty;

    /// <exception cref="ContentException">A table is malformed; the message names file, row and column.</exception>
    public void Init()
    {
        Debug.Log("Init ConfigManager");
        PlayerData = TableFile.Read(nameof(PlayerData), PlayerData.Parse).FirstOrDefault() ?? new();
        CreatureDataMap = Table<CreatureData>.Load();
        CreatureSkillDataMap = LoadSkills();
        NatureCreateDataMap = Table<NatureCreateData>.Load();
        BulletDataMap = Table<BulletData>.Load();
        EffectDataMap = Table<EffectData>.Load();
        AudioDataMap = Table<AudioData>.Load();
        BiomeDataMap = Table<BiomeData>.Load();
        BuffDataMap = Table<BuffData>.Load();
        TagDataMap = Table<TagData>.Load();
        ConsumableDataMap = Table<ConsumableData>.Load();
        MagicDataMap = Table<MagicData>.Load();
        CoordinateDataMap = Table<CoordinateData>.Load();
        EquipmentDataMap = Table<EquipmentData>.Load();
        ItemDataMap = Table<ItemData>.Load(lastWins: true);
        WallDataMap = Table<WallData>.Load();
        TileDataMap = Table<TileData>.Load();
        MiniMapDataMap = Table<MiniMapData>.Load();
        BuffLevelDataMap = Table<BuffLevelData>.Load();
    }

    /// <summary>Tables hold nothing but memory.</summary>
    public void Dispose() => Debug.Log("Dispose ConfigManager");

    /// <summary>A game without this table is a game without skills; a row without an id is a draft.</summary>
    static Table<CreatureSkillData> LoadSkills()
    {
        var rows = TableFile.Read(nameof(CreatureSkillData), CreatureSkillData.Parse, mayBeMissing: true);
        return new(rows.FindAll(skill => skill.Id > 0));
    }
}
