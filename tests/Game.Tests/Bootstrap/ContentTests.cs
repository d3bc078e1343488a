using System.Text.RegularExpressions;
using System.Xml.Linq;
using CheckContent;
using Engine.Interface;
using Engine.Resources;
using Thornveil.WorldGeneration;

namespace Thornveil.Tests;

public sealed class ContentTests : GameFixture
{
    const string NewId = "49999999";

    [Fact]
    public void TheContentPassesTheChecker() =>
        Assert.Equal("", string.Join('\n', Inspection.Of(TableFile.TextOf).AndFiles().Problems));

    [Fact]
    public void TheCheckerFollowsTheRegistryTheSkinsAndTheStructures()
    {
        Assets.Unload<XDocument>(ResourcePaths.ViewRegistry);
        Assets.Provide(ResourcePaths.ViewRegistry, _ => XDocument.Parse("""
            <views><scenes/><panels>
              <view csName="A" res="UI/Gone" bgStyle="3" showStyle="0" layerIndex="0" cache="0" isUI="true" music="hush"/>
            </panels></views>
            """));
        Assets.Provide("interface/skins/PanelChest", _ => SkinFile.Parse("<skin><image sprite='item/lost'/></skin>"));
        Assets.Provide(WorldBuildingResourceLoader.Folder + "ALL-AlpacaHouse", _ => new byte[9]);

        string problems = string.Join('\n', Inspection.Of(TableFile.TextOf).AndFiles().Problems);
        string[] expected =
        [
            "no skin \"UI/Gone\"", "no such background", "\"isUI\" is 0 or 1", "no sound \"hush\"", "PanelChest.xml: ",
            "ALL-AlpacaHouse.bytes: ", "row 1, column \"structure\"",
        ];
        Assert.All(expected, complaint => Assert.Contains(complaint, problems));
    }

    /// <summary>One mistake for each family of rules, made in the first row that has the column.</summary>
    [Theory]
    [InlineData("BulletData", "velocity", "1,5", "is not a number")]
    [InlineData("TileData", "link", "True", "reads as false")]
    [InlineData("CreatureData", "dropItem", "123:1:1", "123 is not in ItemData")]
    [InlineData("ConsumableData", "buff", "17:9:1", "17009 is not in BuffLevelData")]
    [InlineData("ItemData", "icon", "nothing", "items/nothing.png")]
    [InlineData("AudioData", "audioUrl", "nothing", "nothing.opus")]
    [InlineData("EffectData", "prefabUrl", "PF_Fx_Nothing", "no effect")]
    [InlineData("CreatureData", "prefabUrl", "PF_Creature_Nothing", "no template")]
    [InlineData("TileData", "haveEcsObject", "true", "no look")]
    [InlineData("TileData", "intransparency", "0", "edge of the world")]
    [InlineData("CreatureData", "moveType", "1", "must be 0")]
    [InlineData("EquipmentData", "def", "1", "share absorbed")]
    [InlineData("PlayerData", "Hpregen", "1", "has no effect")]
    [InlineData("FuelData", "burnTime", "1", "longest smelt")]
    [InlineData("QuestTaskData", "id", "77", "without gaps")]
    [InlineData("ItemData", "desc", "这句话写得太长，卡片上一行放不下这么多。", "18 characters")]
    [InlineData("ItemSourceData", "arg", "来自脚下的大地", "whole sentence")]
    [InlineData("BuffData", "desc", "热得发慌,快喝口水。", "half-width")]
    [InlineData("QuestTaskData", "desc", "去巨木里看看。", "巨树")]
    public void TheCheckerNamesThePlaceOfAMistake(string table, string column, string mistake, string complaint)
    {
        string spoilt = new Regex($"<{column}>[^<]*").Replace(TableFile.TextOf(table)!, $"<{column}>{mistake}", count: 1);
        var problems = Inspection.Of(name => name == table ? spoilt : TableFile.TextOf(name)).Problems;
        Assert.Contains(problems, problem =>
            problem.StartsWith($"Thornveil/Config/{table}.xml(3): row 1, column \"{column}\": ") && problem.Contains(complaint));
    }

    [Theory]
    [InlineData("ItemData", "ItemSourceData", "CollectionData")]
    [InlineData("CreatureData", "CollectionData", "CreatureIDConst", "Bestiary")]
    public void TheCheckerAsksForWhatEveryItemAndSpeciesHas(string table, params string[] places)
    {
        var problems = ProblemsWithACopyIn(table);
        Assert.All(places, place => Assert.Contains(problems, problem =>
            problem.Contains($"column \"id\": {NewId} ") && problem.EndsWith(" in " + place)));
    }

    [Theory]
    [InlineData("ItemData", "icon", "nameKey", "desc")]
    [InlineData("EquipmentData", "prefabUrl")]
    [InlineData("CreatureData", "prefabUrl", "name", "petrifyIcon")]
    [InlineData("MagicData", "lv")]
    public void TheCheckerSeesWhatACopiedRowHasKept(string table, params string[] columns)
    {
        var problems = ProblemsWithACopyIn(table);
        Assert.All(columns, column => Assert.Contains(problems, problem =>
            problem.Contains($"column \"{column}\"") && problem.EndsWith("belongs to an earlier row; this one needs its own")));
    }

    /// <summary>Of the last row, under an id that nothing else knows yet.</summary>
    static IReadOnlyCollection<string> ProblemsWithACopyIn(string table)
    {
        var rows = XDocument.Parse(TableFile.TextOf(table)!);
        var newcomer = new XElement(rows.Root!.Elements().Last());
        newcomer.SetElementValue("id", NewId);
        rows.Root.Add(newcomer);
        return Inspection.Of(name => name == table ? rows.ToString() : TableFile.TextOf(name)).Problems;
    }
}
