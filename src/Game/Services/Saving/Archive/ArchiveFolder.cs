using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Thornveil;

/// <summary>The one way from a name that a person has typed, or a server has sent, to a folder of the archive.</summary>
public static class ArchiveFolder
{
    const int LongestNameInBytes = 255;

    public static bool IsValidName([NotNullWhen(true)] string? name) =>
        !string.IsNullOrWhiteSpace(name)
        && !name.Contains("..")
        && name.IndexOfAny(['/', '\\', .. Path.GetInvalidFileNameChars()]) < 0
        && !name.Any(char.IsControl)
        && Encoding.UTF8.GetByteCount(name) <= LongestNameInBytes
        && LiesDirectlyBelow(SaveConst.archivePath, name);

    /// <exception cref="IOException">No folder can have this name.</exception>
    public static string Checked(string name) => IsValidName(name) ? name : throw new IOException($"「{name}」不能用作存档的名字");

    /// <inheritdoc cref="Checked"/>
    public static string Below(string parent, string name) => Path.Combine(parent, Checked(name));

    public static string OfWorld(string worldName) => Below(SaveConst.worldFolderPath, worldName);

    public static string OfRole(string roleId) => Below(SaveConst.playerFolderPath, roleId);

    /// <summary>The names of the folders in one; none if it does not exist.</summary>
    public static string[] NamesIn(string parent) => Directory.Exists(parent)
        ? [.. new DirectoryInfo(parent).GetDirectories().Select(folder => folder.Name).Where(IsValidName)]
        : [];

    /// <summary>With all that is in it, if it exists.</summary>
    internal static void Delete(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    /// <summary>One step that either happens or does not.</summary>
    internal static void Rename(string folder, string newPath)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(newPath)!);
        Directory.Move(folder, newPath);
    }

    /// <summary>Catches what only the system knows: ".", device names, and endings that it drops.</summary>
    static bool LiesDirectlyBelow(string parent, string name) => Path.GetFullPath(name, parent) == Path.Combine(parent, name);
}
