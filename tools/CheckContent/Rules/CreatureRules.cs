using ThornveilCreatureSystem;
using static Thornveil.CreatureIDConst;

namespace CheckContent;

/// <summary>Numbers without which a species stands still, never strikes or never appears, and says nothing about it.</summary>
sealed class CreatureRules : IRules
{
    const int CalmestAttackingThreat = 50, InWater = 2, InLava = 3;

    /// <summary>With more, the automatic jump no longer clears a step of one tile.</summary>
    const float HeaviestGravity = 3.7f;

    public void Check(Inspection content)
    {
        var items = Keys.Of(content, "ItemData");
        content.ForEach<CreatureData>((creature, row) =>
        {
            var species = Bestiary.Find(creature.Id);
            content.Require(species is not null || creature.Id == FORTRESS_GUARDIAN, row["id"],
                $"{creature.Id} has no behaviour in {nameof(Bestiary)}");
            CheckMovement(content, creature, species?.Gait, row);
            content.Require(creature.Hp > 0, row["hp"], "must be above 0");
            bool strikesWithItsBox = species?.Attack is Lash or Swipe or HyenaLeap or GhostShot;
            content.Require(creature.AttackRectSize is { X: > 0, Y: > 0 } || !strikesWithItsBox, row["attackRectSize"],
                "this species strikes with its box");
            content.Require(creature.Id != SLIME || creature.DefaultThreats.All(t => t.Threat <= CalmestAttackingThreat),
                row["defaultThreat"], "the first enemy must stay calm until it is hit");
            foreach (int item in creature.SearchItems) items.Resolve(content, row["searchItem"], item);
            DropRules.Check(content, row, creature.DropItems, creature.DropRandomItems);
        });

        int biomeCount = Enum.GetValues<BiomeType>().Length;
        content.ForEach<NatureCreateData>((spawn, row) =>
        {
            content.Require(row["biomeId"].Ints().All(id => id >= 0 && id <= biomeCount), row["biomeId"],
                "is the biome type + 1");
            content.Require(spawn.SpecialType is not (InWater or InLava) || spawn.UnitSpaceSize.X <= 1, row["unitSpaceSize"],
                "nothing wider than 1 ever appears in a liquid");
            CheckCap(content, spawn, row);
        });
        content.ForEach<CreatureSkillData>((skill, row) => content.Require(
            skill.SkillType != CreatureSkillType.None && Enum.IsDefined(skill.SkillType), row.Optional("skillType"),
                "is unknown"));

        CheckClimate(content);
    }

    /// <summary>Kinds that are counted together: as long as any of them may still appear, so may the common one.</summary>
    static void CheckCap(Inspection content, NatureCreateData spawn, TableRow row)
    {
        int common = NatureCreateAnalysisSystem.CountedAs(spawn.Id);
        if (common == spawn.Id || !content.Table<NatureCreateData>().TryGetValue(common, out var relative)) return;
        content.Require(spawn.MaxCreateNum <= relative.MaxCreateNum
            && spawn.MaxCreateNumWhenEasy <= relative.MaxCreateNumWhenEasy, row["maxCreateNum"],
            $"must not be above that of {common}, or those would stay away");
    }

    static void CheckMovement(Inspection content, CreatureData creature, Gait? gait, TableRow row)
    {
        int moveType = gait switch { Swimmer => 2, Flyer => 1, _ => 0 };
        content.Require(creature.MoveType == moveType, row["moveType"], $"must be {moveType} for this species");
        content.Require(moveType == 0 || creature.Gravity == 0, row["gravity"], "must be 0 for what flies or swims");
        content.Require(creature.Gravity <= HeaviestGravity, row["gravity"], "is too heavy to climb a step");
        content.Require(creature.JumpCoefficient == 0 || creature.Id is not (WRAITH or WRAITH_DARK), row["jumpCoefficient"],
            "must be 0 for wraiths");
        if (gait is not Hopper) return;
        foreach (var cell in new[] { row["jumpCoefficient"], row["walkMaxVelocity"], row["runMaxVelocity"] })
            content.Require(cell.Float() > 0, cell, "must be above 0 for what hops");
    }

    /// <summary>A new player neither burns nor freezes where the game begins, and fire and frost hurt rather than help.</summary>
    static void CheckClimate(Inspection content)
    {
        int home = content.Table<BiomeData>()[(int)BiomeType.Savanna].Temperature;
        content.ForEach<PlayerData>((player, row) =>
        {
            content.Require(player.HeatResisting >= home, row.Optional("heatResisting"), "the savanna would burn");
            content.Require(player.ColdResistant <= home, row.Optional("coldResistant"), "the savanna would freeze");
            content.Require(player.Gravity <= HeaviestGravity, row["gravity"], "is too heavy to climb a step");
        });
        content.ForEach<BuffLevelData>((level, row) => content.Require((BuffId)level.BuffId switch
        {
            BuffId.Burn => level.Value0 < 0,
            BuffId.Cold => level.Value0 < 0 && level.Value1 < 0,
            _ => true,
        }, row["values"], "must be negative"));
    }
}
