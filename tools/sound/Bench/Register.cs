using System.Text.RegularExpressions;

namespace Workshop.Bench;

/// <summary>The library and the game's tables name the same clips: lists of names, separated by "|".</summary>
static class Register
{
    /// <summary>Writes all takes that exist into a table, wherever it names one of them.</summary>
    public static void NameTakes(string path)
    {
        string before = File.ReadAllText(path), text = before;
        foreach (var clip in Library.All.Select(take => take.Clip).Distinct().Where(clip => clip.Takes > 0))
            text = Regex.Replace(text, $@"\b{clip.Name}_\d+(\|{clip.Name}_\d+)*\b", string.Join('|', clip.Files));
        if (text != before) File.WriteAllText(path, text);
    }
}
