using Engine.Storage;
using Thornveil.Network;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil.Tests;

public class SaveFailureTests : SavedVersionsFixture
{
    [Fact]
    public void NamesThatWouldLeaveTheirFolderAreRefused()
    {
        string[] before = AllFiles();
        string[] names = ["..", ".", "../Player", "a/b", "a\\b", "/tmp/x", " ", "", "a\0", new('界', 100)];
        foreach (string name in names)
        {
            Assert.False(ThornveilSaveSystem.SaveWorldSav(name, default), name);
            Assert.False(ThornveilLoadSystem.IsWorldSaveComplete(name), name);
            WorldCtrl.Instance.WorldInfo = new() { worldName = name };
            Assert.False(Saves.SaveGame(), name);
        }
        Assert.Equal(before, AllFiles());
    }

    [Fact]
    public void ANewWorldGetsOnlyANameThatEverySystemCanStore()
    {
        Assert.All(["Home", "CONAN", "a..b", "家 2"], name => Assert.True(ThornveilSaveSystem.SaveWorldSav(name, default)));
        Assert.All(["HOME", "CON", "nul.txt", "Com1", "a:b", "a?", "a.", "家...", "a "], name =>
            Assert.False(ArchiveFolder.CanNameNewWorld(name) || ThornveilSaveSystem.SaveWorldSav(name, default)));
    }

    /// <summary>After a power cut a folder may list what it listed when it was last flushed, and nothing later.</summary>
    [Fact]
    public void EachStepOfASaveIsOnTheDiskBeforeTheNextBegins()
    {
        string decided = Path.Combine(archivePath, "Saved");
        var events = new List<string>();
        ArchiveFolder.Flushed += folder =>
        {
            string[] listed = [.. Directory.GetFileSystemEntries(folder)];
            string? step = folder switch
            {
                _ when folder.EndsWith(Path.Combine("Saving", "World", WorldName)) => "new files",
                _ when folder == archivePath && listed.Contains(decided) && !events.Contains("decision") => "decision",
                _ when folder == Home && Directory.Exists(BackUp) => "world in place",
                _ when folder == backUpFolderPath && !listed.Contains(BackUp) && Directory.Exists(decided) => "backup gone",
                _ when folder == Role && Directory.Exists(decided) => "character in place",
                _ => null,
            };
            if (step is not null) events.Add(step);
        };
        Save();

        Assert.Equal(["new files", "decision", "world in place", "backup gone", "character in place"], events.Distinct());
    }

    [Fact]
    public void ReadOnlyFilesAreSavedOverAndTheirBackUpIsNotReadOnly()
    {
        foreach (var file in new DirectoryInfo(archivePath).GetFiles("*", SearchOption.AllDirectories)) file.IsReadOnly = true;
        bool isBlocked = true;
        ArchiveFolder.Flushed += folder =>
        {
            if (isBlocked && folder == Home) throw new IOException();
        };
        Save();
        Assert.DoesNotContain(new DirectoryInfo(BackUp).GetFiles(), file => file.IsReadOnly);

        isBlocked = false;
        Stamp(2);
        Save();
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    [Fact]
    public void ABackUpThatFailsHalfWayIsTakenOffTheDisk()
    {
        using (OpenForNobodyElse(Path.Combine(Home, itemSavName))) Save();

        Assert.False(Saves.LastSaveSucceeded);
        Assert.DoesNotContain(AllFiles(), file => file.Contains("Saving"));
    }

    [Theory]
    [InlineData("undecided", 1)]
    [InlineData("decided", 2)]
    [InlineData("half the world in place", 2)]
    [InlineData("half the world in place, by an earlier version", 1)]
    [InlineData("half the world in place, and lost with the game", 1)]
    [InlineData("half the backup deleted", 2)]
    [InlineData("half the character in place", 2)]
    [InlineData("undecided", 1, true)]
    [InlineData("decided", 2, true)]
    [InlineData("half the world in place", 2, true)]
    [InlineData("the world copied to another drive", 2, true)]
    public void ASaveInterruptedAtAnyStepGivesOneVersionOfBoth(string step, int expected, bool isOnAnotherDrive = false)
    {
        // The state of version 1, and beside it all files of version 2.
        string old = DataFolder.PathOf("old"), pending = Path.Combine(archivePath, step == "undecided" ? "Saving" : "Saved");
        Copy(archivePath, old);
        Stamp(2);
        Save();
        Directory.Move(archivePath, DataFolder.PathOf("new"));
        Directory.Move(old, archivePath);
        Directory.Move(DataFolder.PathOf("new"), pending);
        Directory.Delete(Path.Combine(pending, "Account"), recursive: true);

        Copy(Home, BackUp);
        string[] fresh = Directory.GetFiles(Path.Combine(pending, "World", WorldName));
        string? missing = step switch
        {
            "half the world in place" => blockSavName,
            "half the world in place, by an earlier version" or "half the world in place, and lost with the game" => worldSavName,
            _ => null,
        };
        if (step is not ("undecided" or "decided"))
        {
            foreach (string file in fresh.Where(file => Path.GetFileName(file) != missing))
                File.Move(file, Path.Combine(Home, Path.GetFileName(file)), overwrite: true);
        }
        if (step == "half the world in place, and lost with the game") Directory.Delete(Home, recursive: true);
        if (step == "half the backup deleted") File.Delete(Path.Combine(BackUp, weatherSavName));
        if (step == "the world copied to another drive") Copy(Home, Path.Combine(pending, "World", WorldName));
        if (step is "half the character in place" or "the world copied to another drive") Directory.Delete(BackUp, recursive: true);
        if (step == "half the character in place")
            File.Move(Path.Combine(pending, "Player", Path.GetFileName(Role), playerSavName),
                Path.Combine(Role, playerSavName), true);

        using var drive = isOnAnotherDrive ? new AnotherDrive(worldFolderPath) : null;
        Reenter();
        Assert.Equal((expected, expected), Versions);
        Assert.False(Directory.Exists(BackUp));
        Assert.Equal(isOnAnotherDrive, new DirectoryInfo(worldFolderPath).LinkTarget is not null);
    }

    /// <summary>Nothing more can be written there, and nothing has to be.</summary>
    [Fact]
    public void AWorldThatHasArrivedIsEnteredThoughTheGameDiedBeforeTheSaveEnded()
    {
        Directory.CreateDirectory(Path.Combine(archivePath, "Saved", "World", WorldName));
        File.WriteAllText(Path.Combine(Home, ".saving"), "a file where a folder is needed");
        Reenter();
        Assert.Equal((1, 1), Versions);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyAWholeBackUpReplacesAWorld(bool isWhole)
    {
        Copy(Home, BackUp);
        File.Delete(Path.Combine(isWhole ? Home : BackUp, blockSavName));

        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.False(Directory.Exists(BackUp));
    }

    /// <summary>
    /// Earlier versions deleted a world before they put its backup back. If that failed and they were killed later, half a
    /// save was left in it. Now a world can only be lost when the game dies too, as when a disk is repaired.
    /// </summary>
    [Theory]
    [InlineData("BackUp", "some files are gone")]
    [InlineData("BackUp", "all is gone")]
    [InlineData("BackUp", "some files are of another save")]
    [InlineData("Saving/BackUp", "some files are gone")]
    [InlineData("Saving/BackUp", "all is gone")]
    public void AWorldComesBackFromItsOnlyWholeCopy(string place, string damage)
    {
        string note = Path.Combine(Home, "笔记.txt"), item = Path.Combine(Home, itemSavName);
        byte[] items = File.ReadAllBytes(item);
        File.WriteAllText(note, "mine");
        Copy(Home, Path.Combine(archivePath, place, WorldName));
        Copy(Home, Path.Combine(archivePath, "Saving", "World", WorldName));
        if (damage == "all is gone") Directory.Delete(Home, recursive: true);
        else if (damage == "some files are gone") Array.ForEach([note, item], File.Delete);
        else File.WriteAllText(item, "another save");

        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.Equal(items, File.ReadAllBytes(item));
        Assert.Equal("mine", File.ReadAllText(note));
        Assert.Equal(damage == "some files are of another save", Directory.Exists(SaveDamage.Folder));
        Assert.Empty(Directory.GetDirectories(backUpFolderPath));
    }

    [Theory]
    [InlineData("copying")]
    [InlineData("writing")]
    [InlineData("moving")]
    public void AFailedSaveSaysSoAndTheOneBeforeItStays(string failsAt)
    {
        Stamp(2);
        if (failsAt == "writing") Block();
        using var open = failsAt == "copying" ? OpenForNobodyElse(Path.Combine(Home, itemSavName)) : null;
        ArchiveFolder.Flushed += folder =>
        {
            if (failsAt == "moving" && folder == Home) throw new IOException("full", OperatingSystem.IsWindows() ? 112 : 28);
        };
        Assert.True(Saves.SaveGame());
        FramesUntil(() => !Saves.IsSaving);

        Assert.False(Saves.LastSaveSucceeded);
        Assert.StartsWith(failsAt == "moving" ? "存档失败：磁盘已满" : "存档失败，", LastTip);
        Assert.Equal(failsAt == "moving", Directory.Exists(BackUp));
        open?.Dispose();
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.False(Directory.Exists(BackUp));
    }

    [Fact]
    public void AFolderInTheWayOfAFileIsPutAside()
    {
        string[] files = [Path.Combine(Home, itemSavName), Path.Combine(Role, playerSavName)];
        foreach (string file in files)
        {
            File.Delete(file);
            SafeFile.Write(Path.Combine(file, "note.txt"), "mine");
        }
        Stamp(2);
        Save();

        Assert.All(files, file => Assert.Equal("mine", File.ReadAllText(Path.Combine(file + ".damaged", "note.txt"))));
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    [Fact]
    public void TheSaveAfterAFailedOneWorksAndLeavesNothingBehind()
    {
        Block();
        Save();
        File.Delete(Path.Combine(archivePath, "Saving"));
        Stamp(2);
        Save();

        Assert.Equal(["BackUp", "Player", "World"], ArchiveFolder.NamesIn(archivePath).Except(["Account"]).Order());
        Assert.Empty(ArchiveFolder.NamesIn(backUpFolderPath));
        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void QuittingWaitsForTheSaveAndAsksWhenItFails(bool succeeds)
    {
        Stamp(2);
        Assert.True(Saves.SaveGame());
        if (!succeeds) Block("Saved");
        Main.Instance!.QuitGame();
        Seconds(1);

        Assert.Equal(succeeds, Engine.Hosting.App.WantsToQuit);
        Assert.Equal(succeeds, Facade.Instance.ViewCore.GetActiveView<PanelAlert>() is null);
        Reenter();
        Assert.Equal(succeeds ? (2, 2) : (1, 1), Versions);
    }

    [Fact]
    public void ASaveThatIsUnderWayBringsNothingBackThatTheDeveloperDeletes()
    {
        Views.ShowView<RenderFeatureCtrl>();
        Seconds(1);
        var switches = Views.GetActiveView<RenderFeatureCtrl>()!;
        switches.OnClickEvent(switches.skin.FindDeep("[CLK]DeleteSave")!);
        Seconds(1);
        Assert.True(Saves.SaveGame());
        Views.GetActiveView<PanelAlert>()!.Args.CallBack!(null, isOk: true, null);
        FramesUntil(() => !Saves.IsSaving);

        Assert.True(Saves.LastSaveSucceeded);
        Assert.Empty(MapInfo.ReadAll());
        Assert.Empty(RoleInfo.ReadAll());
    }

    [Theory]
    [InlineData(OnlineMapBootstrapMode.ClientLoad, WorldName)]
    [InlineData(OnlineMapBootstrapMode.HostLoad, "")]
    public void AWorldFromAHostOrWithoutANameIsNotSavedButItsCharacterIs(OnlineMapBootstrapMode mode, string name)
    {
        MultiplayerWorldEnterHelper.CurrentMapBootstrapMode = mode;
        WorldCtrl.Instance.WorldInfo = new() { worldName = name, seed = 7 };
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_BEGIN);
        FramesUntil(() => WorldCtrl.Instance.IsWorldReady);
        Stamp(2);
        Save();

        Reenter();
        Assert.Equal((1, 2), Versions);
    }

    [Theory]
    [InlineData(128, 256)]
    [InlineData(64, 256)]
    public void AWorldOfAnotherSizeIsRefusedAndLeftAlone(short height, short width)
    {
        Relaunch(new(height, width));
        QuickStart.EnterWorld(WorldName);
        Seconds(2);

        Assert.Contains(Complaints, line => line.Contains("不一致"));
        Assert.Equal((false, false), (WorldCtrl.Instance.IsWorldReady, WorldEntryWarmupGate.Active));
        Assert.False(Saves.SaveGame());
        Reenter();
        Assert.Equal((1, 1), Versions);
    }

    [Fact]
    public void ShortFilesAreReadAsFarAsTheyGoAndKeptAside()
    {
        string[] cut =
        [
            .. new[] { worldSavName, extraILSavName, birthPosSavName, groundHeightSavName }
                .Select(name => Path.Combine(Home, name)),
            .. new[] { playerSavName, magicSavName }.Select(name => Path.Combine(Role, name)),
        ];
        foreach (string file in cut.Append(Path.Combine(Home, weatherSavName)))
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..(int)Math.Min(9, new FileInfo(file).Length - 1)]);

        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.Contains(SaveDamage.Folder, Views.GetActiveView<PanelAlert>()!.Args.Content);
        Save();
        string kept = Directory.GetDirectories(SaveDamage.Folder).Single();
        Assert.All(cut, file => Assert.InRange(new FileInfo(file.Replace(archivePath, kept)).Length, 1, 9));
        Assert.Contains(Path.Combine(Home, weatherSavName + ".bad"), AllFiles());
    }
}
