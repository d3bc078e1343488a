using ThornveilPlayerSystem;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// Into a world without the menus, by the steps that they take: choose a character, set the world, show the loading
/// view. The character is the one who was saved last, or a new one with a starting kit.
/// </summary>
public static class QuickStart
{
    const string NewcomerName = "旅人", FirstWorldName = "新世界";

    /// <summary>The loading view has gone, and the world is the player's.</summary>
    public static bool IsPlaying => WorldCtrl.Instance.IsWorldReady && !WorldEntryWarmupGate.Active;

    public static bool WorldExists(string name) =>
        ThornveilLoadSystem.LoadMessageBySav(SaveConst.worldFolderPath, name, SaveConst.worldSavName) is not null;

    /// <summary>Enters the world that was saved last, or makes the first.</summary>
    public static void Continue()
    {
        string[] folders = ArchiveFolder.NamesIn(SaveConst.worldFolderPath);
        if (folders.Where(WorldExists).MaxBy(name => ThornveilLoadSystem.LoadWorldSav(name).saveTime) is { } last)
        {
            EnterWorld(last);
            return;
        }

        // A folder that cannot be read as a world may still hold one, and is not written over.
        string name = FirstWorldName;
        for (int number = 2; folders.Contains(name); number++) name = $"{FirstWorldName}{number}";
        NewWorld(name, seed: 0);
    }

    /// <param name="seed">0 for any.</param>
    /// <exception cref="StartException">The name is taken, or cannot be one.</exception>
    public static void NewWorld(string name, uint seed)
    {
        if (!ArchiveFolder.IsValidName(name)) throw new StartException($"A world cannot be called \"{name}\".");
        if (WorldExists(name)) throw new StartException($"There is a world \"{name}\" already.");
        if (!ThornveilSaveSystem.SaveWorldSav(name, new() { seed = seed }))
            throw new StartException($"\"{name}\" could not be written.");
        EnterWorld(name);
    }

    /// <exception cref="StartException">There is no such world.</exception>
    public static void EnterWorld(string name)
    {
        string[] worlds = ArchiveFolder.NamesIn(SaveConst.worldFolderPath);
        if (!WorldExists(name)) throw new StartException($"There is no world \"{name}\" among: {string.Join(", ", worlds)}");

        ChooseCharacter();
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, ThornveilLoadSystem.LoadWorldSav(name));
        Facade.Instance.ViewCore.ShowView(WorldCtrl.LoadingView);
    }

    public static RoleInfomation ChooseCharacter()
    {
        long id = LastCharacter() ?? NewCharacter();
        World.Default!.GetSystem<PlayerDataSystem>().SetCurCharactorId(id);
        return ThornveilLoadSystem.LoadPlayerSav($"{id}");
    }

    static long? LastCharacter() => ArchiveFolder.NamesIn(SaveConst.playerFolderPath)
        .Select(ThornveilLoadSystem.LoadPlayerSav).Where(role => role.id != 0)
        .OrderBy(role => role.saveTime).Select(role => (long?)role.id).LastOrDefault();

    static long NewCharacter()
    {
        long id = ThornveilSaveSystem.GetCharactorId();
        StartingKit.Give();
        ThornveilSaveSystem.SavePlayerSav(
            StartingKit.Arm(new() { id = id, characterName = NewcomerName, hairstyleType = HairstyleType.M_1 }));
        ThornveilSaveSystem.SavePlayerInventory(id);
        return id;
    }
}
