namespace CheckContent;

sealed class ItemRules : IRules
{
    /// <summary>Spells that are held, and would ask for their closing effect in every idle frame.</summary>
    static readonly int[] HeldMagicKinds = [4, 5, 15, 18];

    public void Check(Inspection content)
    {
        CheckItems(content);

        var sets = content.Table<CoordinateData>();
        content.ForEach<EquipmentData>((gear, row) =>
        {
            content.Require(gear.Def is >= 0 and < 1, row["def"], "is the share absorbed, from 0 to below 1");
            content.Require(gear.Atk != 0 || gear.Def != 0 || (gear.HeatResisting == 0 && gear.ColdResistant == 0), row["def"],
                "a piece without attack and defence gives no protection from heat or cold either");
            content.Require(gear.SpineSlotPaths.Count == gear.SpineImagePaths.Count, row["spineImagePath"],
                "needs one for each slot");
            content.Require(gear.CoordinateId == 0 || sets[gear.CoordinateId].Coordinates.Contains(gear.Id), row["coordinateId"],
                "that set does not list this piece");
        });
        content.ForEach<ConsumableData>((food, row) => content.Require(Enum.IsDefined(food.Anima), row["anima"], "is 1 or 2"));
        content.ForEach<MagicData>((magic, row) =>
        {
            int bullets = Math.Max(magic.BulletCount, magic.BulletCreateCountOneTime);
            content.Require(magic.CreatePosOffset.Count >= bullets, row["createPosOffset"], $"needs {bullets} offsets");
            content.Require(magic.CastCompleteFXEffectId == -1 || !HeldMagicKinds.Contains(magic.Kind),
                row["castCompleteFXEffectId"], "must be -1 for a spell that is held");
        });
    }

    /// <summary>Each says where it comes from, and whatever its tag promises has its row in the table of that kind.</summary>
    static void CheckItems(Inspection content)
    {
        var sources = Keys.Of(content, "ItemSourceData");
        var tiles = Keys.OfTiles(content);
        var walls = Keys.Of(content, "WallData", "type");
        var gear = Keys.Of(content, "EquipmentData");
        var food = Keys.Of(content, "ConsumableData");
        var magics = Keys.Of(content, "MagicData");

        content.ForEach<ItemData>((item, row) =>
        {
            foreach (var text in new[] { row["icon"], row["nameKey"], row["desc"] })
                content.Require(!text.IsBlank, text, "is empty");
            content.Require(item.StackMax > 0, row["stackMax"], "must be at least 1");
            sources.Resolve(content, row["id"]);
            if (ConfigManager.IsTile(item.Id)) tiles.Resolve(content, row["id"]);
            if (ConfigManager.IsWall(item.Id)) walls.Resolve(content, row["id"], ConfigManager.GetWallTypeById(item.Id));
            if (item.IsEquipment) gear.Resolve(content, row["id"]);
            if (item.IsConsumable) food.Resolve(content, row["id"]);
            if (item.IsMagic) magics.Resolve(content, row["id"]);
        });
    }
}
