namespace CheckContent;

/// <summary>Every id in a table leads to a row of another.</summary>
sealed class ReferenceRules : IRules
{
    /// <summary>Each of these columns holds an id, or a list whose entries begin with one.</summary>
    static readonly (string Target, string Table, string Columns)[] References =
    [
        ("ItemData", "TileData", "dropItem dropRandomItem"),
        ("ItemData", "CreatureData", "dropItem dropRandomItem"),
        ("ItemData", "MagicData", "id rechargeInput"),
        ("ItemData", "EquipmentData", "id"),
        ("ItemData", "ConsumableData", "id"),
        ("ItemData", "ItemSourceData", "id"),
        ("ItemData", "CraftingData", "input output"),
        ("ItemData", "AlchemyData", "input output"),
        ("ItemData", "FurnaceData", "input output"),
        ("ItemData", "FuelData", "id"),
        ("ItemData", "MineAreaChestData", "itemInfo"),
        ("ItemData", "RuneStoneActivateData", "itemId"),
        ("ItemData", "LvShopData", "items"),
        ("ItemData", "MatShopData", "items"),
        ("ItemData", "AchievementData", "reward"),
        ("ItemData", "CollectionRewardData", "reward"),

        ("AudioData", "TileData", "destroyAudio digAudio placeAudio interactiveAudio footStepAudio footStepHeavyAudio"),
        ("AudioData", "CreatureData", "wanderAudio attackAudio beAttackAudio dieAudio"),
        ("AudioData", "BulletData", "createAudio loopAudio destroyAudio"),
        ("AudioData", "EquipmentData", "whooshAudio hitAudio"),
        ("AudioData", "BiomeData", "bgm"),

        ("EffectData", "BulletData", "createEffectId updateEffectId destroyEffectId"),
        ("EffectData", "MagicData", "fireEffectId castFXEffectId castCompleteFXEffectId"),
        ("EffectData", "BuffData", "effect"),
        ("EffectData", "CreatureSkillData", "effectID"),

        ("BulletData", "MagicData", "bulletId"),
        ("BulletData", "EquipmentData", "bulletId"),
        ("BulletData", "CreatureSkillData", "bulletID"),

        ("TagData", "ItemData", "tag"),
        ("TagData", "CraftingTagData", "tag"),
        ("TagData", "AlchemyTagData", "tag"),

        ("CreatureData", "NatureCreateData", "id"),
        ("CreatureData", "CreatureSkillData", "summonCreatureID"),
        ("CreatureSkillData", "CreatureData", "skillId"),
        ("BuffData", "BuffLevelData", "buffId"),
        ("BuffData", "CreatureSkillData", "buffID"),
        ("MagicData", "MagicData", "upgradeMagicId"),
        ("CoordinateData", "EquipmentData", "coordinateId"),
        ("EquipmentData", "CoordinateData", "coordinates"),
        ("CraftingTagData", "CraftingSubTagData", "tagId"),
        ("AchievementData", "AchievementConditionData", "achievementId"),
    ];

    static readonly string[] GrantingBuffs = ["ConsumableData", "MagicData", "BulletData", "CoordinateData"];

    public void Check(Inspection content)
    {
        foreach (var (target, table, columns) in References)
        {
            var keys = Keys.Of(content, target);
            content.ForEachRow(table, row =>
            {
                foreach (var cell in columns.Split(' ').Select(row.Optional))
                    foreach (int id in cell.List(entry => entry[0].Int())) keys.Resolve(content, cell, id);
            });
        }
        CheckBuffGrants(content);
    }

    /// <summary>A buff that has numbers needs them at every level at which it is granted.</summary>
    static void CheckBuffGrants(Inspection content)
    {
        var buffs = Keys.Of(content, "BuffData");
        var levels = Keys.Of(content, "BuffLevelData");
        var withNumbers = Keys.Of(content, "BuffLevelData", "buffId").Ids;

        content.ForEach<BuffLevelData>((level, row) => content.Require(
            level.Id == BuffLevelData.GetId(level.BuffId, level.BuffLevel), row["id"], "must be buffId × 1000 + buffLevel"));
        content.ForEach<CreatureSkillData>((skill, row) => Resolve(row.Optional("buffID"), skill.BuffID, skill.BuffLevel));
        foreach (string table in GrantingBuffs)
            content.ForEachRow(table, row =>
            {
                foreach (var (id, level) in row["buff"].List(entry => (entry[0].Int(), entry[1].Int())))
                    Resolve(row["buff"], id, level);
            });

        void Resolve(TableCell cell, int buffId, int level)
        {
            buffs.Resolve(content, cell, buffId);
            if (withNumbers.Contains(buffId)) levels.Resolve(content, cell, BuffLevelData.GetId(buffId, level));
        }
    }
}
