using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Storage;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class HudLayoutTests : HudFixture
{
    static LayoutBox Stick => Node<SceneMain>("JoyStickL").Box();

    [Theory]
    [InlineData("""{"positionIsOffset":true,"entries":[{"id":"bottomLeft/JoyStickL","y":50,"scale":3,"alpha":0.2}]}""",
        20, 65, 2, 0.5f)]
    [InlineData("""{"entries":[null,{"id":"bottomLeft/[CLK]JoyStickL","x":100,"y":30}]}""", 100, 30, 1, 1)]
    [InlineData("""{"entries":""", 20, 15, 1, 0.8f)]
    public void AStoredLayoutIsKeptInBoundsAndOutlastsBuildMode(string stored, float x, float y, float scale, float alpha)
    {
        Preferences.SetString(SceneMainButtonLayoutStore.PlayerPrefsKey, stored);
        SceneMainButtonLayoutStore.ApplySaved(Hud.GetBottomButtonLayoutTargets());
        Strike(Key.B);
        Assert.True(Stick.AnchoredPosition.X < 0);
        Strike(Key.B);
        Assert.Equal((new(x, y), scale, alpha),
            (Stick.AnchoredPosition, Stick.Object.LocalScale.X, Stick.Object.Get<OpacityGroup>()!.Alpha));
    }

    [Fact]
    public void ABuilderSeesHisHealth()
    {
        var bar = Node<SceneMain>("builderHpBar");
        Assert.False(bar.Active);
        Strike(Key.B);
        Entities.Get<PlayerInfomationComponent>(Player).hp = 40;
        Seconds(1);
        Assert.Equal((true, "40/100"), (bar.Active, bar.GetInChildren<Label>()!.Text));
    }

    [Theory]
    [InlineData(ViewName.PanelCrafting), InlineData(ViewName.PanelEncyclopedia)]
    public void WhoIsHurtBehindAPanelSeesHisHealthBesideIt(string panel)
    {
        var bar = Node<SceneMain>("hpBar");
        foreach (int width in new[] { 1024, 1334, 1920 })
        {
            Screen.Resize(width, width == 1024 ? 768 : width * 9 / 16);
            Views.ShowView(panel);
            Seconds(1);
            Assert.Equal(Canvas.AboveBlurLayer, bar.Layer);
            var close = Views.GetActiveView(panel)!.skin.FindDeep("[CLK]Cls")!.Box();
            Assert.False(close.BoundsIn(Views.UIRoot!).Overlaps(bar.Box().BoundsIn(Views.UIRoot!)));

            Views.HideView(panel);
            Seconds(1);
            Assert.Equal(Canvas.OrdinaryLayer, bar.Layer);
        }
    }

    [Theory]
    [InlineData(1024, 768), InlineData(1334, 750)]
    public void AnAchievementsBannerKeepsClearOfTheOpenBag(int width, int height)
    {
        Screen.Resize(width, height);
        Strike(Key.Tab);
        new AchievementToastArgs(AchievementService.Instance.Definitions[0]).Show();
        Seconds(1);
        var slots = Node<SceneMain>("Grid").Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelAchievementToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(slots));
    }

    [Theory]
    [InlineData(1024, 768), InlineData(1334, 750)]
    public void BannersKeepClearOfTheCardOfAThingInTheBag(int width, int height)
    {
        Screen.Resize(width, height);
        Strike(Key.Tab);
        new AchievementToastArgs(AchievementService.Instance.Definitions[0]).Show();
        new EncyclopediaToastArgs(CollectionService.Instance.Table.Entries.First()).Show();
        foreach (string slot in new[] { "slot0", "slot4" })
        {
            InputFeed.MoveMouse(Middle(Node<SceneMain>(slot)));
            Seconds(0.8f);
            var card = Node<PanelItemInfo>("Box").Box().BoundsIn(Views.UIRoot!);
            Assert.False(Node<PanelAchievementToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(card));
            Assert.False(Node<PanelEncyclopediaToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(card));
        }
    }

    [Fact]
    public void TheCardOfAThingInTheBagLeavesHealthAndManaInSight()
    {
        Screen.Resize(1024, 768);
        Strike(Key.Tab);
        InputFeed.MoveMouse(Middle(Node<SceneMain>("slot0")));
        Seconds(0.8f);
        var card = Node<PanelItemInfo>("Box").Box().BoundsIn(Views.UIRoot!);
        foreach (string bar in new[] { "hpBar", "mpBar" })
            Assert.False(Node<SceneMain>(bar).Box().BoundsIn(Views.UIRoot!).Overlaps(card));
    }

    [Theory]
    [InlineData(ViewName.PanelGameSettings), InlineData(ViewName.PanelMagic), InlineData(ViewName.PanelQuestTask)]
    public void AnAchievementsBannerLeavesAPanelsTitleReadable(string panel)
    {
        new AchievementToastArgs(AchievementService.Instance.Definitions[0]).Show();
        Views.ShowView(panel);
        Seconds(1);
        var title = Views.GetActiveView(panel)!.skin.FindDeep("Title")!.Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelAchievementToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(title));
    }

    [Fact]
    public void AnAchievementsBannerKeepsClearOfTheGuardiansHealth()
    {
        Entities.Create(new FortressEncounterComponent { bossUnitId = Entities.Get<UnitIDComponent>(Player).id, active = true });
        new AchievementToastArgs(AchievementService.Instance.Definitions[0]).Show();
        Seconds(1);
        var health = Hud.Object.FindDeep("Fortress Guardian Boss UI")!.Find("Panel")!.Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelAchievementToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(health));
    }

    [Fact]
    public void WhenTheWindowIsResizedTheQuestCardStillKeepsClearOfTheOpenBag()
    {
        Strike(Key.Tab);
        var card = Node<SceneMain>("[CLK]task");
        foreach (var (width, isSeen) in new[] { (1334, true), (1000, false), (1778, true) })
        {
            Screen.Resize(width, 750);
            Seconds(0.5f);
            Assert.Equal(isSeen, card.ActiveInHierarchy);
            Assert.False(isSeen && card.Box().BoundsIn(Hud.skin).Overlaps(Node<SceneMain>("slider").Box().BoundsIn(Hud.skin)));
        }
    }

    [Fact]
    public void TheMapFitsAResizedWindowAndKeepsItsMiddle()
    {
        Strike(Key.M);
        var content = Node<PanelMiniMap>("Content").Box();
        var before = MiddleOfTheMap();
        Node<PanelMiniMap>("ZoomSlider").Get<Slider>()!.Value = 0;
        foreach (int width in new[] { 1778, 1000 })
        {
            Screen.Resize(width, 750);
            Seconds(0.2f);
            Assert.Equal(0, Vector2.Distance(before, MiddleOfTheMap()), tolerance: 0.1);
            Assert.True(content.BoundsIn(Views.UIRoot!).Width >= Views.UIRoot!.Box().Size.X - 1);
        }

        Vector2 MiddleOfTheMap() => content.ScreenToLocal(Screen.Size / 2)!.Value;
    }

    [Fact]
    public void AKnobAtTheEndOfItsSliderIsHeldByItsOuterHalfToo()
    {
        Strike(Key.M);
        var slider = Node<PanelMiniMap>("ZoomSlider").Get<Slider>()!;
        var grip = Middle(slider.Handle!.Object) + 10 * Vector2.UnitX;
        Assert.Equal(slider.Max, slider.Value);
        Hold(grip, grip - 80 * Vector2.UnitX);
        LetGo();
        Assert.True(slider.Value < slider.Max);
    }

    [Theory]
    [InlineData(ViewName.PanelGameSettings, "Frame")]
    [InlineData(ViewName.PanelHeadDetails, "Top")]
    [InlineData(ViewName.PanelFurnaceGuide, "Frame")]
    public void ADiscoverysBannerKeepsClearOfAPanel(string panel, string frame)
    {
        new EncyclopediaToastArgs(CollectionService.Instance.Table.Entries.First()).Show();
        Views.ShowView(panel);
        Seconds(1);
        var page = Views.GetActiveView(panel)!.skin.FindDeep(frame)!.Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelEncyclopediaToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(page));
    }

    [Fact]
    public void ADiscoverysBannerStaysInSightWhenTheWindowIsReshaped()
    {
        new EncyclopediaToastArgs(CollectionService.Instance.Table.Entries.First()).Show();
        foreach (var open in (Action[])[() => Strike(Key.Tab), () => Views.ShowView<PanelGameSettings>()])
        {
            open();
            foreach (int width in new[] { 1750, 1000 })
            {
                Screen.Resize(width, 750);
                Seconds(0.4f);
                Assert.True(Views.UIRoot!.Box().Rect.Covers(Node<PanelEncyclopediaToast>("Toast").Box().BoundsIn(Views.UIRoot!)));
            }
        }
    }

    [Theory]
    [InlineData(ViewName.PanelCrafting, true)]
    [InlineData(ViewName.PanelQuestTask, false)]
    public void AQuestionIsSeenAndAnsweredOverAPanelThatBlursTheWorld(string panel, bool isAskedFirst)
    {
        bool isAnswered = false;
        foreach (bool asks in new[] { isAskedFirst, !isAskedFirst })
        {
            if (asks) TipsManager.GetInstance().Alert("还在吗？", (_, isOk, _) => isAnswered = isOk);
            else Views.ShowView(panel);
            Seconds(0.7f);
        }
        Click(Node<PanelAlert>("[CLK]BtnRight"));
        Assert.True(isAnswered);
    }

    [Fact]
    public void ADiscoverysBannerKeepsClearOfATip()
    {
        new EncyclopediaToastArgs(CollectionService.Instance.Table.Entries.First()).Show();
        TipsManager.GetInstance().AddTips("天黑前记得点灯");
        Seconds(0.5f);
        var words = Views.GetActiveView<PanelTips>()!.skin.GetInChildren<Label>()!.Object.Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelEncyclopediaToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(words));
    }

    [Fact]
    public void ATipOverAPanelNeverRisesBehindAnAchievementsBanner()
    {
        new AchievementToastArgs(AchievementService.Instance.Definitions[0]).Show();
        Seconds(1);
        var banner = Node<PanelAchievementToast>("Toast").Box().BoundsIn(Views.UIRoot!);
        TipsManager.GetInstance().AddTips("合成成功", blur: true);
        Seconds(1.9f);
        var words = Views.GetActiveView<PanelTipsBlur>()!.skin.GetInChildren<Label>()!.Object.Box();
        Assert.True(words.BoundsIn(Views.UIRoot!).Top < banner.Bottom);
    }

    [Fact]
    public void ALongAnswerOverAPanelStandsClearOfWhatWasFound()
    {
        Views.ShowView<PanelCrafting>();
        Seconds(1);
        TipsManager.GetInstance().AddTips("疾风之尘来自符文石碑；也能打败飞羊驼拿到，或在炼金台用符文碎片和木棉精华调。", blur: true);
        new EncyclopediaToastArgs(CollectionService.Instance.Table.Entries.First()).Show();
        Seconds(0.5f);
        var words = Views.GetActiveView<PanelTipsBlur>()!.skin.GetInChildren<Label>()!.Object.Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelEncyclopediaToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(words));
    }

    [Fact]
    public void WordsOfSuccessKeepClearOfTheMaterials()
    {
        Views.ShowView<PanelCrafting>();
        Seconds(1);
        var material = Node<PanelCrafting>("[CLK]Mat1").Box().BoundsIn(Views.UIRoot!);
        TipsManager.GetInstance().AddTips("合成成功", blur: true);
        Seconds(0.3f);
        var words = Views.GetActiveView<PanelTipsBlur>()!.skin.GetInChildren<Label>()!.Object.Box().BoundsIn(Views.UIRoot!);
        Assert.True(words.Bottom > material.Top);
    }

    [Fact]
    public void WhatThePlayerSaysKeepsItsSizeWhenSeenFromAfar()
    {
        var bubbles = Units.GetLocalPlayerSurfaceController()!.Bubbles.Object;
        float usual = HeightOnScreen();
        RenderManager.Instance.ViewScale = RenderManager.ViewScaleMax;
        Frames(2);
        Assert.Equal(1, HeightOnScreen() / usual, 0.01f);

        float HeightOnScreen() => bubbles.LocalScale.Y / Camera.Main!.OrthographicSize;
    }

    [Fact]
    public void ANotchMovesOnlyWhatIsTiedToItsEdge()
    {
        string[] groups = ["topLeft", "bottomLeft", "topCenter", "topRight"];
        Views.DestroyPassingViews();
        Seconds(0.5f);
        Screen.Resize(Screen.Width, Screen.Height, new Rect(40, 0, Screen.Width - 40, Screen.Height));
        Views.ShowView<SceneMain>();
        Seconds(0.5f);
        Assert.Equal([40, 40, 0, 0], groups.Select(name => MathF.Round(Node<SceneMain>(name).Box().AnchoredPosition.X)));
    }

    [Fact]
    public void TheDetailsKeepClearOfANotchAtTheTop()
    {
        Screen.Resize(Screen.Width, Screen.Height, new Rect(0, 0, Screen.Width, Screen.Height - 40));
        Click(Node<SceneMain>("[CLK]charactorInfo"));
        var details = Node<PanelHeadDetails>("Top").Box();
        Assert.True(details.LocalToScreen(details.Rect.Max)!.Value.Y <= Screen.Height - 40);
    }

    [Theory]
    [InlineData("handle", "handle")]
    [InlineData("inventoryDragOpenArea", "Title")]
    public void ASwipeOpensTheBagAndAnotherShutsIt(string opensFrom, string shutsFrom)
    {
        SwipeFrom(opensFrom, by: 12);
        Assert.False(Hud.InventoryIsOpen);
        SwipeFrom(opensFrom, by: 100);
        Assert.True(Hud.InventoryIsOpen);
        SwipeFrom(shutsFrom, by: -100);
        Assert.False(Hud.InventoryIsOpen);

        static void SwipeFrom(string node, float by) =>
            Swipe(Middle(Node<SceneMain>(node)), Middle(Node<SceneMain>(node)) + new Vector2(by, 0));
    }

    [Fact]
    public void OnlyAFingerBuildsUnderTheMagnifier()
    {
        var sky = new Vector2(900, 600);
        var lens = Node<SceneMain>("Magnifier");
        Strike(Key.B);
        Hold(sky);
        Assert.False(lens.Active);
        LetGo();

        InputFeed.Finger(1, sky, TouchStage.Began);
        Frames(2);
        Assert.True(lens.Active);
        InputManager.Instance!.BuildMode = false;
        Seconds(0.5f);
        Assert.False(lens.Active);
    }

    [Fact]
    public void OnlyWhoPlaysWithFingersIsOfferedToMoveTheirControls()
    {
        Strike(Key.Escape);
        Assert.False(Node<PanelGameSettings>("[CLK]BtnGameChangeBtn").Active);
        Strike(Key.Escape);

        var gear = Middle(Node<SceneMain>("[CLK]gameSetting"));
        Swipe(gear, gear);
        Assert.True(Node<PanelGameSettings>("[CLK]BtnGameChangeBtn").Active);
    }

    [Fact]
    public void TheEditorsCopiesDoNothingAndItsResetUndoesASave()
    {
        Views.ShowView<PanelChangeBtn>();
        Frames(5);
        var grip = Middle(Node<PanelChangeBtn>("JoyStickL"));
        Hold(grip, grip + new Vector2(40, 0));
        Assert.Equal(Vector2.Zero, InputManager.Instance!.MoveVector);
        LetGo();
        Click(Node<PanelChangeBtn>("[CLK]buildMode"));
        Click(Node<PanelChangeBtn>("[CLK]BtnSave"));
        Assert.False(InputManager.Instance.BuildMode);
        Assert.Equal(60, Stick.AnchoredPosition.X, tolerance: 0.01);

        Click(Node<PanelChangeBtn>("[CLK]BtnReturn"));
        Assert.Equal((20, false), (Stick.AnchoredPosition.X, Preferences.Has(SceneMainButtonLayoutStore.PlayerPrefsKey)));
    }

    [Fact]
    public void AStickThatVanishesUnderTheFingerLetsGoAndTheMouseReachesTheWorldAtOnce()
    {
        var sky = new Vector2(900, 600);
        InputFeed.Finger(2, sky, TouchStage.Began);
        Frames(2);
        InputFeed.Finger(1, Middle(Stick.Object), TouchStage.Began);
        InputFeed.Finger(1, Middle(Stick.Object) + new Vector2(Screen.Width, 0), TouchStage.Moved);
        Frames(2);
        Assert.Equal(Vector2.UnitX, InputManager.Instance!.MoveVector);

        Hold(sky);
        Assert.Equal((Vector2.Zero, true), (InputManager.Instance.MoveVector, InputManager.Instance.AttackPointerDown));
    }

    [Theory]
    [InlineData(TouchStage.Ended, 1), InlineData(TouchStage.Canceled, 0)]
    public void AFingerThatIsTakenFromTheStickEatsNoApple(TouchStage end, int eaten)
    {
        var sky = new Vector2(900, 600);
        Swipe(sky, sky);
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == Apple));
        int apples = Bag.GetItemCount(Apple);
        var stick = Middle(Node<SceneMain>("JoyStickItem"));
        var pushed = stick + new Vector2(40, 0);
        InputFeed.Finger(1, stick, TouchStage.Began);
        InputFeed.Finger(1, pushed, TouchStage.Moved);
        Frames(4);
        InputFeed.Finger(1, pushed, end);
        Frames(4);
        Assert.Equal(apples - eaten, Bag.GetItemCount(Apple));
    }
}
