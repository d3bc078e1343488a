using static Thornveil.ItemIDConst;

namespace CheckContent;

/// <summary>
/// All that a player who starts empty-handed can come by in some worlds. It says whether a thing can be had at all, not how
/// many there are, nor whether he would survive the trip.
/// </summary>
sealed class Reach
{
    const int GuardiansSpell = 60000043;

    /// <summary>Whoever has all these items, and a station of this type, can make the product.</summary>
    /// <param name="Heat">What the fuel must give; 0 for any.</param>
    sealed record Way(int Product, int[] Inputs, short Station, int Heat = 0);

    readonly IReadOnlyList<WorldStock> worlds;
    readonly Table<TileData> tiles;
    readonly Table<CreatureData> creatures;
    readonly Table<CreatureSkillData> skills;
    readonly Table<MagicData> magics;
    readonly Table<BulletData> bullets;
    readonly Table<ConsumableData> consumables;
    readonly List<RuneStoneActivateInfo> runeStones;
    readonly List<(int ItemId, int Heat)> fuels;
    readonly List<Way> ways;

    public Reach(Inspection content, params IReadOnlyList<WorldStock> worlds)
    {
        this.worlds = worlds;
        tiles = content.Table<TileData>();
        creatures = content.Table<CreatureData>();
        skills = content.Table<CreatureSkillData>();
        magics = content.Table<MagicData>();
        bullets = content.Table<BulletData>();
        consumables = content.Table<ConsumableData>();
        runeStones = content.Read("RuneStoneActivateData", RuneStoneActivateInfo.Parse);
        fuels = content.Read("FuelData", row => (row["id"].Int(), row["temperature"].Int()));
        ways =
        [
            .. content.Read("CraftingData", row =>
                WayOf(row, row["craftingTable"].Flag() ? TileTypeConst.CraftingTable : TileTypeConst.Empty)),
            .. content.Read("AlchemyData", row => WayOf(row, TileTypeConst.AlchemyTable)),
            .. content.Read("FurnaceData", row => WayOf(row, TileTypeConst.Furnace) with { Heat = row["temperature"].Int() }),
        ];

        var wild = content.Table<NatureCreateData>();
        foreach (var world in worlds)
        {
            Cells.UnionWith(world.Cells);
            Items.UnionWith(world.Items);
            Creatures.UnionWith(world.Creatures.Concat(wild.Where(world.CanSpawn).Select(species => species.Id)));
        }
        Spread();
    }

    /// <summary>The tiles and walls that can be dug, whether found or placed.</summary>
    public HashSet<int> Cells { get; } = [];

    /// <summary>Spells too.</summary>
    public HashSet<int> Items { get; } = [];

    public HashSet<int> Creatures { get; } = [];
    public HashSet<int> Crafted { get; } = [];
    public HashSet<int> Smelted { get; } = [];
    public HashSet<int> Buffs { get; } = [];

    public IEnumerable<MagicData> Spells => magics.Where(magic => Items.Contains(magic.Id));

    int Size => Cells.Count + Items.Count + Creatures.Count + Crafted.Count + Smelted.Count + Buffs.Count;

    public bool HasTileOf(short type) => type == TileTypeConst.Empty || Cells.Any(id => tiles[id].Type == type);

    public bool HasRuneStone() => runeStones.Any(IsFound);

    public bool CanRecharge(MagicData spell) => spell.RechargeInput.All(input => Items.Contains(input.ItemId));

    public void Give(IEnumerable<ItemAmount> gifts)
    {
        Items.UnionWith(gifts.Select(gift => gift.ItemId));
        Spread();
    }

    static Way WayOf(TableRow row, short station) =>
        new(row["output"][0].Int(), row["input"].List(input => input[0].Int()), station);

    void Spread()
    {
        for (int before = -1; before != Size;)
        {
            before = Size;
            Dig();
            Hunt();
            Scoop();
            Make();
            Learn();
            Suffer();
        }
    }

    void Dig()
    {
        Cells.UnionWith(Items.Where(id => ConfigManager.IsWall(id) || tiles.ContainsKey(id)));
        Items.UnionWith(Cells.Where(ConfigManager.IsWall));
        foreach (var tile in tiles.Where(tile => Cells.Contains(tile.Id)))
        {
            Take(tile.DropItems, tile.DropRandomItems);
            if (tile.UpdateInfo.Type == TileUpdateType.Grow) Cells.Add(tile.UpdateInfo.First);
            if (tile.UpdateInfo.Type == TileUpdateType.Nest) Creatures.Add(tile.UpdateInfo.First);
            if (tile.UpdateInfo.Type == TileUpdateType.Fruit) Items.Add(tile.UpdateInfo.Second);
        }
    }

    void Hunt()
    {
        foreach (var creature in creatures.Where(creature => Creatures.Contains(creature.Id)))
        {
            Take(creature.DropItems, creature.DropRandomItems);
            if (skills[creature.SkillId].SummonCreatureID is > 0 and var summoned) Creatures.Add(summoned);
        }
        if (Creatures.Contains(CreatureIDConst.FORTRESS_GUARDIAN)) Items.Add(GuardiansSpell);
    }

    void Take(IEnumerable<ItemDrop> sure, IEnumerable<RandomItemDrop> byChance)
    {
        Items.UnionWith(sure.Where(drop => drop.Max > 0).Select(drop => drop.ItemId));
        Items.UnionWith(byChance.Where(drop => drop.Threshold < 1).Select(drop => drop.ItemId));
    }

    void Scoop()
    {
        bool hasWater = worlds.Any(world => world.HasWater);
        bool hasLava = worlds.Any(world => world.HasLava);
        if (hasWater && Items.Contains(ITEM_ID_BUCKET)) Items.Add(ITEM_ID_WATER_BUCKET);
        if (hasLava && Items.Contains(ITEM_ID_BUCKET)) Items.Add(ITEM_ID_LAVA_BUCKET);
        if (hasWater && Items.Contains(ITEM_ID_Glass_Bottle)) Items.Add(ITEM_ID_Water_Bottle);
        if (hasLava && Items.Contains(ITEM_ID_Glass_Bottle)) Items.Add(ITEM_ID_Lava_Bottle);
        if (hasLava && Items.Contains(ITEM_ID_WATER_BUCKET)) Cells.Add(TileIds.Obsidian);
    }

    void Make()
    {
        foreach (var way in ways.Where(way => way.Inputs.All(Items.Contains) && HasTileOf(way.Station)))
        {
            bool isSmelted = way.Station == TileTypeConst.Furnace;
            if (isSmelted && !HasFuel(way.Heat)) continue;
            (isSmelted ? Smelted : Crafted).Add(way.Product);
            Items.Add(way.Product);
        }
    }

    bool HasFuel(int heat) => fuels.Any(fuel => Items.Contains(fuel.ItemId) && (heat == 0 || heat == fuel.Heat));

    void Learn()
    {
        foreach (var stone in runeStones.Where(IsFound))
        {
            Items.Add(stone.ItemId);
            if (stone.ElementPR > 0) Items.UnionWith(TileActivateInteractiveEvent.GetRuneStoneMagicIds(stone.Element));
        }
        foreach (var spell in Spells)
        {
            if (spell.UpgradeMagicId > 0 && CanRecharge(spell)) Items.Add(spell.UpgradeMagicId);
            var onVictim = spell.Buffs.Concat(bullets[spell.BulletId].Buffs);
            if (onVictim.Any(buff => buff.BuffId == (int)BuffId.Petrification))
                Items.Add(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID);
        }
    }

    bool IsFound(RuneStoneActivateInfo stone) =>
        Cells.Contains(ConfigManager.GetTileIdByTypeAndState((short)stone.TileType, (byte)stone.TileState));

    /// <summary>A spell without a bullet gives its buffs to the caster.</summary>
    void Suffer()
    {
        var eaten = consumables.Where(food => Items.Contains(food.Id)).SelectMany(food => food.Buffs);
        var cast = Spells.Where(spell => spell.BulletId <= 0).SelectMany(spell => spell.Buffs);
        Buffs.UnionWith(eaten.Concat(cast).Select(buff => buff.BuffId));
        if (worlds.Any(world => world.HasLava)) Buffs.Add((int)BuffId.Burn);
        if (worlds.Any(world => world.Has(BiomeType.SnowMountain))) Buffs.Add((int)BuffId.Cold);
    }
}
