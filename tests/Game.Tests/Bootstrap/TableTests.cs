using System.Xml.Linq;
using Engine.Resources;
using Engine.Storage;

namespace Thornveil.Tests;

public sealed class TableTests : RunningApp
{
    /// <summary>
    /// The first row of the game's own table with some columns changed: "name=text", or "name" to leave it out.
    /// </summary>
    static T Row<T>(params string[] changes) where T : ITableRecord<T>
    {
        var row = XElement.Parse(TableFile.TextOf(typeof(T).Name)!).Elements().First();
        foreach (string[] change in changes.Select(change => change.Split('=')))
            row.SetElementValue(change[0], change.ElementAtOrDefault(1));
        return TableFile.Parse($"<table>{row}</table>", "test", T.Parse).Single();
    }

    static ConfigManager LoadWith(string table, string rows)
    {
        string file = Path.Combine(DataFolder.Root, table);
        File.WriteAllText(file, $"<?xml version=\"1.0\"?>\n<table>\n{rows}</table>");
        Assets.Redirect(TableFile.FileOf(table), file);
        MainManager.Init();
        return ConfigManager.Instance;
    }

    public override void Dispose()
    {
        MainManager.Instance?.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData("<id>2</id><bgm>6</bgm><temperature>2O</temperature>", "(4): row 2, column \"temperature\": \"2O\" is not a")]
    [InlineData("<id>2</id><temperature>20</temperature>", "(4): row 2, column \"bgm\": is missing")]
    [InlineData("<id>2</id><bgm>6</temperature>", "(4): ")]
    public void ABrokenTableNamesFileRowAndColumn(string columns, string expected)
    {
        string rows = $"<row><id>1</id><bgm>6</bgm><temperature>3</temperature></row>\n<row>{columns}</row>\n";
        var fault = Assert.Throws<ContentException>(() => LoadWith("BiomeData", rows));
        Assert.StartsWith("Thornveil/Config/BiomeData.xml" + expected, fault.Message);
    }

    [Fact]
    public void ListsWithTooFewPartsAreFaults()
    {
        Assert.Throws<ContentException>(() => Row<TileData>("dropItem=10000:1"));
        Assert.Throws<ContentException>(() => Row<CreatureData>("dropItem=10000:1:2|"));
        Assert.Throws<ContentException>(() => Row<MagicData>("createPosOffset="));
        Assert.Throws<ContentException>(() => Row<NatureCreateData>("createDayLimit=0|3|5"));
        Assert.Throws<ContentException>(() => Row<TileData>("state=256"));
    }

    [Fact]
    public void TheFirstRowOfAnIdCountsExceptAmongItems()
    {
        const string Item = "<icon/><nameKey/><desc/><cd>0</cd><tag>1</tag>";
        LoadWith("BuffData", """
            <row><id>2</id><iconUrl/><effect>1</effect><name>
              着火 </name></row>
            <!-- a remark -->
            <row><id>2</id><iconUrl/><effect>9</effect><name>late</name></row>
            """);
        LoadWith("CreatureSkillData", "<row><id>0</id></row><row/><row><id>5</id><id>6</id></row>");
        var tables =
            LoadWith("ItemData", $"<a><id>7</id>{Item}<stackMax>1</stackMax></a><b><id>7</id>{Item}<stackMax>2</stackMax></b>");

        Assert.True(tables.TryGetBuffDisplayText(2, out string name, out string desc));
        Assert.Equal(("着火", ""), (name, desc));
        Assert.Equal([5], tables.CreatureSkillDataMap.Select(skill => skill.Id));
        Assert.Equal(2, tables.GetItemDataByItemId(7).StackMax);
        Assert.Equal((0, ""), (tables.GetItemDataByItemId(8).Id, tables.GetItemDataByItemId(8).NameKey));
    }

    [Fact]
    public void AMissingTableIsLoggedAndEmptyButSkillsMayBeMissing()
    {
        Assets.Redirect(TableFile.Folder + "BulletData", "nowhere");
        Assets.Redirect(TableFile.Folder + "CreatureSkillData", "nowhere");
        MainManager.Init();
        Assert.Equal(["没有找到Resources/Thornveil/Config/BulletData.xml"], Complaints);
        Assert.Equal(0, ConfigManager.Instance.GetBulletDataByBulletId(300000).Id);
    }

    [Fact]
    public void TilesReadTheirFootprintAndTheirTimedUpdate()
    {
        var tile = Row<TileData>("type=19", "state=13", "crossTile=true", "occupation=0:0|0:-1|2:1", "updateInterval=300",
            "updateInfo=3:5:190001", "link=True");
        var footprint = tile.OccupationData!;
        Assert.Equal((190013, false, true), (tile.Id, tile.Link, tile.GenFruits));
        Assert.Equal((0, 2, -1, 1), (footprint.MinI, footprint.MaxI, footprint.MinJ, footprint.MaxJ));
        Assert.Equal(new TileUpdateInfo(TileUpdateType.Fruit, 5, 190001), tile.UpdateInfo);

        Assert.False(Row<TileData>("updateInterval=-1", "updateInfo=3:5:190001").GenFruits);
        Assert.Null(Row<TileData>("crossTile=true", "occupation=").OccupationData);
        Assert.Single(Complaints);
    }

    [Fact]
    public void OptionalColumnsHaveTheirDefaultsAndSecondSpellings()
    {
        Assert.Equal(0, Row<EquipmentData>("bulletMpCost=", "staffMpCost=5").StaffMpCost);
        Assert.Equal(5, Row<EquipmentData>("bulletMpCost", "staffMpCost=5").StaffMpCost);
        Assert.Equal(1, Row<EquipmentData>("digSpeedMultiplier").DigSpeedMultiplier);
        Assert.Equal(7, Row<CreatureData>("skillId", "skillID=7").SkillId);
        Assert.Equal(0, Row<CreatureData>("skillId=abc", "skillID=7").SkillId);
        Assert.Equal(-15, Row<PlayerData>("coldResistant=").ColdResistant);
        Assert.Equal(new MapColor(255, 0, 255), Row<WallData>("colorR=255.9", "colorG=256", "colorB=-1").Color);

        var skill = Row<CreatureSkillData>("skillType=fireball", "cooldown=abc", "onlyOnce=TRUE", "healthCondition=",
            "healthConditionLessThanGreaterThanEqual=2");
        Assert.Equal((CreatureSkillType.FireBall, 3, true, HealthConditionType.Equal),
            (skill.SkillType, skill.Cooldown, skill.OnlyOnce, skill.HealthCondition));
    }

    [Theory]
    [InlineData("3|5", new[] { 3, 5 })]
    [InlineData("2|0|5", new[] { 0, 1, 3, 5, 32 })]
    [InlineData("40", new[] { 0, 1, 3, 5, 32 })]
    public void SpeciesAppearInTheBiomesListedOrEverywhere(string biomes, int[] expected) =>
        Assert.Equal(expected, new[] { 0, 1, 3, 5, 32 }.Where(Row<NatureCreateData>($"biomeId={biomes}").CanSpawnInBiome));

    [Theory]
    [InlineData("Click", 3, "Thornveil/Audio/UI/Click")]
    [InlineData("UI/Click", 3, "Thornveil/Audio/UI/Click")]
    [InlineData("Click", 1, "Thornveil/Audio/Click")]
    [InlineData("|", 1, "")]
    public void ClipsAreFoundByTheirMixerGroup(string clips, int group, string expected)
    {
        bool picked = Row<AudioData>($"audioUrl={clips}", $"mixerGroup={group}").TryPickAudioResourcePath(out string path);
        Assert.Equal((expected != "", expected), (picked, path));
    }

    [Theory]
    [InlineData(-1, false, false)]
    [InlineData(19999999, true, false)]
    [InlineData(190035, false, true)]
    [InlineData(29999999, false, true)]
    [InlineData(30000000, false, false)]
    public void AnIdTellsWhatAnItemPlaces(int itemId, bool isTile, bool isWall) =>
        Assert.Equal((isTile, isWall), (ConfigManager.IsTile(itemId), ConfigManager.IsWall(itemId)));

    [Fact]
    public void GuardedLookUpsFallBackAndSurviveWithoutTables()
    {
        Assert.False(ConfigSafe.TryGetBiome(BiomeType.Hell, out _));
        Assert.Equal("", ConfigSafe.GetItemDisplayName(10000));

        LoadWith("BiomeData", "<row><id>4</id><bgm>23</bgm><temperature>18</temperature></row>");
        Assert.True(ConfigSafe.TryGetBiomeBgmResourcePath(BiomeType.Hell, out string music, out _));
        Assert.Equal("Thornveil/Audio/music_guardian", music);
        Assert.Equal(["ConfigSafe: BiomeData 缺失 id=6(Hell)，已 fallback 到 id=4"], Complaints);
        Assert.False(ConfigSafe.TryGetBiome(BiomeType.Coast, out _));
        Assert.Equal("creature-slime", ConfigSafe.GetCreatureColorfulIconName(CreatureIDConst.SLIME));
    }

    [Fact]
    public void ProvidersAreSharedUntilTheyAreRemoved()
    {
        var registry = new XmlFacade();
        var shop = registry.Get<MatShopDataProvider>();
        var sources = registry.Get<ItemSourceInfoProvider>();
        Assert.Same(shop, registry.Get<MatShopDataProvider>());
        Assert.Equal([new(110010, 50)], shop.Get(1)!.Items);
        Assert.Equal(MagicData.ElementType.Wind, registry.Get<RuneStoneActivateInfoProvider>().Get(24, 3).Element);

        registry.Dispose();
        Assert.Null(shop.Get(1));
        Assert.NotNull(registry.Get<MatShopDataProvider>().Get(1));
        Assert.Equal([ItemSourceInfo.SourceType.Tile], sources.Get(10000).ItemSourceTypes);
    }

    [Theory]
    [InlineData(12, 1f)]
    [InlineData(5.5f, 0.375f)]
    [InlineData(22, 0.2f)]
    [InlineData(24, 0.15f)]
    public void ThePaletteBlendsBetweenItsHoursAndOverMidnight(float hour, float intensity) =>
        Assert.Equal(intensity, DayPalette.Sky.At(hour).Intensity, 1e-5);

    [Fact]
    public void ACurveWithoutAKeyAtMidnightSpansTheNight() =>
        Assert.Equal((0.7463489 + 0.7886767) / 2, DayPalette.Sun.At(0).Color.G, 1e-5);
}
