using Engine.Storage;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil.Tests;

/// <summary>Worlds that were copied, restored, linked or shared by hand, as players do.</summary>
public class CarriedWorldsTests : SavedVersionsFixture
{
    /// <summary>A copy of his own, another world that was unzipped one folder too deep, and a note.</summary>
    static readonly string[] OwnThings = ["昨天/world.sav", $"{WorldName}/block.sav", "笔记.txt"];

    [Theory]
    [InlineData("Saving/BackUp")]
    [InlineData("BackUp")]
    public void WhatThePlayerPutsIntoAWorldAfterACrashStays(string backUps)
    {
        string place = Path.Combine(archivePath, backUps);
        string yesterday = DataFolder.PathOf("yesterday");
        Copy(Home, yesterday);
        Stamp(2);
        Save();

        CrashWhen(folder => folder == place && Directory.Exists(Path.Combine(place, WorldName)));
        Copy(yesterday, Home);
        AddOwnThings();
        Reenter();

        Assert.Equal((1, 2), Versions);
        AssertOwnThingsStand();
        Assert.False(Directory.Exists(BackUp));
    }

    /// <summary>Nothing of the save that had been decided may be mixed into it.</summary>
    [Theory]
    [InlineData(1, 3)]
    [InlineData(2, 2)]
    public void ACopyThatIsPutBackAfterAKillWhileFilesWereMovedStaysWhole(int version, int character)
    {
        string[] copies = ["", DataFolder.PathOf("copy 1"), DataFolder.PathOf("copy 2")];
        Copy(Home, copies[1]);
        Stamp(2);
        Save();
        Copy(Home, copies[2]);
        Stamp(3);
        string pending = Path.Combine(archivePath, "Saved", "World", WorldName);
        CrashWhen(folder => folder == archivePath && Directory.Exists(pending));
        File.Copy(Path.Combine(pending, worldSavName), Path.Combine(Home, worldSavName), overwrite: true);
        File.Move(Path.Combine(pending, blockSavName), Path.Combine(Home, blockSavName), overwrite: true);

        Copy(copies[version], Home);
        Relaunch();
        AssertSameFiles(copies[version], Home);
        Reenter();
        Assert.Equal((version, character), Versions);
        Assert.False(Directory.Exists(BackUp));
    }

    /// <summary>He may not know that there is one.</summary>
    [Fact]
    public void TheSaveInWhosePlaceAnotherCopyIsPutAfterAKillIsKept()
    {
        string copy = DataFolder.PathOf("copy"), pending = Path.Combine(archivePath, "Saved", "World", WorldName);
        Copy(Home, copy);
        Stamp(2);
        Save();
        Stamp(3);
        CrashWhen(folder => folder == archivePath && Directory.Exists(pending));
        byte[] cells = File.ReadAllBytes(Path.Combine(pending, blockSavName));
        Copy(copy, Home);

        Reenter();
        Assert.Equal((1, 3), Versions);
        Assert.Single(AllFiles(), file => file.EndsWith(blockSavName) && File.ReadAllBytes(file).SequenceEqual(cells));
    }

    /// <summary>A cloud folder may never bring the rest of it.</summary>
    [Theory]
    [InlineData(false, 3)]
    [InlineData(true, 2)]
    public void HalfACopyThatIsPutBackAfterAKillCostsNoSave(bool hadFilesBeenMoved, int expected)
    {
        string copy = DataFolder.PathOf("copy");
        Copy(Home, copy);
        Stamp(2);
        Save();
        Stamp(3);
        string pending = Path.Combine(archivePath, "Saved", "World", WorldName);
        CrashWhen(folder => folder == backUpFolderPath && Directory.Exists(pending) && Directory.Exists(BackUp));
        if (hadFilesBeenMoved) File.Delete(Path.Combine(pending, blockSavName));
        Directory.Delete(Home, recursive: true);
        SafeFile.Write(Path.Combine(Home, worldSavName), File.ReadAllBytes(Path.Combine(copy, worldSavName)));

        Reenter();
        Assert.Equal((expected, expected), Versions);
    }

    [Fact]
    public void ANewWorldWhoseDriveWentDuringItsFirstSaveWaitsAlone()
    {
        string copy = DataFolder.PathOf("copy"), drive = DataFolder.PathOf("drive");
        Copy(Home, copy);
        Copy(Home, Path.Combine(archivePath, "Saved", "World", "新"));
        SafeFile.Write(Path.Combine(backUpFolderPath, "新", worldSavName), WorldFiles.EncodeInfo(default));
        Directory.CreateSymbolicLink(ArchiveFolder.OfWorld("新"), drive);
        Reenter();
        Stamp(2);
        Save();
        Assert.True(Saves.LastSaveSucceeded);

        SafeFile.Write(Path.Combine(drive, worldSavName), WorldFiles.EncodeInfo(default));
        Relaunch();
        AssertSameFiles(copy, drive);
        Assert.Empty(Directory.GetDirectories(backUpFolderPath));
    }

    [Theory]
    [InlineData("Archives")]
    [InlineData("Archives/World")]
    [InlineData($"Archives/World/{WorldName}")]
    public void NothingIsSavedToWhereALinkedDriveWas(string link)
    {
        using var drive = new AnotherDrive(DataFolder.PathOf(link));
        drive.Unmount();
        Stamp(2);
        Save();
        Assert.False(Saves.LastSaveSucceeded);

        drive.MountAgain();
        Save();
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    /// <summary>The world has arrived on its drive, and only the character is missing.</summary>
    [Fact]
    public void ADecidedSaveIsFinishedThoughTheWorldsDriveIsAway()
    {
        Stamp(2);
        using (new AnotherDrive(worldFolderPath))
            CrashWhen(folder => folder == backUpFolderPath && Directory.Exists(Path.Combine(archivePath, "Saved"))
                && !Directory.Exists(BackUp));

        using var drive = new AnotherDrive(worldFolderPath);
        drive.Unmount();
        ThornveilLoadSystem.TryRecoverArchive();
        drive.MountAgain();
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    /// <summary>The drive is there, and only this world's folder is not.</summary>
    [Theory]
    [InlineData("Archives", false)]
    [InlineData("Archives/World", true)]
    public void AWorldBelowALinkIsSavedAndPutBackWhenItsFolderHasGone(string link, bool hasOthers)
    {
        using var drive = new AnotherDrive(DataFolder.PathOf(link));
        if (hasOthers) Assert.True(new MapInfo("新").TryCreate());
        Directory.Delete(Home, recursive: true);
        Stamp(2);
        Save();
        Assert.True(Saves.LastSaveSucceeded);
        Reenter();
        Assert.Equal((2, 2), Versions);

        Copy(Home, BackUp);
        Directory.Delete(Home, recursive: true);
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ABackUpReplacesOnlyTheGamesOwnFilesAndKeepsWhatStoodThere(bool isOnAnotherDrive)
    {
        string old = DataFolder.PathOf("old"), replaced = DataFolder.PathOf("replaced");
        Copy(Home, old);
        Stamp(2);
        Save();
        Copy(Home, replaced);
        Directory.Move(old, BackUp);
        File.Delete(Path.Combine(BackUp, playerMadeSavName));
        AddOwnThings();
        using var drive = isOnAnotherDrive ? new AnotherDrive(Home) : null;
        Reenter();

        Assert.Equal(1, Versions.World);
        Assert.False(File.Exists(Path.Combine(Home, playerMadeSavName)));
        AssertOwnThingsStand();
        Assert.Equal(isOnAnotherDrive, new DirectoryInfo(Home).LinkTarget is not null);
        string kept = Path.Combine(Directory.GetDirectories(SaveDamage.Folder).Single(), "World", WorldName);
        AssertSameFiles(replaced, kept);
        AssertSameFiles(Path.Combine(kept, "../../BackUp", WorldName), Home);
        Assert.Contains(Path.GetDirectoryName(Path.GetDirectoryName(kept))!, Views.GetActiveView<PanelAlert>()!.Args.Content);
    }

    [Fact]
    public void AWorldThatCannotBePutRightSaysSoAndLeavesTheOthersAlone()
    {
        string broken = ArchiveFolder.OfWorld("坏"), lost = ArchiveFolder.OfWorld("丢");
        foreach (string name in (string[])["坏", "丢"]) Copy(Home, Path.Combine(backUpFolderPath, name));
        File.Delete(Path.Combine(backUpFolderPath, "坏", weatherSavName));
        Copy(Home, broken);
        File.WriteAllText(Path.Combine(broken, ".saving"), "a file where a folder is needed");
        Directory.CreateSymbolicLink(lost, DataFolder.PathOf("a drive that is not there"));

        Reenter();
        Stamp(2);
        Save();
        Assert.True(Saves.LastSaveSucceeded);
        Assert.True(new MapInfo("新").TryCreate());

        QuickStart.EnterWorld("坏");
        FramesUntil(() => LastTip == "无法进入世界：无法恢复被中断的存档");
        Relaunch();
        Assert.True(MapInfo.Read("坏").TryDelete());
        Assert.Equal(["新", WorldName], MapInfo.ReadAll().Select(map => map.name));
        Assert.Equal([Path.Combine(backUpFolderPath, "丢")], Directory.GetDirectories(backUpFolderPath));
    }

    /// <summary>Nothing is read-only for root, so run as root this shows only that it does no harm.</summary>
    [Fact]
    public void AnArchiveCopiedFromAReadOnlyMediumIsPlayedOn()
    {
        if (OperatingSystem.IsWindows()) return;
        string[] folders = [archivePath, worldFolderPath, playerFolderPath, Home, Role];
        foreach (string folder in folders) File.SetUnixFileMode(folder, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        Reenter();
        Stamp(2);
        Save();

        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    /// <summary>The game itself uses these folders, but it deletes only what it has left in them.</summary>
    [Theory]
    [InlineData("BackUp", WorldName, true)]
    [InlineData("BackUp", WorldName, false)]
    [InlineData("BackUp", $"{WorldName}/昨天")]
    [InlineData("BackUp", "World/家")]
    [InlineData("BackUp", "12月28日/World/家")]
    [InlineData("Saved", "")]
    [InlineData("Saved", "家")]
    [InlineData("Saving", "家")]
    [InlineData("Copying", "")]
    [InlineData("Deleted", "")]
    public void ACopyThatSomebodyKeepsInTheArchiveIsNotDeleted(string folder, string name, bool isPlayedOn = false)
    {
        byte[] kept = File.ReadAllBytes(Path.Combine(Home, blockSavName));
        Copy(Home, Path.Combine(archivePath, folder, name));
        File.WriteAllText(Path.Combine(archivePath, folder, name, ".DS_Store"), "from a file manager");
        if (isPlayedOn)
        {
            Stamp(2);
            Save();
        }
        for (int start = 0; start < 2; start++)
        {
            Reenter();
            Stamp(3);
            Save();
            Assert.True(Saves.LastSaveSucceeded);
            Assert.Single(AllFiles(), file => file.EndsWith(blockSavName) && File.ReadAllBytes(file).SequenceEqual(kept));
        }
        Reenter();
        Assert.Equal((3, 3), Versions);
    }

    /// <summary>Even if he has left out what he did not know, or has copied only half of it so far.</summary>
    [Theory]
    [InlineData("Saving")]
    [InlineData("Saved")]
    [InlineData("Saving", "Account")]
    [InlineData("Saved", "Account")]
    [InlineData("Saving", "Account", "BackUp")]
    [InlineData("Saved", "Account", "BackUp")]
    [InlineData("Saved", "Account", "BackUp", $"World/{WorldName}/{worldSavName}")]
    public void WhoeverPutsAnOlderArchiveBackKeepsThePresentOneInIt(string name, params string[] leftOut)
    {
        string older = DataFolder.PathOf("older"), present = DataFolder.PathOf("present");
        AccountFiles.Flush();
        Copy(archivePath, older);
        Stamp(2);
        Save();
        byte[] kept = File.ReadAllBytes(Path.Combine(Home, blockSavName));
        Directory.Move(archivePath, present);
        Directory.Move(older, archivePath);
        foreach (string path in leftOut.Select(each => Path.Combine(present, each)))
        {
            if (File.Exists(path)) File.Delete(path);
            else Directory.Delete(path, recursive: true);
        }
        Directory.Move(present, Path.Combine(archivePath, name));

        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.Single(AllFiles(), file => file.EndsWith(blockSavName) && File.ReadAllBytes(file).SequenceEqual(kept));
    }

    /// <summary>Deleting it would lose nothing, but he counts on it.</summary>
    [Theory]
    [InlineData("Saving", "World", "Player")]
    [InlineData("Saved", "World", "Player")]
    [InlineData("Saved", "World", "Player", "BackUp")]
    public void ACopyOfThePresentArchiveStays(string name, params string[] folders)
    {
        foreach (string folder in folders) Copy(Path.Combine(archivePath, folder), DataFolder.PathOf($"copy/{folder}"));
        Directory.Move(DataFolder.PathOf("copy"), Path.Combine(archivePath, name));
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.Equal(2, AllFiles().Count(file => file.EndsWith(blockSavName)));
        Assert.Equal(2, AllFiles().Count(file => file.EndsWith(playerSavName)));
    }

    /// <summary>The character alone is missing, which no backup makes good.</summary>
    [Theory]
    [InlineData(".DS_Store")]
    [InlineData("desktop.ini")]
    [InlineData("world.sav~")]
    public void WhatOtherProgramsLeaveInADecidedSaveDoesNotUndoIt(string name)
    {
        string decided = Path.Combine(archivePath, "Saved");
        Stamp(2);
        CrashWhen(folder => folder == backUpFolderPath && Directory.Exists(decided) && !Directory.Exists(BackUp)
            && Directory.GetFiles(Path.Combine(decided, "World", WorldName)) is []);
        foreach (string folder in Directory.GetDirectories(decided, "*", SearchOption.AllDirectories).Append(decided))
            File.WriteAllText(Path.Combine(folder, name), "");

        Reenter();
        Assert.Equal((2, 2), Versions);
        Assert.False(Directory.Exists(decided));
    }

    /// <summary>There is nothing to back up, and still the save does not pass for somebody's copy.</summary>
    [Fact]
    public void AWorldWhoseFolderWasDeletedDuringPlayIsBackThoughTheGameDiesInItsSave()
    {
        Directory.Delete(Home, recursive: true);
        Stamp(2);
        CrashWhen(_ => Directory.Exists(Path.Combine(archivePath, "Saved")));
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    [Fact]
    public void FilesOfOtherProgramsInAWorldHinderNoSave()
    {
        string link = Path.Combine(Home, "link");
        File.CreateSymbolicLink(link, DataFolder.PathOf("nothing"));
        using var open = File.Open(Path.Combine(Home, "笔记.txt"), FileMode.Create, FileAccess.Write, FileShare.None);
        Stamp(2);
        Save();

        Assert.True(Saves.LastSaveSucceeded);
        Assert.NotNull(new FileInfo(link).LinkTarget);
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    /// <summary>Who unzips a stranger's world unzips its links too.</summary>
    [Theory]
    [InlineData(worldSavName + ".tmp", false)]
    [InlineData(".saving", true)]
    [InlineData($".saving/{blockSavName}", true)]
    public void NoSaveIsWrittenThroughALinkThatCameWithTheWorld(string name, bool isOnAnotherDrive)
    {
        string own = DataFolder.PathOf("own"), link = Path.Combine(Home, name);
        if (name == ".saving") Directory.CreateDirectory(own);
        else File.WriteAllText(own, "");
        Directory.SetLastWriteTimeUtc(own, DateTime.UnixEpoch);

        using var drive = isOnAnotherDrive ? new AnotherDrive(Home) : null;
        Directory.CreateDirectory(Path.GetDirectoryName(link)!);
        File.CreateSymbolicLink(link, own);
        Save();

        Assert.True(Saves.LastSaveSucceeded);
        Assert.Equal(DateTime.UnixEpoch, Directory.GetLastWriteTimeUtc(own));
    }

    /// <param name="isUsed">The game was started once when the drive was not there.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingIsWrittenToWhereTheDriveOfTheDataFolderWas(bool isUsed)
    {
        if (OperatingSystem.IsWindows()) return;
        string elsewhere = DataFolder.Root + "-elsewhere";
        Directory.Move(DataFolder.Root, elsewhere);
        Directory.CreateDirectory(DataFolder.Root);
        string claim = DataFolder.PathOf(".lock");
        if (isUsed) File.WriteAllText(claim, "");
        Stamp(2);
        Assert.False(Saves.SaveGame());
        Assert.StartsWith("存档失败：找不到数据文件夹", LastTip);
        Preferences.SetInt("anything", 1);
        Assert.False(Preferences.FlushNow());
        Assert.Equal(isUsed ? [claim] : [], Directory.GetFileSystemEntries(DataFolder.Root));

        Directory.Delete(DataFolder.Root, recursive: true);
        Directory.Move(elsewhere, DataFolder.Root);
        Save();
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    /// <summary>Players would believe that all their worlds are lost. A link to itself fails as a dead network drive does.</summary>
    [Fact]
    public void AnArchiveThatCannotBeReadDoesNotPassForAnEmptyOne()
    {
        if (OperatingSystem.IsWindows()) return;
        Directory.Delete(worldFolderPath, recursive: true);
        File.CreateSymbolicLink(worldFolderPath, worldFolderPath);
        Assert.Contains(worldFolderPath, Assert.Throws<StartException>(() => Relaunch()).Message);
    }

    /// <summary>A network drive locks no other file, and .NET does not say so.</summary>
    [Fact]
    public void TheLockIsOpenForWriting()
    {
        if (!OperatingSystem.IsLinux()) return;
        string handle = Directory.GetFiles("/proc/self/fd")
            .Single(file => new FileInfo(file).LinkTarget == DataFolder.PathOf(".lock"));
        Assert.Matches(@"flags:\s\d*2\n", File.ReadAllText(handle.Replace("/fd/", "/fdinfo/")));
    }

    [Fact]
    public void ADeletedLockIsTakenAgain()
    {
        if (OperatingSystem.IsWindows()) return;
        string claim = DataFolder.PathOf(".lock");
        File.Delete(claim);
        Save();
        Assert.True(Saves.LastSaveSucceeded);
        Assert.Throws<IOException>(() => OpenForNobodyElse(claim));
    }

    [Fact]
    public void WhoeverFindsNoLockAndTakesItHasTheFolderToHimself()
    {
        if (OperatingSystem.IsWindows()) return;
        string claim = DataFolder.PathOf(".lock");
        File.Delete(claim);
        File.WriteAllText(claim, "");
        using (OpenForNobodyElse(claim)) Assert.False(Saves.SaveGame());

        Save();
        Assert.True(Saves.LastSaveSucceeded);
        Assert.Throws<IOException>(() => OpenForNobodyElse(claim));
    }

    /// <summary>The lock has gone with the connection to the drive, and no second copy of the game may find it free.</summary>
    [Fact]
    public void ADriveThatWasMountedAgainIsLockedAgain()
    {
        if (OperatingSystem.IsWindows()) return;
        string claim = DataFolder.PathOf(".lock"), before = DataFolder.Root + "-before";
        var time = File.GetLastWriteTimeUtc(claim);
        Directory.Move(DataFolder.Root, before);
        Directory.CreateDirectory(DataFolder.Root);
        File.WriteAllText(claim, "");
        File.SetLastWriteTimeUtc(claim, time);
        Directory.Move(Path.Combine(before, "Archives"), archivePath);
        Directory.Delete(before, recursive: true);
        Save();
        Assert.True(Saves.LastSaveSucceeded);
        Assert.Throws<IOException>(() => OpenForNobodyElse(claim));
    }

    /// <summary>A cloud folder brings the smallest file first.</summary>
    [Fact]
    public void APlayedWorldOfWhichOnlyTheRecordHasArrivedIsNotGeneratedAnew()
    {
        string onItsWay = DataFolder.PathOf("on its way");
        Directory.Move(Home, onItsWay);
        Directory.CreateDirectory(Home);
        File.Move(Path.Combine(onItsWay, worldSavName), Path.Combine(Home, worldSavName));
        Relaunch();
        QuickStart.EnterWorld(WorldName);
        FramesUntil(() => LastTip?.StartsWith("无法进入世界：block.sav") == true);
        Assert.Single(Directory.GetFiles(Home));

        foreach (string file in Directory.GetFiles(onItsWay)) File.Move(file, Path.Combine(Home, Path.GetFileName(file)));
        Reenter();
        Assert.Equal((1, 1), Versions);
    }

    static void AssertSameFiles(string expected, string actual) => Assert.All(Directory.GetFiles(expected), file =>
        Assert.Equal(File.ReadAllBytes(file), File.ReadAllBytes(Path.Combine(actual, Path.GetFileName(file)))));

    static void AddOwnThings() => Array.ForEach(OwnThings, name => SafeFile.Write(Path.Combine(Home, name), name));

    static void AssertOwnThingsStand() =>
        Assert.All(OwnThings, name => Assert.Equal(name, File.ReadAllText(Path.Combine(Home, name))));

    /// <summary>Leaves the archive as it is at one moment of the next save.</summary>
    void CrashWhen(Func<string, bool> hasFlushed)
    {
        string left = DataFolder.PathOf("left");
        ArchiveFolder.Flushed += folder =>
        {
            if (!Directory.Exists(left) && hasFlushed(folder)) Copy(archivePath, left);
        };
        Save();
        Directory.Delete(archivePath, recursive: true);
        Directory.Move(left, archivePath);
    }
}
