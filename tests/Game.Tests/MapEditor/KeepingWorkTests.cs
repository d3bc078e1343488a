using System.Runtime.CompilerServices;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Storage;
using Thornveil.MapEditor;

namespace Thornveil.Tests;

public class KeepingWorkTests : EditorFixture
{
    static string AutosaveOf(string guid) => DataFolder.PathOf($"MapEditor/Autosaves/{guid}/autosave");

    /// <summary>Nothing is closed properly: a second session finds what is on the disk at this moment.</summary>
    static MapDocument FoundAfterAKill(string guid)
    {
        var works = new MapEditorRepository();
        return works.HasNewerAutosave(guid) ? works.LoadAutosave(guid) : works.Load(guid);
    }

    static void SaveWithWoodAt(int row)
    {
        Place(Wood, row, 5);
        Session.BeginSave();
        Frames(2);
    }

    static bool HasWood(string package) => !MapPackageCodec.ReadFromZipFile(package).GetCell(5, 5).IsEmpty;

    static void AMinutePasses() => App.Step(MapEditorConstants.AutosaveIntervalSeconds + 1);

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AKillLosesOnlyWhatCameAfterTheLastAutosave(bool betweenTheTwoMovesOfTheNext)
    {
        string guid = CreateWork();
        Place(Wood, 5, 5);
        AMinutePasses();
        Place(Wood, 6, 6);
        Frames(2);
        if (betweenTheTwoMovesOfTheNext) Directory.Move(AutosaveOf(guid), AutosaveOf(guid) + ".bak");

        var found = FoundAfterAKill(guid);
        Assert.False(found.GetCell(5, 5).IsEmpty);
        Assert.True(found.GetCell(6, 6).IsEmpty);
    }

    [Fact]
    public void ClosingTheProgramLosesNothingAndNeitherDoesRenamingAfterwards()
    {
        string guid = CreateWork();
        Place(Wood, 5, 5);
        Restart();
        Startup.Launch();
        EnterEditor();

        Click("Rename");
        Node<InputField>("Input").Text = " 灯塔 ";
        Click("确定");
        Assert.Equal("灯塔", Node<Label>("NameText").Text);
        Open(guid);
        Assert.Equal("灯塔", Map.Manifest.displayName);
        Assert.False(Map.GetCell(5, 5).IsEmpty);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhenThePackageCannotBeWrittenTheEditorIsLeftOnlyWithAnAutosave(bool autosaveFailsToo)
    {
        string guid = CreateWork();
        Place(Wood, 5, 5);
        Directory.CreateDirectory(Session.Repository.GetPackagePath("小屋") + ".tmp");
        if (autosaveFailsToo) File.WriteAllText(Path.GetDirectoryName(AutosaveOf(guid))!, "in the way");
        Click("[CLK]Back");

        Assert.Equal(autosaveFailsToo, Editor.EditorView.previewUnsupportedTip.ActiveInHierarchy);
        if (!autosaveFailsToo) Open(guid);
        Assert.False(Map.GetCell(5, 5).IsEmpty);
    }

    [Fact]
    public void ClosingTheProgramAsksFirstWhenTheOpenMapCannotBeKept()
    {
        string guid = CreateWork(), inTheWay = Path.GetDirectoryName(AutosaveOf(guid))!;
        Place(Wood, 5, 5);
        File.WriteAllText(inTheWay, "as good as a full disk");
        App.AskToClose();
        Seconds(1);
        var question = Views.GetActiveView<PanelAlert>()!;
        Assert.Equal((false, "存档没有成功。\n仍要退出游戏吗？"), (App.WantsToQuit, question.Args.Content));

        HudFixture.Click(question.skin.FindDeep("[CLK]BtnLeft")!);
        Seconds(1);
        File.Delete(inTheWay);
        App.AskToClose();
        Assert.True(App.WantsToQuit);
        Assert.False(FoundAfterAKill(guid).GetCell(5, 5).IsEmpty);
    }

    [Fact]
    public void OfAutosavesThatFailInARowTheFirstSaysSo()
    {
        string inTheWay = Path.GetDirectoryName(AutosaveOf(CreateWork()))!;
        Place(Wood, 5, 5);
        bool[] isTold = [.. new[] { true, true, false, true }.Select(IsFailureToldWhenTheDisk)];
        Assert.Equal([true, false, false, true], isTold);

        bool IsFailureToldWhenTheDisk(bool refuses)
        {
            if (refuses) File.WriteAllText(inTheWay, "as good as a full disk");
            else File.Delete(inTheWay);
            AMinutePasses();
            Frames(2);
            var message = Editor.EditorView.previewUnsupportedTip;
            bool isShown = message.Active;
            message.Active = false;
            if (!refuses) Directory.Delete(inTheWay, recursive: true);
            return isShown;
        }
    }

    [Fact]
    public void AWorldWithoutASpawnPointIsNotLeftUntilItHasOne()
    {
        Editor.WorkList.CreateAndOpen(MapWorkType.FullWorld, 40, 30, "世界");
        UntilEditing();
        Click("[CLK]Back");
        Assert.Equal("完整地图必须且只能设置一个默认出生点", Editor.EditorView.previewUnsupportedTip.GetInChildren<Label>()!.Text);
        Session.Close(save: true);
        Assert.Equal(MapEditorSessionState.Editing, Session.State);

        Place(MapEditorPalette.SpawnPointId, 3, 4);
        Place(MapEditorPalette.SpawnPointId, 5, 6);
        Click("[CLK]Back");
        var work = Assert.Single(Session.Repository.ListWorks());
        Assert.Equal((5, 6), (work.spawnI, work.spawnJ));
    }

    [Fact]
    public void WithoutAFolderForTheWorksThePlayerStaysAtTheTitle()
    {
        Click("[CLK]Back");
        Seconds(1);
        Directory.Delete(DataFolder.PathOf("MapEditor"), recursive: true);
        File.WriteAllText(DataFolder.PathOf("MapEditor"), "in the way");

        MapEditorSceneLoader.Enter();
        Seconds(1);
        Assert.Null(MapEditorSceneLoader.Scene);
        Assert.NotNull(Views.GetActiveView<PanelLogin>());
        Assert.StartsWith("操作失败", LastTip);
    }

    [Fact]
    public void ACardShowsWhatWillOpenEvenIfOnlyAnAutosaveHoldsIt()
    {
        CreateWork();
        Map.Manifest.displayName = "灯塔";
        Session.TryResize(50, 40, out _);
        Restart();
        Startup.Launch();
        EnterEditor();

        Assert.Equal(("灯塔", "50×40"), (Node<Label>("NameText").Text, Node<Label>("SizeText").Text));
    }

    [Theory]
    [InlineData(false, false), InlineData(true, false), InlineData(false, true)]
    public void ASaveThatIsStillUnderWayLosesNothingWhenTheProgramCloses(bool isEditedMeanwhile, bool diskRefuses)
    {
        string guid = CreateWork();
        Place(Wood, 5, 5);
        if (diskRefuses) Directory.CreateDirectory(Session.Repository.GetPackagePath("小屋") + ".tmp");
        Session.BeginSave();
        if (isEditedMeanwhile) Map.SetCell(6, 6, Map.GetCell(5, 5));
        Restart();

        var found = FoundAfterAKill(guid);
        Assert.Equal((false, !isEditedMeanwhile), (found.GetCell(5, 5).IsEmpty, found.GetCell(6, 6).IsEmpty));
        Assert.Equal(isEditedMeanwhile || diskRefuses, Directory.Exists(AutosaveOf(guid)));
    }

    [Theory, InlineData("cells.bin"), InlineData("manifest.json")]
    public void ADamagedAutosaveIsSetAsideAndTheSoundPackageOpens(string file)
    {
        string guid = CreateWork();
        Place(Wood, 5, 5);
        Click("[CLK]Back");
        Session.Repository.SaveAutosave(Session.Repository.LoadLatest(guid));
        File.WriteAllBytes(Path.Combine(AutosaveOf(guid), file), [1, 2, 3]);

        Open(guid);
        Assert.Equal("自动保存已损坏，打开的是上次保存的地图", LastTip);
        Assert.False(Map.GetCell(5, 5).IsEmpty);
        Assert.Equal(3, new FileInfo(Path.Combine(AutosaveOf(guid) + ".damaged", file)).Length);
    }

    [Fact]
    public void TheListSaysInThePlayersWordsThatTheDiskIsFull()
    {
        if (!OperatingSystem.IsLinux()) return;
        File.CreateSymbolicLink(Session.Repository.GetPackagePath("小屋") + ".tmp", "/dev/full");
        Editor.WorkList.CreateSection("小屋");
        FramesUntil(() => LastTip is not null);
        Assert.Equal("操作失败：磁盘已满", LastTip);
    }

    [Theory]
    [InlineData("小屋 (2).bytes"), InlineData("0 小屋.bytes"), InlineData("备份.bytes"), InlineData("小屋.bytes.bak")]
    public void CopiesOfAMapBesideTheMapStayAsTheyAre(string name)
    {
        string guid = CreateWork(), package = Session.Repository.GetPackagePath("小屋");
        string early = Path.Combine(Session.Repository.PackagesRoot, name), late = early.Replace(".bytes", " 新.bytes");
        Click("[CLK]Back");
        File.Copy(package, early);
        Editor.WorkList.Refresh();
        Open(Session.Repository.ListLatest()[0].workGuid);
        File.Copy(package, late);
        SaveWithWoodAt(5);
        SaveWithWoodAt(6);
        Click("[CLK]Back");

        Assert.Equal([false, false, true], new[] { early, late, package }.Select(HasWood));
        Assert.Equal((guid, "小屋"), Session.Repository.ListLatest().Select(work => (work.workGuid, work.packageFileName)).First());
    }

    [Theory, InlineData("昨天的小屋"), InlineData("灯塔")]
    public void AFileThatIsRenamedWhileItsMapIsOpenIsACopyToo(string name)
    {
        CreateWork();
        Map.Manifest.displayName = "灯塔";
        string package = Session.Repository.GetPackagePath("小屋"), renamed = Session.Repository.GetPackagePath(name);
        File.Move(package, renamed);
        SaveWithWoodAt(5);
        Assert.Equal([false, true], new[] { renamed, package }.Select(HasWood));
    }

    [Fact]
    public void ACopyHasTheEditsThatOnlyAnAutosaveHolds()
    {
        string guid = CreateWork();
        Place(Wood, 5, 5);
        Restart();
        Startup.Launch();
        EnterEditor();

        Click("Duplicate");
        Open(Session.Repository.ListWorks().Single(work => work.workGuid != guid).workGuid);
        Assert.Equal("小屋 副本", Map.Manifest.displayName);
        Assert.False(Map.GetCell(5, 5).IsEmpty);
    }

    [Fact]
    public void TwentyVisitsLeaveNothingBehindAndTheGamesGridAlone()
    {
        Tiles.BuildGrid();
        var first = Visit();
        var after = Census();
        List<WeakReference> worlds = [first, .. Enumerable.Range(1, 19).Select(_ => Visit())];

        Assert.Equal(after, Census());
        Assert.All(Grid.Box(0, 0, Grid.Height, Grid.Width), cell => Assert.True(cell is { IsEmpty: true, HasWall: false }));
        GC.Collect();
        Assert.DoesNotContain(worlds[..^1], world => world.IsAlive);
        Assert.Empty(Complaints);

        (int Drawn, int Nodes, int Idle, float Zoom) Census() =>
            (DrawList.Count, Views.UIRoot.Walk().Count(), PoolCtrl.Instance.IdleCount, Camera.Main!.OrthographicSize);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference Visit()
    {
        EnterEditor();
        string guid = CreateWork();
        Place(Chest, 2, 10);
        Place(Torch, 2, 14);
        Place(ConfigManager.GetLiquidIdByType(LiquidTypeConst.Lava), 2, 18);
        Frames(6);
        var world = new WeakReference(Session.WorldHost!.EditorWorld);
        Click("[CLK]Back");
        Session.Repository.Delete(guid);
        Click("[CLK]Back");
        Seconds(1);
        return world;
    }
}
