using System.Diagnostics.CodeAnalysis;
using System.Text;
using System.Text.RegularExpressions;
using Engine.Storage;

namespace Thornveil;

/// <summary>The one way from a name that a person has typed, or a server has sent, to a folder of the archive.</summary>
public static partial class ArchiveFolder
{
    const int LongestNameInBytes = 255;
    const string Deleted = ".deleted";

    /// <summary>A folder's listing has reached the disk; tests of power cuts listen.</summary>
    [ResetWithGame] internal static event Action<string>? Flushed;

    /// <summary>The folder of all worlds and that of all characters.</summary>
    public static string[] Parents => [SaveConst.worldFolderPath, SaveConst.playerFolderPath];

    public static bool IsValidName([NotNullWhen(true)] string? name) =>
        !string.IsNullOrWhiteSpace(name)
        && !name.StartsWith(Deleted, StringComparison.Ordinal)
        && name.IndexOfAny(['/', '\\', .. Path.GetInvalidFileNameChars()]) < 0
        && !name.Any(char.IsControl)
        && Encoding.UTF8.GetByteCount(name) <= LongestNameInBytes
        && LiesDirectlyBelow(SaveConst.archivePath, name);

    /// <summary>Stricter than for a world that exists: an archive may be carried to any system.</summary>
    public static bool CanNameNewWorld([NotNullWhen(true)] string? name) =>
        IsValidName(name) && !RefusedByWindows().IsMatch(name) && !IsWorldNameTaken(name);

    /// <summary>Names that differ only in case are one name on most disks.</summary>
    public static bool IsWorldNameTaken(string name) =>
        SavesIn(SaveConst.worldFolderPath).Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <exception cref="IOException">No folder can have this name.</exception>
    public static string Checked(string name) => IsValidName(name) ? name : throw new IOException($"「{name}」不能用作存档的名字");

    /// <inheritdoc cref="Checked"/>
    public static string Below(string parent, string name) => Path.Combine(parent, Checked(name));

    public static string OfWorld(string worldName) => Below(SaveConst.worldFolderPath, worldName);

    public static string OfRole(string roleId) => Below(SaveConst.playerFolderPath, roleId);

    /// <summary>The names of the folders in one; none if it does not exist.</summary>
    public static string[] NamesIn(string parent) => Directory.Exists(parent)
        ? [.. Directory.GetDirectories(parent).Select(folder => Path.GetFileName(folder)).Where(IsValidName)]
        : [];

    public static IEnumerable<string> In(string parent) => NamesIn(parent).Select(name => Path.Combine(parent, name));

    /// <summary>The names of those that are a world or a character.</summary>
    public static string[] SavesIn(string parent) => [.. NamesIn(parent).Where(name => HoldsSave(Path.Combine(parent, name)))];

    /// <summary>A folder may have been made or emptied by a game that was killed, and is nobody's then.</summary>
    public static bool HoldsSave(string folder)
    {
        try
        {
            return Directory.EnumerateFileSystemEntries(folder, "*.sav").Any();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // What cannot be looked into is somebody's, and hides nobody else.
            return e is not DirectoryNotFoundException;
        }
    }

    /// <summary>An archive that cannot be read would pass for an empty one, and all saves for lost.</summary>
    /// <exception cref="StartException">Nobody can tell which worlds or characters there are.</exception>
    internal static void CheckReadable()
    {
        foreach (string parent in Parents)
        {
            try
            {
                Directory.GetDirectories(parent);
            }
            catch (DirectoryNotFoundException)
            {
                // Nobody has saved yet, or its drive is away.
            }
            catch (Exception e) when (SafeFile.IsFailure(e))
            {
                throw new StartException($"The saved games cannot be read: {e.Message}", e);
            }
        }
    }

    /// <summary>What was copied from a read-only medium is read-only as well, though it is the player's.</summary>
    internal static void MakeWritable()
    {
        if (OperatingSystem.IsWindows()) return;
        foreach (string folder in Parents.SelectMany(In).Concat(Parents).Append(SaveConst.archivePath).Where(Directory.Exists))
        {
            try
            {
                var mode = File.GetUnixFileMode(folder);
                if (!mode.HasFlag(UnixFileMode.UserWrite)) File.SetUnixFileMode(folder, mode | UnixFileMode.UserWrite);
            }
            catch (Exception e) when (SafeFile.IsFailure(e))
            {
                // It belongs to another user. A save in it fails and says so.
            }
        }
    }

    /// <summary>
    /// If it exists, with all that is in it, but not what a link leads to. Deleting takes many steps, so it is renamed first:
    /// nobody ever sees half of one.
    /// </summary>
    internal static void Delete(string folder)
    {
        string parent = Path.GetDirectoryName(folder)!;
        if (Directory.Exists(folder))
        {
            SafeFile.Rename(folder, Path.Combine(parent, Deleted + Path.GetRandomFileName()));
            Flush(parent);
        }
        ClearDeleted(parent);
    }

    /// <summary>A kill may have left some. What cannot be deleted is out of the way all the same.</summary>
    internal static void ClearDeleted(string parent)
    {
        if (Directory.Exists(parent)) Array.ForEach(Directory.GetDirectories(parent, Deleted + "*"), TryDelete);
    }

    /// <summary>For what does no harm if it stays.</summary>
    internal static void TryDelete(string folder)
    {
        try
        {
            SafeFile.DeleteFolder(folder);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Log.WarningOnce($"[ArchiveFolder] {e.Message}");
        }
    }

    /// <summary>One step that either happens or does not, and is on the disk when this returns.</summary>
    internal static void Rename(string folder, string newPath)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(newPath)!);
        foreach (string inner in Directory.GetDirectories(folder, "*", SearchOption.AllDirectories)) FlushOne(inner);
        FlushOne(folder);
        SafeFile.Rename(folder, newPath);
        Flush(Path.GetDirectoryName(newPath)!);
    }

    /// <summary>The listing of a folder, and of those above it, which may be as new as it is.</summary>
    internal static void Flush(string folder)
    {
        FlushOne(folder);
        if (folder.StartsWith(SaveConst.archivePath, StringComparison.Ordinal)) Flush(Path.GetDirectoryName(folder)!);
    }

    static void FlushOne(string folder)
    {
        SafeFile.FlushFolder(folder);
        Flushed?.Invoke(folder);
    }

    /// <summary>Reserved characters, a dot or blank at the end, and device names, with or without an extension.</summary>
    [GeneratedRegex("""[<>:"|?*]|[. ]$|^(CON|PRN|AUX|NUL|CONIN\$|CONOUT\$|(COM|LPT)[0-9¹²³]) *(\.|$)""", RegexOptions.IgnoreCase)]
    private static partial Regex RefusedByWindows();

    /// <summary>Catches what only the system knows: ".", device names, and endings that it drops.</summary>
    static bool LiesDirectlyBelow(string parent, string name) => Path.GetFullPath(name, parent) == Path.Combine(parent, name);
}
