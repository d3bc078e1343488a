using System.Text.RegularExpressions;

namespace CheckContent;

/// <summary>What the player reads in the tables: whole sentences that fit their place, and one name for one thing.</summary>
sealed class TextRules : IRules
{
    /// <summary>An item's card has one line for it.</summary>
    const int LongestVerse = 18;

    static readonly (string Table, string Column)[] Sentences =
    [
        ("ItemData", "desc"), ("ItemSourceData", "arg"), ("BuffData", "desc"), ("CollectionData", "desc"),
        ("AchievementData", "desc"), ("QuestTaskData", "desc"),
    ];

    static readonly (string Table, string Column)[] Phrases =
    [
        ("ItemData", "nameKey"), ("BuffData", "name"), ("CreatureData", "name"), ("TileData", "name"), ("TagData", "name"),
        ("AchievementData", "conditionDesc"), ("QuestTaskData", "title"),
    ];

    public void Check(Inspection content)
    {
        content.ForEachRow("ItemData", row => content.Require(
            row["desc"].Text.Length <= LongestVerse, row["desc"], $"has more than {LongestVerse} characters"));

        foreach (var (table, column) in Sentences)
            content.ForEachRow(table, row => content.Require(
                row[column].IsBlank || Regex.IsMatch(row[column].Text, "[。！？…”]$"), row[column], "is not a whole sentence"));

        foreach (var (table, column) in Sentences.Concat(Phrases))
            content.ForEachRow(table, row =>
            {
                var text = row[column];
                content.Require(!Regex.IsMatch(text.Text, "[,.;:!?()]"), text, "has half-width punctuation");
                if (Wording.FaultIn(text.Text) is { } fault) content.Require(false, text, fault);
            });
    }
}
