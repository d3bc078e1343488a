using Engine.Entities;
using ThornveilPlayerComponent;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil.Tests;

/// <summary>Each file of one save in turn is damaged; the world is entered and saved, and the files are compared.</summary>
public sealed class DamagedSaveTests : WorldFixture
{
    /// <summary>Lists without a count: cut between two records they look sound.</summary>
    static readonly string[] MayBeEmpty = [creatureSavName, itemSavName, fixSavName, taskSavName];

    /// <summary>What the cells and the other files give back in full.</summary>
    static readonly string[] WorkedOut = [rootSavName, extraILSavName, birthPosSavName, resurrectionPosSavName];

    readonly Dictionary<string, byte[]> sound;

    static string Blocks => Path.Combine(ArchiveFolder.OfWorld(WorldName), blockSavName);

    public DamagedSaveTests() : base(height: 128, width: 96)
    {
        int j = 10;
        foreach (int count in (int[])[5, 6])
        {
            var contents = new TileChestData();
            contents.AddItem(Brick, count, index: 0);
            Footprint.For(Grid[120, j += 2], TileWorld.Cabinet).Write();
            Tiles.SetTileExtraData(120, j, contents.InCode());
        }
        Bag.SetItem(34, ItemProxy.CreateItem(Brick, 99));
        Entities.Get<PlayerInfomationComponent>(Player).hpMax = 777;
        Frames(3);
        Units.CreateLocalItem(new(5, 110), UnitManager.GetDropItemInfo(Brick, 17));
        Units.MarkMapEntityPersistent(Units.CreateLocalCreature(new(9, 110), default, kind: 0));
        World.GetSystem<SimulationGroup>().Enabled = false;
        World.GetSystem<ThornveilLoadSystem>().onCompleted += () => World.GetSystem<SimulationGroup>().Enabled = false;
        Save();

        // Once through a load, which puts the units in the order that all later saves have.
        Assert.True(Enter());
        Save();
        Assert.False(Directory.Exists(SaveDamage.Folder));
        sound = ReadArchive();
    }

    [Theory]
    [InlineData("missing")]
    [InlineData("empty")]
    [InlineData("halved")]
    [InlineData("zeros")]
    [InlineData("ones")]
    [InlineData("lengthened")]
    [InlineData("unreadable")]
    public void OneDamagedFileCostsNothingThatTheOthersHeld(string damage) => Assert.All(sound.Keys, path =>
    {
        string name = Path.GetFileName(path);
        byte[]? spoilt = Spoil(sound[path], damage);
        PutBack(path, spoilt);
        bool hasEntered;
        using (damage == "unreadable" ? File.Open(path, FileMode.Open, FileAccess.Read, FileShare.None) : null)
            hasEntered = Enter();

        Assert.Equal(name != blockSavName || damage == "lengthened", hasEntered);
        if (hasEntered) Save();
        Assert.True(Saves.LastSaveSucceeded);
        var now = ReadArchive();
        foreach (var (other, bytes) in sound.Where(file => file.Key != path || (hasEntered && WorkedOut.Contains(name))))
            if (!DependsOn(Path.GetFileName(other), name))
                Assert.True(Lasting(other, bytes).SequenceEqual(Lasting(other, now[other])), $"{other} has changed");

        if (!hasEntered) Assert.Equal(spoilt, now.GetValueOrDefault(path));
        else if (IsNoticeable(name, damage, spoilt, sound[path])) AssertKept(path, spoilt);

        World.GetSystem<SimulationGroup>().Enabled = hasEntered;
        Frames(5);
    });

    /// <summary>The few cells that changed during the last save lie in a file of their own, which is sound.</summary>
    [Fact]
    public void AWipedWorldIsRefusedThoughSomeOfItsCellsAreKnown()
    {
        var wiped = new byte[Grid.Count * BLOCK_EACH_BYTE_COUNT];
        PutBack(Blocks, wiped);
        var dug = new EffectiveCell(5, new(TileTypeConst.Stone, 0, 0, 0, 0, 0), IsRoot: false, Shape: 0, ExtraData: null);
        File.WriteAllBytes(Path.Combine(ArchiveFolder.OfWorld(WorldName), fixSavName), FixFiles.EncodeCells([dug]));

        Assert.False(Enter());
        Assert.Equal(wiped, File.ReadAllBytes(Blocks));
    }

    /// <summary>A read ends before a bad sector as if the file did. The rest would be air, and soon saved as that.</summary>
    [Fact]
    public void CellsThatCannotBeReadToTheEndAreNotTakenForAir()
    {
        if (OperatingSystem.IsWindows()) return;
        PutBack(Blocks, sound[Blocks]);
        World.GetSystem<ThornveilLoadSystem>().onProgressChange += _ =>
        {
            using var file = File.Open(Blocks, FileMode.Open, FileAccess.Write, FileShare.ReadWrite);
            file.SetLength(sound[Blocks].Length / 2);
        };
        Assert.False(Enter());
    }

    [Fact]
    public void TilesOfANewerVersionAreKeptInOneCopyAndLeaveEmptyCells()
    {
        byte[] newer = [.. sound[Blocks]];
        var cabinet = Footprint.Of(Grid[120, 12]).Cells.ToList();
        foreach (var cell in cabinet)
            new BlockRecord(30000, 1, WallTypeConst.Wood, 0, 0, 0).Write(newer.AsSpan(cell.Index * BLOCK_EACH_BYTE_COUNT));
        PutBack(Blocks, newer);

        for (int visit = 0; visit < 3; visit++)
        {
            Assert.True(Enter());
            Assert.All(cabinet, cell => Assert.Equal((true, false, WallTypeConst.Wood), Describe(Grid[cell.I, cell.J])));
            Save();
        }
        AssertKept(Blocks, newer);

        static (bool, bool, short) Describe(Cell cell) => (cell.IsEmpty, cell.MustBeDug, cell.WallType);
    }

    [Fact]
    public void AFlippedSignInTheRecordKeepsTheWorldAndItsClock()
    {
        string path = Path.Combine(ArchiveFolder.OfWorld(WorldName), worldSavName);
        PutBack(path, WorldFiles.EncodeInfo(new() { seed = 7, worldTime = -4000 }));

        Assert.True(Enter());
        Assert.Equal(4000, World.GetSystem<WorldTimeSystem>().PlayWorldTime);
        Assert.Equal(TileWorld.Cabinet, Grid[120, 12].TileId);
    }

    [Fact]
    public void ALostGroundLineIsFoundInTheCells()
    {
        ushort[] rows = [.. TileManager.groundHeightArray];
        PutBack(Path.Combine(ArchiveFolder.OfWorld(WorldName), groundHeightSavName), null);

        Assert.True(Enter());
        Assert.All(rows.Zip(TileManager.groundHeightArray), pair => Assert.InRange(pair.Second - pair.First, -3, 3));
    }

    [Fact]
    public void ACharacterWithoutHisRecordComesBackWithHisBag()
    {
        PutBack(sound.Keys.Single(path => path.EndsWith(playerSavName)), null);
        Reenter();

        Assert.Single(Directory.GetDirectories(playerFolderPath));
        Assert.Equal(99, Bag.Items[34].ItemCount);
        Assert.Contains(playerSavName, Views.GetActiveView<PanelAlert>()!.Args.Content);
    }

    static byte[]? Spoil(byte[] bytes, string damage) => damage switch
    {
        "missing" => null,
        "empty" => [],
        "halved" => bytes[..(bytes.Length / 2)],
        "zeros" => new byte[bytes.Length],
        "ones" => [.. bytes.Select(_ => byte.MaxValue)],
        "lengthened" => [.. bytes, .. Enumerable.Range(1, 601).Select(k => (byte)(k * 37))],
        _ => bytes,
    };

    /// <summary>The index tells of the bytes that are gone.</summary>
    static bool DependsOn(string name, string damaged) => (name, damaged) is (extraILSavName, extraSavName);

    /// <summary>Leaves out the time of the save, the time played until it, and how often the weather was loaded.</summary>
    static byte[] Lasting(string path, byte[] bytes) => Path.GetFileName(path) switch
    {
        worldSavName => bytes[..^4],
        weatherSavName => bytes[24..],
        playerSavName => [.. bytes[..^64], .. bytes[^56..]],
        _ => bytes,
    };

    static bool IsNoticeable(string name, string damage, byte[]? spoilt, byte[] whole) => damage switch
    {
        "unreadable" => true,
        "missing" => name is not (weatherSavName or playerMadeSavName),
        _ when whole.SequenceEqual(spoilt!) => false,
        "empty" or "halved" => !MayBeEmpty.Contains(name),
        "zeros" => name is not (miniMapSavName or shapeSavName),
        _ => true,
    };

    static void AssertKept(string path, byte[]? spoilt)
    {
        string copy = path.Replace(archivePath, Directory.GetDirectories(SaveDamage.Folder).Single());
        Assert.Equal(spoilt, ArchiveFile.Read(copy) ?? ArchiveFile.Read(copy + ".bad"));
    }

    static Dictionary<string, byte[]> ReadArchive() =>
        Directory.GetFiles(archivePath, "*.sav", SearchOption.AllDirectories).ToDictionary(path => path, File.ReadAllBytes);

    /// <summary>The sound save, but for this one file.</summary>
    void PutBack(string path, byte[]? bytes)
    {
        if (Directory.Exists(SaveDamage.Folder)) Directory.Delete(SaveDamage.Folder, recursive: true);
        foreach (var (other, whole) in sound) File.WriteAllBytes(other, whole);
        if (bytes is null) File.Delete(path);
        else File.WriteAllBytes(path, bytes);
    }

    /// <summary>Without the loading view, which would only wait. The rules stand still afterwards.</summary>
    bool Enter()
    {
        Bag.SetItem(34, ItemProxy.CreateEmptyItem());
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, ThornveilLoadSystem.LoadWorldSav(WorldName));
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_BEGIN);
        FramesUntil(() => WorldCtrl.Instance.IsWorldReady || MainManager.Instance is null);
        FramesUntil(() => MainManager.Instance is not null);
        return WorldCtrl.Instance.IsWorldReady;
    }
}
