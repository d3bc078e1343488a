using System.IO.Compression;
using Engine.Storage;
using Thornveil.Network;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil.Tests;

/// <summary>
/// Each test begins in a small world that has been saved once, with version 1 written into a wall and into the bag.
/// </summary>
public class SaveFailureTests : WorldFixture
{
    const int Bricks = 110000;

    public SaveFailureTests() : base(height: 128, width: 128)
    {
        Stamp(1);
        Save();
    }

    static string Home => ArchiveFolder.OfWorld(WorldName);
    static string BackUp => Path.Combine(backUpFolderPath, WorldName);
    static string Role => Directory.GetDirectories(playerFolderPath).Single();

    (int World, int Character) Versions => (Grid[0, 0].WallType, ItemProxy.Instance.Items[34].ItemCount);

    [Fact]
    public void NamesThatWouldLeaveTheirFolderAreRefused()
    {
        string[] before = AllFiles();
        foreach (string name in (string[])["..", ".", "../Player", "a/b", "a\\b", "/tmp/x", " ", "a\0", new('界', 100)])
        {
            Assert.False(ThornveilSaveSystem.SaveWorldSav(name, default), name);
            Assert.False(ThornveilLoadSystem.IsWorldSaveComplete(name), name);
            WorldCtrl.Instance.WorldInfo = new() { worldName = name };
            Assert.False(Saves.SaveGame(), name);
        }
        Assert.Equal(before, AllFiles());
    }

    [Theory]
    [InlineData("undecided", 1)]
    [InlineData("decided", 2)]
    [InlineData("old world set aside", 2)]
    [InlineData("world in place", 2)]
    [InlineData("half the character in place", 2)]
    public void ASaveInterruptedAtAnyStepGivesOneVersionOfBoth(string step, int expected)
    {
        // The state of version 1, and beside it all files of version 2.
        string old = DataFolder.PathOf("old"), pending = Path.Combine(archivePath, step == "undecided" ? "Saving" : "Saved");
        Copy(archivePath, old);
        Stamp(2);
        Save();
        Directory.Move(archivePath, DataFolder.PathOf("new"));
        Directory.Move(old, archivePath);
        Directory.Move(DataFolder.PathOf("new"), pending);

        if (step is not ("undecided" or "decided")) ArchiveFolder.Rename(Home, BackUp);
        if (step is "world in place" or "half the character in place")
        {
            Directory.Delete(BackUp, recursive: true);
            Directory.Move(Path.Combine(pending, "World", WorldName), Home);
        }
        if (step == "half the character in place")
            File.Move(Path.Combine(pending, "Player", Path.GetFileName(Role), playerSavName),
                Path.Combine(Role, playerSavName), true);

        Reenter();
        Assert.Equal((expected, expected), Versions);
        Assert.False(Directory.Exists(BackUp));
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

    [Fact]
    public void AFailedSaveSaysSoKeepsTheOldOneAndStopsAChangeOfWorld()
    {
        Stamp(2);
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        Directory.CreateDirectory(Path.Combine(archivePath, "Saving", "World", WorldName, itemSavName));
        Seconds(2);

        Assert.Equal((false, false), (Saves.IsSaving, Saves.LastSaveSucceeded));
        Assert.Contains(Complaints, line => line.Contains("存档失败"));
        Assert.Null(Facade.Instance.ViewCore.GetActiveView<PanelChangeWorldLoading>());
        Assert.Equal((2, 2), Versions);

        Reenter();
        Assert.Equal((1, 1), Versions);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void QuittingWaitsForTheSaveAndAsksWhenItFails(bool succeeds)
    {
        Stamp(2);
        Assert.True(Saves.SaveGame());
        if (!succeeds) Directory.CreateDirectory(Path.Combine(archivePath, "Saving", "World", WorldName, itemSavName));
        Main.Instance!.QuitGame();
        Seconds(1);

        Assert.Equal(succeeds, Engine.Hosting.App.WantsToQuit);
        Assert.Equal(succeeds, Facade.Instance.ViewCore.GetActiveView<PanelAlert>() is null);
        Reenter();
        Assert.Equal(succeeds ? (2, 2) : (1, 1), Versions);
    }

    [Fact]
    public void AHostsWorldIsNotSavedEvenAfterTheRoomIsLost()
    {
        MultiplayerWorldEnterHelper.CurrentMapBootstrapMode = OnlineMapBootstrapMode.ClientLoad;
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
            .. new[] { worldSavName, blockSavName, extraILSavName, birthPosSavName, groundHeightSavName }
                .Select(name => Path.Combine(Home, name)),
            .. new[] { playerSavName, magicSavName }.Select(name => Path.Combine(Role, name)),
        ];
        foreach (string file in cut.Append(Path.Combine(Home, weatherSavName)))
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..(int)Math.Min(9, new FileInfo(file).Length - 1)]);

        Reenter();
        Assert.Equal((1, 1), Versions);
        Save();
        Assert.All(cut, file => Assert.Single(AllFiles(), kept => kept.StartsWith(file + ".damaged")));
        Assert.Contains(Path.Combine(Home, weatherSavName + ".bad"), AllFiles());
    }

    [Fact]
    public void AnImportReplacesTheArchiveOnlyByASoundOne()
    {
        using var packed = new MemoryStream();
        packed.Write(ArchiveTransfer.Pack());
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Update, leaveOpen: true)) zip.CreateEntry("../escaped.txt");
        byte[] sound = packed.ToArray(), spoilt = [.. sound];
        spoilt.AsSpan(sound.Length / 3, 200).Fill(0x55);
        Stamp(2);
        Save();

        Relaunch();
        Assert.All([spoilt, sound[..^100], []], (byte[] zip) => Assert.False(ArchiveTransfer.TryImport(zip)));
        Reenter();
        Assert.Equal((2, 2), Versions);

        Relaunch();
        Assert.True(ArchiveTransfer.TryImport(sound));
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.DoesNotContain(AllFiles(), file => file.Contains("escaped"));
    }

    [Theory]
    [InlineData("", null)]
    [InlineData("http://saves.example", null)]
    [InlineData("https://saves.example/", "https://saves.example/upload.php")]
    public void SavesAreSentOnlyToASecureAddressThatWasSet(string setting, string? expected)
    {
        var (server, usual) = (new Recorder(), HttpUtil.Client);
        HttpUtil.Client = new(server);
        Preferences.SetString(nameof(AppData.gmUrl), setting);
        ArchiveTransfer.UpLoadSave();
        HttpUtil.Client = usual;
        Assert.Equal(expected, server.Asked);
    }

    void Stamp(short version)
    {
        Grid[0, 0].WriteWall(version);
        ItemProxy.Instance.SetItem(34, ItemProxy.CreateItem(Bricks, version));
    }

    static string[] AllFiles() => [.. Directory.GetFiles(DataFolder.Root, "*", SearchOption.AllDirectories).Order()];

    static void Copy(string from, string to)
    {
        foreach (string file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
            SafeFile.Write(Path.Combine(to, Path.GetRelativePath(from, file)), File.ReadAllBytes(file));
    }

    sealed class Recorder : HttpMessageHandler
    {
        public string? Asked { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            Asked = request.RequestUri!.ToString();
            return Task.FromResult(new HttpResponseMessage());
        }
    }
}
