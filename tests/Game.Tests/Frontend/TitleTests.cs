using Engine.Hosting;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Storage;
using Thornveil.Platform;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public class TitleTests : TitleFixture
{
    const string NameField = "InfoGroup/Name/InputField", SeedField = "InfoGroup/Seed/InputField";

    [Theory]
    [InlineData("[CLK]UserPrivacy", WebPages.NoSuchPage)]
    [InlineData("[CLK]Registration", WebPages.NoSuchPage)]
    [InlineData("[CLK]BtnLogin", "请先阅读并同意《用户协议》和《隐私政策》")]
    public void NoButtonOfTheLoginIsDead(string button, string tip)
    {
        Click<PanelLogin>(button);
        Assert.Equal(tip, LastTip);
    }

    [Theory]
    [InlineData("[CLK]appointment", "预约入口暂未开放，请稍后关注。")]
    [InlineData("[CLK]upload", "本地暂无存档可上传")]
    [InlineData("[CLK]download", "云存档下载失败：这个版本没有云存档服务")]
    [InlineData("[CLK]logout", "退出账号成功！")]
    public void NoButtonOfThePortalIsDead(string button, string tip)
    {
        SignIn();
        Click<PanelGamePortal>(button);
        Assert.Equal(tip, LastTip);
        Assert.Equal(button == "[CLK]logout", IsShown<PanelLogin>());
        Assert.NotEqual(IsShown<PanelLogin>(), IsShown<PanelGamePortal>());
    }

    /// <summary>Button after button lies in the same place.</summary>
    [Theory, InlineData(0.1f), InlineData(0.4f)]
    public void ADoubleClickLeadsOnePageFurther(float gap)
    {
        ThornveilSaveSystem.SavePlayerSav(new() { id = 2, characterName = "小禾" });
        new MapInfo("旧世界", seed: 5).TryCreate();
        Click<PanelLogin>("[CLK]mark");
        DoubleClick(Node<PanelLogin>("[CLK]BtnLogin"));
        Assert.Equal((true, false), (IsShown<PanelGamePortal>(), IsShown<PanelRoleListMain>()));

        Click<PanelGamePortal>("[CLK]singlePlayer");
        DoubleClick(Node<PanelRoleListMain>("[CLK]BtnPlay"));
        Assert.Equal((true, false), (IsShown<PanelMapListMain>(), IsShown<PanelLoading>()));

        void DoubleClick(SceneObject node)
        {
            var place = HudFixture.Middle(node);
            HudFixture.Hold(place);
            HudFixture.LetGo();
            Seconds(gap);
            HudFixture.Hold(place);
            HudFixture.LetGo();
            Seconds(1);
        }
    }

    [Fact]
    public void ASignOutThatIsAnsweredLateClosesThePageThatHeWentOnTo()
    {
        SignIn();
        Click<PanelGamePortal>("[CLK]singlePlayer");
        Assert.True(IsShown<PanelRoleListMain>());

        Main.Instance!.ResetLogin();
        Seconds(1);
        Assert.True(IsShown<PanelLogin>());
        Assert.False(IsShown<PanelRoleListMain>());
    }

    [Theory]
    [InlineData(" apple\n", "Login not supported")]
    [InlineData("no such channel", "TapSDK 初始化失败：请在 Resources/Platform/PlatformChannelCredentials 填写")]
    public void AChannelThatCannotSignInSaysSoAndTheButtonComesBack(string channel, string tip)
    {
        Ship(BuildActiveChannel.ResourcesPath, channel);
        SignIn();
        Assert.StartsWith(tip, LastTip);
        Assert.True(Node<PanelLogin>("[CLK]BtnLogin").Active);
    }

    [Fact]
    public void TheOfflineAdapterSignsInAsAnAdultWithoutAnyChannel()
    {
        Ship(BuildActiveChannel.ResourcesPath, "TapTap");
        UseAdapter<SDKInteractive_Vesk_LOCAL>();
        SignIn();
        Click<PanelGamePortal>("[CLK]singlePlayer");
        Assert.True(IsShown<PanelRoleListMain>());
        Assert.Null(PlatformSDKFacade.Host.Channel);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void APublishersOwnCodeHearsEachAnswerOnce(bool useNewFramework)
    {
        var answers = new List<bool>();
        var bridge = LegacySDKBridge.Instance;
        bridge.UseNewFramework = useNewFramework;
        bridge.Login(answers.Add);
        bridge.Init(answers.Add);
        bridge.Login(answers.Add);
        Assert.Equal([false, true, true], answers);
    }

    /// <summary>Including whether the game itself chooses the quality.</summary>
    [Fact]
    public void TheSettingsGoBackToWhatThePlayerFoundWhenHeOpenedThem()
    {
        SignIn();
        var found = Chosen();
        for (int time = 0; time < 2; time++)
        {
            Click<PanelGamePortal>("[CLK]options");
            string[] changed = ["Save/[CLK]BtnLeft", "Quality/[CLK]BtnLeft", "AllSound/Slider", "BgMusic/Slider"];
            foreach (string control in changed) Click<PanelMenuSettings>($"GamePanel/{control}");
            Click<PanelMenuSettings>("[CLK]Graph");
            Click<PanelMenuSettings>("[CLK]OpenButton");
            Click<PanelMenuSettings>("[CLK]Game");
            Assert.NotEqual(found, Chosen());
            Click<PanelMenuSettings>("[CLK]BtnReset");
            Assert.Equal(found, Chosen());
            Click<PanelMenuSettings>("[CLK]BtnBack");
        }

        Restart();
        Launch(new(64, 64));
        Assert.Equal(found, Chosen());

        static (int, int, float, float, bool, bool) Chosen()
        {
            var now = SettingProxy.Instance.settingModel;
            bool isGamesChoice = Preferences.Has(SettingProxy.QualityAutoCapKey);
            return (now.SaveAutomaticTime, now.QualityLevelIndex, now.SoundValue, now.MusicValue, now.OpenGlow, isGamesChoice);
        }
    }

    [Fact]
    public void TheTitlesSettingsAreKeptAndLeadOut()
    {
        SignIn();
        Click<PanelGamePortal>("[CLK]options");
        Click<PanelMenuSettings>("GamePanel/Save/[CLK]BtnLeft");
        Assert.Equal("30秒", TextOf<PanelMenuSettings>("GamePanel/Save/ValueText"));
        Assert.Equal(6, Preferences.GetInt("saveTimeIndex"));

        Click<PanelMenuSettings>("[CLK]BtnGameExit");
        Click<PanelAlert>("[CLK]BtnRight");
        FramesUntil(() => App.WantsToQuit, maxFrames: 60);
    }

    [Theory]
    [InlineData(" ", "1", "地图名不能为空")]
    [InlineData("山谷", "", "种子不能为空")]
    [InlineData("大笨蛋", "1", "地图名具有敏感词")]
    [InlineData("../山谷", "1", "这个名字不能用作地图名")]
    [InlineData("旧世界", "1", "已经有同名的地图了")]
    public void TheFormRefusesAWorldThatCannotBe(string name, string seed, string tip)
    {
        new MapInfo("旧世界", seed: 5).TryCreate();
        OpenWorldForm();
        Write<PanelCreateMap>(NameField, name);
        Write<PanelCreateMap>(SeedField, seed);
        Click<PanelCreateMap>("[CLK]BtnOk");

        Assert.Equal(tip, LastTip);
        Assert.True(IsShown<PanelCreateMap>());
        Assert.Equal(5u, Assert.Single(MapInfo.ReadAll()).seed);
    }

    [Theory]
    [InlineData("4294967295", 4294967295), InlineData("4294967296", 429496729)]
    public void ASeedLosesDigitsUntilItFits(string typed, uint seed)
    {
        OpenWorldForm();
        Write<PanelCreateMap>(SeedField, typed);
        Click<PanelCreateMap>("[CLK]BtnOk");
        Assert.Equal(seed, Assert.Single(MapInfo.ReadAll()).seed);
    }

    [Fact]
    public void AWorldThatCannotBeWrittenIsNeitherListedNorEntered()
    {
        Directory.CreateDirectory(SaveConst.archivePath);
        File.WriteAllText(SaveConst.worldFolderPath, "a file where the folder should be");
        OpenWorldForm();
        Click<PanelCreateMap>("[CLK]BtnOk");
        Assert.Equal("创建地图失败，无法写入存档", LastTip);

        Click<PanelMapListMain>("[CLK]BtnPlay");
        Assert.Equal("未选择地图", LastTip);
    }

    [Fact]
    public void ADamagedCharacterIsMarkedHidesNobodyAndCanBeDeleted()
    {
        Directory.CreateDirectory(Path.Combine(ArchiveFolder.OfRole("1"), SaveConst.playerSavName));
        ThornveilSaveSystem.SavePlayerSav(new() { id = 2, characterName = "小禾", hairstyleType = (HairstyleType)77 });
        new RoleListArgs(IsOnline: false).Show();
        Seconds(1);
        Assert.Equal([true, false], [IsMarked<PanelRoleListMain>("Slot1"), IsMarked<PanelRoleListMain>("Slot2")]);
        Assert.Equal(HairstyleType.M_1, Node<PanelRoleListMain>("Slot2").GetInChildren<RoleSurfaceController>()!.Actor.Hairstyle);

        Click<PanelRoleListMain>("Slot1");
        Click<PanelRoleListMain>("[CLK]BtnDelRole");
        Click<PanelAlert>("[CLK]BtnRight");
        Assert.Equal("小禾", Assert.Single(RoleInfo.ReadAll()).name);
    }

    /// <summary>Gigabytes of zeros make a small zip, and a failing disk may claim them too.</summary>
    [Fact]
    public void ARecordOfAnySizeHoldsUpNoList()
    {
        foreach (int each in (int[])[1, 2])
        {
            ThornveilSaveSystem.SavePlayerSav(new() { id = each });
            ThornveilSaveSystem.SaveWorldSav($"{each}", default);
        }
        Lengthen(Path.Combine(ArchiveFolder.OfRole("1"), SaveConst.playerSavName));
        Lengthen(Path.Combine(ArchiveFolder.OfWorld("1"), SaveConst.worldSavName));

        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Equal([true, false], RoleInfo.ReadAll().Select(role => role.IsDamaged));
        Assert.Equal([true, false], MapInfo.ReadAll().Select(map => map.IsDamaged));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 23);

        static void Lengthen(string path)
        {
            using var record = File.OpenWrite(path);
            record.SetLength(1 << 27);
        }
    }

    [Fact]
    public void WhoWasChosenIsStillChosenWhenTheListComesBack()
    {
        foreach (int id in (int[])[1, 2])
            ThornveilSaveSystem.SavePlayerSav(new() { id = id, characterName = $"{id}", saveTime = id });
        ShowRoles();
        Click<PanelRoleListMain>("Slot1");
        Click<PanelRoleListMain>("[CLK]BtnBack");
        Seconds(1);
        ShowRoles();
        Assert.Equal("1", TextOf<PanelRoleListMain>("RoleInfo/InfoGroup/Name/ValueText"));

        static void ShowRoles()
        {
            new RoleListArgs(IsOnline: false).Show();
            Seconds(1);
        }
    }

    [Fact]
    public void TheListSaysWhichCharactersItLeavesOut()
    {
        foreach (string folder in (string[])["1", "1 - 副本"])
            SafeFile.Write(Path.Combine(ArchiveFolder.OfRole(folder), SaveConst.playerSavName), RoleFiles.EncodeRole(default));
        new RoleListArgs(IsOnline: false).Show();
        Seconds(1);
        Assert.Single(RoleInfo.ReadAll());
        Assert.Contains("「1 - 副本」", LastTip);
    }

    /// <summary>What a kill leaves of a character or world in the making: a folder, perhaps with the start of a file.</summary>
    [Fact]
    public void AFolderWithoutASaveIsNobodyAndKeepsNoNameFromAnybody()
    {
        SafeFile.Write(Path.Combine(ArchiveFolder.OfRole("1"), SaveConst.playerSavName + ".tmp"), "half");
        Directory.CreateDirectory(ArchiveFolder.OfWorld("山谷"));
        Assert.Empty(RoleInfo.ReadAll());
        Assert.Empty(MapInfo.ReadAll());

        Assert.True(ArchiveFolder.CanNameNewWorld("山谷"));
        Assert.True(new MapInfo("山谷", seed: 5).TryCreate());
        Assert.Equal(5u, Assert.Single(MapInfo.ReadAll()).seed);
    }

    [Fact]
    public void OfSevenWorldsTheOneNotPlayedForLongestWaitsForAWindow()
    {
        foreach (string name in "123456".Select(char.ToString)) new MapInfo(name).TryCreate();
        MakeWorldWithoutAHeader("0");
        Directory.SetLastWriteTimeUtc(ArchiveFolder.OfWorld("0"), new(2020, 1, 1));
        new MapListArgs().Show();
        Seconds(1);
        Assert.Equal("123456", Shown());

        Click<PanelMapListMain>("Slot3");
        Click<PanelMapListMain>("[CLK]BtnDelMap");
        Click<PanelAlert>("[CLK]BtnRight");
        Assert.Equal("012456", Shown());

        static string Shown() => string.Concat(Enumerable.Range(1, 6).Select(
            slot => TextOf<PanelMapListMain>($"ScrollView/Viewport/Content/Slot{slot}/Caption")));
    }

    [Fact]
    public void AWorldWithoutAHeaderIsMarkedAndGoesOnlyOnAYes()
    {
        MakeWorldWithoutAHeader("v1.2");
        new MapListArgs().Show();
        Seconds(1);
        Assert.True(IsMarked<PanelMapListMain>("Slot1"));
        Assert.Equal("无", TextOf<PanelMapListMain>("MapInfo/InfoGroup/Level/ValueText"));

        Click<PanelMapListMain>("[CLK]BtnDelMap");
        HudFixture.Strike(Key.Escape);
        Assert.Equal("v1.2", Assert.Single(MapInfo.ReadAll()).name);
        Click<PanelMapListMain>("[CLK]BtnDelMap");
        Click<PanelAlert>("[CLK]BtnRight");
        Assert.Empty(MapInfo.ReadAll());

        HudFixture.Strike(Key.Escape);
        Assert.True(IsShown<PanelGamePortal>());
    }

    [Fact]
    public void TheHairstyleKeepsItsPlaceWhenTheGenderChanges()
    {
        RoleInfomation made = default;
        new CreateRoleArgs(role => made = role).Show();
        Seconds(1);
        foreach (string row in (string[])["HS", "Sex", "EC"]) Click<PanelCreateRole>($"InfoGroup/{row}/[CLK]BtnLeft");
        Assert.Equal("女发型6", TextOf<PanelCreateRole>("InfoGroup/HS/ValueText"));
        Assert.Equal(HairstyleType.F_6, Node<PanelCreateRole>("RoleModel").Get<RoleSurfaceController>()!.Actor.Hairstyle);

        Click<PanelCreateRole>("[CLK]BtnOk");
        Assert.Equal(
            (GenderType.F, HairstyleType.F_6, EyeColorType.Violet), (made.genderType, made.hairstyleType, made.eyeColorType));
    }

    [Fact]
    public void TheMountainsComeRoundWithoutLeavingAGap()
    {
        var nearest = Node<ScenePortal>("Image/MountainLayerRoot").Children[^1].Box();
        nearest.AnchoredPosition = new(-1795, 0);
        Seconds(1);
        Assert.Equal(-5, nearest.AnchoredPosition.X, tolerance: 0.1);
    }

    static void MakeWorldWithoutAHeader(string name) =>
        SafeFile.Write(Path.Combine(ArchiveFolder.OfWorld(name), SaveConst.blockSavName), []);

    static bool IsMarked<TList>(string slot) where TList : ViewBase => Node<TList>(slot).Find("Damaged")!.Active;

    static void OpenWorldForm()
    {
        new MapListArgs().Show();
        Seconds(1);
        Click<PanelMapListMain>("Slot6");
    }
}
