using Engine.Storage;
using static Thornveil.SaveConst;

namespace Thornveil.Tests;

/// <summary>A small world that has been saved once, with version 1 written into a wall and into the bag.</summary>
public abstract class SavedVersionsFixture : WorldFixture
{
    protected SavedVersionsFixture() : base(height: 128, width: 128)
    {
        Stamp(1);
        Save();
    }

    protected static string Home => ArchiveFolder.OfWorld(WorldName);
    protected static string BackUp => Path.Combine(backUpFolderPath, WorldName);
    protected static string Role => Directory.GetDirectories(playerFolderPath).Single();

    protected (int World, int Character) Versions => (Grid[0, 0].WallType, ItemProxy.Instance.Items[34].ItemCount);

    protected void Stamp(short version)
    {
        Grid[0, 0].WriteWall(version);
        ItemProxy.Instance.SetItem(34, ItemProxy.CreateItem(Brick, version));
    }

    /// <summary>Puts a file where a save needs a folder of this name.</summary>
    protected static void Block(string folder = "Saving") => File.WriteAllText(Path.Combine(archivePath, folder), "");

    protected static FileStream OpenForNobodyElse(string file) => File.Open(file, FileMode.Open, FileAccess.Read, FileShare.None);

    internal static void Copy(string from, string to)
    {
        foreach (string folder in Directory.GetDirectories(from, "*", SearchOption.AllDirectories).Append(from))
            Directory.CreateDirectory(Path.Combine(to, Path.GetRelativePath(from, folder)));
        foreach (string file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
            File.Copy(file, Path.Combine(to, Path.GetRelativePath(from, file)), overwrite: true);
    }

    protected static string[] AllFiles() => [.. Directory.GetFiles(DataFolder.Root, "*", SearchOption.AllDirectories).Order()];
}
