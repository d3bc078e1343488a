namespace Thornveil;

// Tells the leftovers of a killed save from a copy that somebody keeps under the same name.
sealed partial class SaveTransaction
{
    /// <summary>Files beside the folders prove nothing: file managers and cloud services put theirs anywhere.</summary>
    static bool WasLeftBySave(string stage)
    {
        string[] kinds = [.. Directory.GetDirectories(stage).Select(folder => Path.GetFileName(folder))];
        if (kinds is [] || kinds.Except([Worlds, Roles, BackUps, Copying]).Any()) return false;

        string[] worlds = FoldersIn(stage, Worlds);
        return kinds.Contains(Copying)
            || worlds.All(world => HasBackUp(stage, world) || !WorldBackUp.FilesIn(world).Any())
            || (kinds.Contains(BackUps) && IsOnlyCharacterMissing(stage, worlds));
    }

    /// <summary>No save replaces a world without one, and it stays until the last file has been moved.</summary>
    static bool HasBackUp(string stage, string world) =>
        Directory.Exists(Path.Combine(stage, BackUps, Path.GetFileName(world))) || Directory.Exists(WorldBackUp.Of(world));

    /// <summary>Earlier versions left a world's files here when they had copied them to another drive.</summary>
    static bool IsOnlyCharacterMissing(string stage, string[] worlds) =>
        worlds.All(HasTwin) && !FoldersIn(stage, Roles).All(HasTwin);

    /// <summary>The same files stand in the archive.</summary>
    static bool HasTwin(string folder) => Directory.GetFiles(folder, "*.sav") is not [] and var files
        && files.All(file => WorldBackUp.AreSame(Path.Combine(HomeOf(folder), Path.GetFileName(file)), file));
}
