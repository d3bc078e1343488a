using Thornveil.Platform;
using ThornveilPlayerSystem;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// Into a world without the menus, by the steps that they take: sign in, choose a character, set the world, show the loading
/// view. The character is the one who was saved last, or a new one.
/// </summary>
public static class QuickStart
{
    const string NewcomerName = "旅人";

    /// <summary>The loading view has gone, and the world is the player's.</summary>
    public static bool IsPlaying => WorldCtrl.Instance.IsWorldReady && !WorldEntryWarmupGate.Active;

    /// <summary>With the difficulty that the form proposes, the first.</summary>
    /// <param name="seed">0 for any.</param>
    /// <param name="withKit">A new character gets the <see cref="StartingKit"/>.</param>
    /// <exception cref="StartException">The name is taken, or cannot be one, or the world cannot be written.</exception>
    public static void NewWorld(string name, uint seed, bool withKit = false)
    {
        if (ArchiveFolder.IsWorldNameTaken(name)) throw new StartException($"There is already a world \"{name}\".");
        if (!ArchiveFolder.CanNameNewWorld(name)) throw new StartException($"A world cannot be called \"{name}\".");
        if (!new MapInfo(name, seed, level: 1).TryCreate())
            throw new StartException($"\"{name}\" could not be written.");
        EnterWorld(name, withKit);
    }

    /// <exception cref="StartException">There is no such world.</exception>
    public static void EnterWorld(string name, bool withKit = false)
    {
        if (!ThornveilLoadSystem.WorldExists(name))
        {
            string[] worlds = ArchiveFolder.SavesIn(SaveConst.worldFolderPath);
            throw new StartException(
                $"There is no world \"{name}\". Saved worlds: {(worlds is [] ? "none" : string.Join(", ", worlds))}");
        }

        ChooseCharacter(withKit);
        Facade.Instance.ViewCore.HideAllPanelViews();
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, ThornveilLoadSystem.LoadWorldSav(name));
        Facade.Instance.ViewCore.ShowView(ViewName.PanelLoading);
    }

    public static RoleInfomation ChooseCharacter(bool withKit)
    {
        SignInLocally();
        long id = LastCharacter() ?? NewCharacter(withKit);
        World.Default!.GetSystem<PlayerDataSystem>().SetCurCharactorId(id);
        return ThornveilLoadSystem.LoadPlayerSav($"{id}");
    }

    static long? LastCharacter() => RoleInfo.ReadIds()
        .Select(id => ThornveilLoadSystem.LoadPlayerSav($"{id}")).Where(role => role.id != 0)
        .OrderBy(role => role.saveTime).Select(role => (long?)role.id).LastOrDefault();

    /// <summary>A publisher's channel is never signed in to unasked.</summary>
    static void SignInLocally()
    {
        if (PlatformSDKFacade.ActiveChannelId == PlatformChannelId.Local)
            PlatformSDKFacade.Bootstrap(_ => PlatformSDKFacade.Login(null));
    }

    static long NewCharacter(bool withKit)
    {
        long id = ThornveilSaveSystem.GetCharactorId();
        var role = new RoleInfomation { id = id, characterName = NewcomerName, hairstyleType = HairstyleType.M_1 };
        ThornveilSaveSystem.SavePlayerSav(withKit ? StartingKit.Arm(role) : role);
        if (withKit) StartingKit.Give();
        ThornveilSaveSystem.SavePlayerInventory(id);
        return id;
    }
}
