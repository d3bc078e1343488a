using Engine.Graphics;
using static Thornveil.ConfigManager;
using Category = Thornveil.MapEditor.EditorPaletteCategory;
using ItemTag = Thornveil.ItemData.ItemTagType;
using Kind = Thornveil.MapEditor.EditorPlacementKind;

namespace Thornveil.MapEditor;

public enum EditorPaletteCategory { Block, Wall, Placement, Plant, Material, Alchemy, Food, Equipment, Creature, Liquid }

public enum EditorPlacementKind { Tile, Wall, ItemEntity, CreatureEntity, Water, Lava, Marker }

/// <summary>Something to paint with.</summary>
/// <param name="Id">Of an item, a creature or a liquid, or the number of a marker.</param>
public sealed record EditorPaletteItem(int Id, Category Category, Kind Kind, string Name, string IconName = "")
{
    /// <summary>The tile or wall that it paints.</summary>
    public MapCell Cell { get; init; }

    /// <summary>A drag paints a line of it, as wide as the brush.</summary>
    public bool IsContinuous { get; init; }

    public bool IsSupported { get; init; } = true;
}

/// <summary>Every item but the spells, every creature, the two liquids and the markers, by category.</summary>
public sealed class MapEditorPalette
{
    public const int SpawnPointId = 1, SectionAnchorId = 2;

    static readonly int WaterId = GetLiquidIdByType(LiquidTypeConst.Water), LavaId = GetLiquidIdByType(LiquidTypeConst.Lava);

    public MapEditorPalette()
    {
        EditorPaletteItem[] things =
        [
            .. ConfigManager.Instance.ItemDataMap.Values.Where(item => !item.IsMagic).Select(CreateItem),
            .. ConfigManager.Instance.CreatureDataMap.Values.Select(CreateCreature),
            new(WaterId, Category.Block, Kind.Water, "水方块", "Water Block") { IsContinuous = true },
            new(LavaId, Category.Block, Kind.Lava, "岩浆方块", "Lava Block") { IsContinuous = true },
        ];
        All =
        [
            .. things.OrderBy(entry => entry.Id),
            new(SpawnPointId, Category.Placement, Kind.Marker, "默认出生点"),
            new(SectionAnchorId, Category.Placement, Kind.Marker, "片段锚点"),
        ];
    }

    public IReadOnlyList<EditorPaletteItem> All { get; }

    public IEnumerable<EditorPaletteItem> GetItems(Category category) => All.Where(entry => entry.Category == category);

    public static Sprite? IconNamed(string name) =>
        name == "" ? null : AtlasFacade.Instance.LoadAtlasWithResByAtlasName(AtlasName.Item)?.GetSprite(name);

    static Category CategoryFor(ItemTag tag) => tag switch
    {
        ItemTag.Tile => Category.Block,
        ItemTag.Wall => Category.Wall,
        ItemTag.Placement => Category.Placement,
        ItemTag.LiquidBucket => Category.Liquid,
        ItemTag.Plant => Category.Plant,
        ItemTag.Alchemical or ItemTag.Potion => Category.Alchemy,
        ItemTag.Food => Category.Food,
        >= ItemTag.Tool and <= ItemTag.SpecialEquipment => Category.Equipment,
        _ => Category.Material,
    };

    static EditorPaletteItem CreateItem(ItemData item)
    {
        string name = item.NameKey == "" ? $"物品 {item.Id}" : item.NameKey;
        var entry = new EditorPaletteItem(item.Id, CategoryFor(item.Tag), Kind.ItemEntity, name, item.Icon);
        if (IsTile(item.Id))
        {
            var tile = ConfigManager.Instance.GetTileDataByTileId(item.Id);
            return entry with
            {
                Kind = Kind.Tile,
                Cell = new() { tileType = tile.Type, tileState = tile.State },
                IsContinuous = entry.Category == Category.Block && !tile.IsCrossTile,
                IsSupported = tile.Id != 0,
            };
        }
        if (IsWall(item.Id))
        {
            var wall = new MapCell { wallType = GetWallTypeById(item.Id), wallState = GetWallStateById(item.Id) };
            return entry with { Kind = Kind.Wall, Category = Category.Wall, Cell = wall, IsContinuous = true };
        }

        if (item.Tag != ItemTag.LiquidBucket) return entry;
        return entry with { Kind = item.Id == ItemIDConst.ITEM_ID_LAVA_BUCKET ? Kind.Lava : Kind.Water, IsContinuous = true };
    }

    static EditorPaletteItem CreateCreature(CreatureData creature) => new(creature.Id, Category.Creature, Kind.CreatureEntity,
        creature.Name == "" ? $"生物 {creature.Id}" : creature.Name, ConfigSafe.GetCreatureColorfulIconName(creature.Id));
}
