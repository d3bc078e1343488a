using Thornveil.MapEditor;
using static Thornveil.MapEditor.MapEditorTileExtraRegistry;

namespace Thornveil.Tests;

public class MapValidationTests : GameFixture
{
    static readonly (Action<MapDocument> Spoil, string Errors)[] Faults =
    [
        (map => map.Manifest.workType = MapWorkType.FullWorld, "完整地图必须且只能设置一个默认出生点"),
        (map => map.Markers.AddRange(new() { type = MapMarkerType.SpawnPoint },
            new() { type = MapMarkerType.SpawnPoint, i = 5, name = "远" }),
            "地图标记越界: 远；地图片段最多设置一个测试出生点"),
        (map => map.Entities.Add(map.Entities[0] with { x = 4.9f }), $"同一格不能堆叠多个实体: 1,4；地图实体标识为空或重复: {Apple}"),
        (map => map.Entities[0].x = float.NaN, $"实体越界: {Apple}"),
        (map => map.Entities[0].kind = (MapEntityKind)3, "未知地图实体类型: 3"),
        (map => map.Entities[0].kind = MapEntityKind.Creature, $"地图生物配置不存在: {Apple}"),
        (map => map.Entities[0].typeId = 7, "地图物品配置不存在: 7"),
        (map => map.Entities[0].payload[4] = 2, $"地图实体数据非法: {Apple} / 不支持的地图实体数据版本: 2"),
        (map => map.Entities[0].payload[5] = 2, $"地图实体数据非法: {Apple} / 地图实体标记位非法"),
        (map => map.Entities[0].payload[6] = 3, $"地图实体数据非法: {Apple} / 生物激活策略非法"),
        (map => map.Entities[0].payload[7]--, $"地图实体数据非法: {Apple} / 地图实体数据长度非法"),
        (map => map.Entities[0].payload = [.. "MEP1"u8], $"地图实体数据非法: {Apple} / 地图实体数据长度非法"),
        (map => map.Entities[0].payload = new byte[513], $"地图实体数据非法: {Apple} / 旧版地图实体运行时数据超过 512 字节"),
        (map => map.Entities[0].payload = new byte[4], $"地图物品 payload 长度非法: {Apple}"),
        (map => map.Entities[0].payload = new byte[8], $"地图物品 payload 与 typeId 不一致: {Apple}；地图物品数量超出堆叠上限: {Apple} x0"),
        (map => map.MultiTiles[0].occupiedCellIndices.Add(0), "跨格家具数据非法: 占位格存在重复索引"),
        (map => map.MultiTiles[0].occupiedCellIndices.Add(25), "跨格家具数据非法: 稀疏数据引用了越界格子: 25"),
        (map => map.MultiTiles[0].occupiedCellIndices.Remove(0), "跨格家具数据非法: 占位格未包含根格"),
        (map => map.MultiTiles[0].occupiedCellIndices.Remove(1), "跨格家具数据非法: 占位格与正式配置不一致"),
        (map => map.MultiTiles[0].itemId = 10000, "跨格家具数据非法: 物件缺少有效跨格配置: 10000"),
        (map => map.MultiTiles[1] = new() { rootCellIndex = 1, occupiedCellIndices = [1] }, "跨格家具数据非法: 与其他跨格物件重叠"),
        (map => map.MultiTiles[4] = new() { rootCellIndex = 4, itemId = Bed, occupiedCellIndices = [4] },
            "跨格家具数据非法: 正式占位配置超出地图边界"),
        (map => map.SetCell(0, 1, SampleMaps.MudCell), "跨格家具数据非法: 占位格内容与物件类型不一致"),
        (map => map.Extras[1] = new() { cellIndex = 1 }, "方块附加数据非法: 跨格物件附加数据只能挂在根格"),
        (map => map.SetCell(0, 2, default), "方块附加数据非法: 附加数据不能挂在空方块上"),
        (map => map.Extras[2].extraType = FurnaceV1, "方块附加数据非法: 附加数据类型与方块不匹配"),
        (map => map.Extras[2].payload = EncodeChest([new(0, 7, 1)]), "方块附加数据非法: 箱子物品配置不存在: 7"),
        (map => map.Extras[2].payload = EncodeChest([new(0, Apple, 99999)]), $"方块附加数据非法: 物品数量超出堆叠上限: {Apple} x99999"),
        (map => map.SetCell(0, 3, new() { tileType = TileTypeConst.SingleContainer, tileState = TileStateConst.Weapon_Rack }),
            $"方块附加数据非法: 该物品不符合当前展示容器类型: {Apple}"),
        (map => map.SetCell(4, 4, new() { tileType = 99, tileState = 1 }), "存在未知方块 type/state: 99/1"),
    ];

    [Fact]
    public void EachBrokenRuleIsNamedAndNothingElse()
    {
        Assert.Empty(MapDocumentValidator.Validate(Bedroom()).Errors);
        Assert.All(Faults, fault =>
        {
            var map = Bedroom();
            fault.Spoil(map);
            Assert.Equal(fault.Errors, MapDocumentValidator.Validate(map).Summary);
        });
    }

    [Fact]
    public void AMapFullOfUnknownTilesGivesABoundedReportAndNoneWithoutTheTables()
    {
        var map = SampleMaps.Empty(15, 10);
        for (int index = 0; index < map.CellCount; index++) map.SetCellByIndex(index, new() { tileType = 99 });

        var report = MapDocumentValidator.Validate(map);
        Assert.Equal(101, report.Errors.Count);
        Assert.Equal("存在未知方块 type/state: 99/0；错误过多，已停止继续校验", report.Summary);
        Assert.True(MapDocumentValidator.Validate(map, validateRuntimeConfig: false).IsValid);
    }

    [Fact]
    public void TheEnvelopeKeepsItsPublishedLayout() =>
        Assert.Equal("4D455031" + "01" + "01" + "00" + "00000000",
            Convert.ToHexString(MapEntityPayloadCodec.CreateDefaultCreaturePayload()));

    /// <summary>A bed, a chest, a plate with an apple, and apples on the floor.</summary>
    static MapDocument Bedroom()
    {
        var map = SampleMaps.Empty(5, 5);
        map.SetCell(0, 0, new() { tileType = TileTypeConst.Bed });
        map.SetCell(0, 1, new() { tileType = TileTypeConst.Bed });
        map.SetCell(0, 2, new() { tileType = TileTypeConst.Chest });
        map.SetCell(0, 3, new() { tileType = TileTypeConst.SingleContainer, tileState = TileStateConst.Dinner_Plate });
        byte[] twoApples = MapEntityPayloadCodec.CreateDefaultItemPayload(Apple, 2);
        map.ReplaceSparseData(
            [
                new() { cellIndex = 2, extraType = ChestV1, payload = EncodeChest([default, new(0, Apple, 3)]) },
                new() { cellIndex = 3, extraType = SingleContainerV1, payload = EncodeSingleContainer(Apple, 1) },
            ],
            [new() { itemId = Bed, occupiedCellIndices = [0, 1] }],
            [new() { guid = "a", kind = MapEntityKind.Item, typeId = Apple, x = 4.2f, y = 1, payload = twoApples }],
            markers: null);
        return map;
    }
}
