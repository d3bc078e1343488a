namespace CheckContent;

/// <summary>
/// A new row begins as a copy of one that is like it. What stays as it was would name or show the old thing.
/// </summary>
sealed class CopiedRowRules : IRules
{
    /// <summary>
    /// No two rows are the same in these columns. What two may well share is left out: a shot, an effect's particles, the icon
    /// of an achievement.
    /// </summary>
    static readonly (string Table, string[] Columns)[] OneOfAKind =
    [
        ("ItemData", ["icon"]), ("ItemData", ["nameKey"]), ("ItemData", ["desc"]), ("TileData", ["name"]),
        ("EquipmentData", ["prefabUrl"]), ("EquipmentData", ["spineImagePath", "name"]),
        ("CoordinateData", ["coordinates"]), ("MagicData", ["kind", "lv"]), ("MagicData", ["upgradeMagicId"]),
        ("CreatureData", ["name"]), ("CreatureData", ["prefabUrl"]), ("CreatureData", ["petrifyIcon"]),
        ("BuffData", ["name"]), ("BuffData", ["iconUrl"]), ("BuffData", ["desc"]),
        ("QuestTaskData", ["title"]), ("QuestTaskData", ["desc"]),
        ("AchievementData", ["name"]), ("AchievementData", ["conditionDesc"]),
    ];

    public void Check(Inspection content)
    {
        foreach (var (table, columns) in OneOfAKind)
        {
            var seen = new HashSet<string>();
            content.ForEachRow(table, row =>
            {
                string[] values = [.. columns.Select(column => row.Optional(column).Text)];
                if (values.Any(IsNothing)) return;
                string value = string.Join(" ", values);
                content.Require(seen.Add(value), row[columns[^1]],
                    $"\"{value}\" belongs to an earlier row; this one needs its own");
            });
        }
    }

    static bool IsNothing(string value) => value is "" or "0" or "-1";
}
