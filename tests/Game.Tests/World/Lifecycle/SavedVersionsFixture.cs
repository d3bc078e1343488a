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

    protected static string[] AllFiles() => [.. Directory.GetFiles(DataFolder.Root, "*", SearchOption.AllDirectories).Order()];
}
