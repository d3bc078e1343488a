using Engine.Storage;
using SkiaSharp;
using Thornveil.MapEditor;
using static Thornveil.Tests.SampleMaps;

namespace Thornveil.Tests;

public class MapRepositoryTests : RunningApp
{
    [Theory]
    [InlineData("小岛")]
    [InlineData("renamed")]
    public void ASaveStoppedAfterAnyStepLeavesOneWorkEitherOldOrNew(string fileName)
    {
        var outcomes = new List<short>();
        for (int stepsDone = 0, stepCount = 1; stepsDone <= stepCount; stepsDone++)
        {
            var map = Empty();
            var before = new MapEditorRepository();
            before.Save(map);
            map.SetCell(0, 0, MudCell);
            map.Manifest.packageFileName = fileName;

            var steps = before.PlanSave(map).Steps;
            stepCount = steps.Length;
            foreach (var step in steps.Take(stepsDone)) step();

            var after = new MapEditorRepository();
            string guid = Assert.Single(after.ListWorks()).workGuid;
            outcomes.Add(after.Load(guid).GetCell(0, 0).tileType);
            after.Delete(guid);
            Assert.Empty(Directory.GetFiles(after.PackagesRoot));
        }
        Assert.Equal([0, 0, 0, 0, 0, 1], outcomes);
    }

    [Fact]
    public void AnExportNamesThePackageThatItWroteEvenWhenTheNameWasTaken()
    {
        var works = new MapEditorRepository();
        string first = works.ExportNamedBytes(Empty()), second = works.ExportNamedBytes(Empty());
        Assert.NotEqual(first, second);
        Assert.True(File.Exists(first) && File.Exists(second));
    }

    [Fact]
    public void AWorkWhoseNameIsTooLongForAFileIsSavedAllTheSame()
    {
        var works = new MapEditorRepository();
        var map = Empty();
        map.Manifest.displayName = new('岛', 100);
        works.Save(map);
        Assert.Equal(map.Manifest.displayName, Assert.Single(works.ListWorks()).displayName);
    }

    [Fact]
    public void AWorkOfWhichOnlyTheBackupIsLeftComesBack()
    {
        string package = new MapEditorRepository().ExportNamedBytes(Empty());
        File.Move(package, package + ".bak");
        Assert.Equal([package], Directory.GetFiles(new MapEditorRepository().PackagesRoot));
    }

    [Fact]
    public void AFirstSaveThatWasHalfWrittenIsThrownAway()
    {
        string temporary = new MapEditorRepository().GetPackagePath("half") + ".tmp";
        File.WriteAllBytes(temporary, new Package(Furnished()).Zip()[..200]);
        Assert.Empty(Directory.GetFiles(new MapEditorRepository().PackagesRoot));
    }

    [Fact]
    public void ASaveThatFailsKeepsTheOldWork()
    {
        var works = new MapEditorRepository();
        var map = Furnished();
        works.Save(map);
        map.Markers[0].name = new string('x', 65536);

        Assert.Equal("字符串过长", Assert.Throws<InvalidDataException>(() => works.Save(map)).Message);
        Assert.Equal("门口", works.Load(map.Manifest.workGuid).Markers[0].name);
    }

    [Fact]
    public void APackageThatCannotBeOpenedDoesNotHideTheOthers()
    {
        var works = new MapEditorRepository();
        works.Save(Empty());
        using var locked = new FileStream(works.GetPackagePath("busy"), FileMode.Create, FileAccess.Write, FileShare.None);
        Assert.Single(works.ListWorks());
    }

    [Fact]
    public void WorksOfTheSameNameNeverReplaceEachOther()
    {
        var works = new MapEditorRepository();
        var map = Furnished();
        map.Manifest.displayName = " ../岛. . ";
        works.Save(map);
        works.Duplicate(map.Manifest.workGuid, "岛");
        var second = works.Duplicate(map.Manifest.workGuid, "岛");

        Assert.Equal(["岛 2", "岛", ".._岛"], works.ListWorks().Select(work => work.packageFileName));
        Assert.Equal(map.CloneCells(), works.Load(second.Manifest.workGuid).CloneCells());
    }

    [Fact]
    public void APackageThatWasCopiedByHandIsAWorkOfItsOwn()
    {
        var works = new MapEditorRepository();
        string path = works.ExportNamedBytes(Furnished());
        File.Copy(path, path.Replace(".bytes", " (2).bytes"));
        works.SeparateCopies();

        works.Delete(works.ListWorks()[0].workGuid);
        Assert.Equal("门口", works.Load(Assert.Single(works.ListWorks()).workGuid).Markers[0].name);
    }

    [Theory]
    [InlineData("")]
    [InlineData(".")]
    [InlineData("..")]
    [InlineData("a/b")]
    [InlineData(@"a\b")]
    public void AGuidCannotLeadOutOfItsFolder(string guid) =>
        Assert.StartsWith("非法作品 GUID", Assert.Throws<ArgumentException>(() => new MapEditorRepository().Delete(guid)).Message);

    [Fact]
    public void AnAutomaticSaveIsOfferedUntilTheWorkIsSaved()
    {
        var works = new MapEditorRepository();
        var map = Furnished();
        string guid = map.Manifest.workGuid;
        Assert.False(works.HasNewerAutosave(guid));

        works.SaveAutosave(map);
        Assert.True(works.HasNewerAutosave(guid));
        Assert.True(map.IsDirty);
        Assert.Equal(map.CloneCells(), works.LoadAutosave(guid).CloneCells());

        works.Save(map);
        Assert.False(works.HasNewerAutosave(guid));
    }

    /// <summary>Killed before or after the second of the two renamings that put a new one in the place of the old.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhatAKilledAutomaticSaveHasLeftDoesNotComeBackAfterALaterSave(bool isNewOneInPlace)
    {
        var map = Empty();
        string folder = DataFolder.PathOf($"MapEditor/Autosaves/{map.Manifest.workGuid}/autosave");
        var killed = new MapEditorRepository();
        killed.Save(map);
        killed.SaveAutosave(map);
        Directory.Move(folder, folder + ".bak");
        if (isNewOneInPlace) CopyFolder(folder + ".bak", folder);

        var works = new MapEditorRepository();
        var opened = works.LoadLatest(map.Manifest.workGuid);
        opened.SetCell(0, 0, MudCell);
        works.Save(opened);

        works = new();
        works.SeparateCopies();
        Assert.Equal(MudCell, works.LoadLatest(Assert.Single(works.ListLatest()).workGuid).GetCell(0, 0));
    }

    /// <summary>Two systems on one machine may disagree about the time by hours.</summary>
    [Fact]
    public void ASaveByHandIsNewerThanAnAutomaticSaveFromTheFuture()
    {
        var works = new MapEditorRepository();
        var map = Empty();
        works.SaveAutosave(map);
        string manifest = DataFolder.PathOf($"MapEditor/Autosaves/{map.Manifest.workGuid}/autosave/manifest.json");
        var later = map.Manifest with { modifiedUtcTicks = DateTime.UtcNow.AddDays(1).Ticks };
        File.WriteAllBytes(manifest, ManifestFile.Write(later));

        map.SetCell(0, 0, MudCell);
        works.Save(map);
        Assert.Equal(MudCell, works.LoadLatest(map.Manifest.workGuid).GetCell(0, 0));
    }

    [Theory]
    [InlineData("小岛", -1), InlineData("小岛", 1)]
    [InlineData("小岛 (2)", -1), InlineData("小岛 (2)", 1)]
    public void AFriendsPackageAndUnsavedWorkDoNotHideEachOtherWhateverHisClockSays(string fileName, int days)
    {
        var works = new MapEditorRepository();
        var map = Empty();
        works.Save(map);
        map.SetCell(0, 0, MudCell);
        works.SaveAutosave(map);

        CopyFromAFriend(works, map, fileName, DateTime.UtcNow.AddDays(days));
        works.SeparateCopies();
        AssertBothAreFound(works);
    }

    [Theory]
    [InlineData("小岛", false), InlineData("小岛", true)]
    [InlineData("小岛 (2)", false), InlineData("小岛 (2)", true)]
    public void AFriendsPackageThatComesWhileTheWorkIsOpenIsNeitherHiddenNorOverwritten(string fileName, bool isSavedByHand)
    {
        new MapEditorRepository().Save(Empty());
        var works = new MapEditorRepository();
        var map = works.LoadLatest(Assert.Single(works.ListLatest()).workGuid);
        CopyFromAFriend(works, map, fileName, DateTime.UtcNow);
        map.SetCell(0, 0, MudCell);
        works.SaveAutosave(map);
        if (isSavedByHand) works.Save(map);

        works.SeparateCopies();
        AssertBothAreFound(works);
    }

    [Fact]
    public void WorkOnAPackageFromTheFutureIsKeptByItsAutomaticSave()
    {
        var works = new MapEditorRepository();
        var package = new Package(Empty());
        package.Manifest["modifiedUtcTicks"] = DateTime.UtcNow.AddDays(1).Ticks;
        File.WriteAllBytes(works.GetPackagePath("小岛"), package.Zip());

        var map = works.LoadLatest(Assert.Single(works.ListLatest()).workGuid);
        map.SetCell(0, 0, MudCell);
        works.SaveAutosave(map);
        Assert.Equal(MudCell, works.LoadLatest(map.Manifest.workGuid).GetCell(0, 0));
    }

    [Fact]
    public void AThumbnailShowsALargeMapUpright()
    {
        var map = Empty(2560, 512);
        map.SetCell(4, 10, MudCell);
        using var picture = SKBitmap.Decode(MapThumbnailGenerator.GeneratePng(map));
        Assert.Equal((256, 128), (picture.Width, picture.Height));
        Assert.Equal(new SKColor(115, 129, 101), picture.GetPixel(1, 126));
    }

    [Fact]
    public void ACopyHasItsPictureAtOnce()
    {
        var works = new MapEditorRepository();
        var map = Empty();
        works.Save(map);
        string guid = works.Duplicate(map.Manifest.workGuid).Manifest.workGuid;
        Assert.True(File.Exists(works.GetThumbnailPath(guid)));
    }

    static void CopyFolder(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (string file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
    }

    /// <summary>The same work with a cell of its own at (2, 2).</summary>
    static void CopyFromAFriend(MapEditorRepository works, MapDocument map, string fileName, DateTime time)
    {
        var changed = Empty();
        changed.SetCell(2, 2, MudCell);
        var package = new Package(changed);
        package.Manifest["workGuid"] = map.Manifest.workGuid;
        package.Manifest["modifiedUtcTicks"] = time.Ticks;
        File.WriteAllBytes(works.GetPackagePath(fileName), package.Zip());
    }

    static void AssertBothAreFound(MapEditorRepository works)
    {
        var found = works.ListLatest().Select(work => works.LoadLatest(work.workGuid)).ToList();
        Assert.Equal(2, found.Count);
        Assert.Contains(found, work => work.GetCell(0, 0) == MudCell);
        Assert.Contains(found, work => work.GetCell(2, 2) == MudCell);
    }
}
