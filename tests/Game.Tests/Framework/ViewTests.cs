/*
 * Checks how views are declared, shown, stacked, hidden and destroyed. A test first calls Declare
 * to register an XML entry for a view type, then Show to open it, and moves time or input on. The
 * nested view classes write their lifecycle hooks into one static log, which Taken returns and
 * empties, so each comparison covers only what happened since the last one. Views and its registry
 * outlive a test, so the constructor removes leftover views first.
 */
using System.Runtime.CompilerServices;
using System.Xml.Linq;
using Engine.Hosting;
using Engine.Input;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Time;

namespace Thornveil.Tests;

public class ViewTests : GameFixture
{
    /// <summary>
    /// Smaller than the screen, so that point (5,5) lies beside it. The tests use the bar to drag,
    /// the title to look up by tag, and the part to read a sorting order.
    /// </summary>
    const string Skin = """
        <skin size='200,100'>
          <node name='[Drag]bar' at='fill'/><text name='[Text]Title'/><node name='part'><Sorting isUI='yes'/></node>
        </skin>
        """;

    static readonly List<string> log = [];

    class Spy : ViewBase
    {
        protected override void OnInitDone() => Note();
        protected override void OnAppearStart() => Note();
        protected override void OnAppearDone() => Note();
        protected override void OnDisappearStart() => Note();
        protected override void OnDisappearDone() => Note();
        protected override void OnDestroyStart() => Note();

        /// <summary>
        /// The compiler passes the calling override's name as the argument, so renaming a hook also
        /// changes the strings the tests must expect.
        /// </summary>
        static void Note([CallerMemberName] string hook = "") => log.Add(hook);
    }

    sealed class ViewA : Spy;
    sealed class ViewB : Spy;
    sealed class ViewC : Spy;

    sealed class SlowView : Spy
    {
        /// <summary>
        /// Preparation stays open until PreinitDone is called, here only when "prepared" is posted.
        /// Until then the view does not appear.
        /// </summary>
        protected override void OnPreinitStart() => AddObserver("prepared", _ => PreinitDone());
    }

    public ViewTests()
    {
        Views.DestroyPassingViews();
        Views.DestroyView(nameof(PanelMainTex));
        Frames(2);
        // Must follow the destruction and the frames above, since views left by an earlier test
        // can still write hooks while they go.
        log.Clear();
        TypeRegistry.Register(typeof(ViewTests).Assembly);
        Assets.Provide("test/skin", _ => SkinFile.Parse(Skin));
    }

    static string Taken()
    {
        string lines = string.Join(' ', log);
        log.Clear();
        return lines;
    }

    /// <summary>
    /// Registers T with a plain default entry, on which the given XML attribute text is laid. For
    /// example, "cache='1'" replaces the default cache='0', while "fps='30'" is added.
    /// </summary>
    static void Declare<T>(string attributes = "", bool isScene = false)
    {
        var entry = XElement.Parse(
            $"<view csName='{typeof(T).Name}' res='test/skin' bgStyle='0' showStyle='0' layerIndex='1' cache='0'/>");
        foreach (var attribute in XElement.Parse($"<view {attributes}/>").Attributes())
            entry.SetAttributeValue(attribute.Name, attribute.Value);
        // XElement ignores null content, so the entry ends up in just one of the two groups. Each
        // call passes a single entry, and tests with several views rely on earlier entries staying
        // registered.
        Views.ReadAttris(new(new XElement("views", new XElement("scenes", isScene ? entry : null),
            new XElement("panels", isScene ? null : entry))));
    }

    /// <summary>
    /// The result can be null despite its type when the view could not be opened, so callers that
    /// expect failure ignore it.
    /// </summary>
    static T Show<T>(params object?[] args) where T : ViewBase
    {
        Views.ShowView<T>(args);
        return Views.GetView<T>()!;
    }

    sealed class Listener : ViewBase
    {
        /// <summary>
        /// Static and so longer-lived than any view: a handler that a view failed to remove would
        /// still be heard in the next check.
        /// </summary>
        public static readonly Model Source = new();

        protected override void OnInitDone() => AddObserver("ping", _ => log.Add("observer"));

        /// <summary>
        /// Runs at each show, unlike the observer above, which is added once in the view's life.
        /// Hiding must therefore end this subscription, or a cached view would gather one more with
        /// each show.
        /// </summary>
        protected override void OnAppearStart() =>
            Listen(Source, nameof(Source.Event), (object? _, ModelEventArgs _) => log.Add("listener"));
    }

    [Fact]
    public void WhatAViewListensToEndsWithTheShowOrWithTheView()
    {
        Declare<Listener>("cache='1'");
        Show<Listener>();
        // Showing an open view runs OnAppearStart again, yet "listener" is expected only once, so
        // the earlier subscription must not remain beside the new one.
        var view = Show<Listener>();
        Assert.Equal("observer listener", Heard());

        view.HideSelf();
        Assert.Equal("observer", Heard());

        Frames(30);
        Show<Listener>().Object.DestroyNow();
        Assert.Equal("", Heard());

        // Fires both channels with the same name, the hub's notification and the model's event,
        // and returns who answered.
        static string Heard()
        {
            Facade.Instance.PostNotification("ping");
            Listener.Source.DispatchEvent("ping");
            return Taken();
        }
    }

    [Theory]
    [InlineData("", true, false)]
    [InlineData("escape='pass'", false, true)]
    [InlineData("isUI='1'", false, true)]
    [InlineData("escape='hold'", true, true)]
    public void EscapeIsForTheTopmostPanelThatTakesIt(string upperRule, bool lowerStays, bool upperStays)
    {
        // Layer 2 keeps this panel above the other one, although it is opened first.
        Declare<ViewA>($"layerIndex='2' {upperRule}");
        Declare<ViewB>();
        var upper = Show<ViewA>();
        var lower = Show<ViewB>();
        Frames(30);

        Views.Escape();
        // With no rule the upper panel closes. With escape='pass' or isUI='1' the key goes on to
        // the lower one, and with 'hold' the upper panel stays and the key stops there.
        Assert.Equal((lowerStays, upperStays), (lower.state == VState.appeared, upper.state == VState.appeared));
    }

    [Theory]
    [InlineData(false, "OnDisappearStart OnDisappearDone OnDestroyStart")]
    [InlineData(true, "OnDisappearDone OnDestroyStart")]
    public void LeavingAWorldLetsAViewFinishDisappearing(bool wasLeaving, string hooks)
    {
        Declare<ViewA>("showStyle='1'");
        var view = Show<ViewA>();
        if (wasLeaving) view.HideSelf();
        // In the second case OnDisappearStart has already run and is wiped here, so only the
        // remaining hooks may follow. They must come within DestroyPassingViews itself, as no
        // frame passes.
        log.Clear();

        Views.DestroyPassingViews();
        Assert.Equal(hooks, Taken());
    }

    [Fact]
    public void HooksAndNotificationsComeInOrderEvenInAPausedGame()
    {
        Clock.Scale = 0;
        Declare<ViewA>("showStyle='1'");
        // Observers are registered under the field's name rather than its value, so a NOTI_
        // constant whose value differs from its name would go unheard here.
        foreach (var constant in typeof(ViewCore).GetFields().Where(field => field.Name.StartsWith("NOTI_")))
            Facade.Instance.AddObserver(constant.Name, _ => log.Add(constant.Name["NOTI_".Length..]));

        var view = Show<ViewA>();
        Seconds(0.4f);
        Assert.Equal("VIEW_PREINIT_START OnInitDone VIEW_APPEAR_START OnAppearStart SHOW_PANEL", Taken());
        // While the transition runs, a mask lies over the screen and takes the pointer. It is
        // still there at 0.4 seconds and gone by 0.45, together with OnAppearDone.
        Assert.Equal("MaskClickImage", Pointers.NodeAt(new(5, 5))?.Name);
        Seconds(0.05f);
        Assert.Equal("OnAppearDone VIEW_APPEAR_DONE", Taken());
        Assert.Null(Pointers.NodeAt(new(5, 5)));

        // Showing an open view skips initialisation and transition, so the appearance is complete
        // before SHOW_PANEL instead of after it.
        Show<ViewA>();
        Assert.Equal("VIEW_PREINIT_START VIEW_APPEAR_START OnAppearStart OnAppearDone VIEW_APPEAR_DONE SHOW_PANEL", Taken());

        view.HideSelf();
        Seconds(0.4f);
        Assert.Equal(
            "VIEW_DISAPPEAR_START OnDisappearStart HIDE_PANEL OnDisappearDone "
            + "VIEW_DESTROY_START OnDestroyStart VIEW_DISAPPEAR_DONE", Taken());
        Assert.False(view.Alive());
    }

    [Fact]
    public void AnInterruptedTransitionLeavesNothingBehind()
    {
        Declare<ViewA>("showStyle='3' cache='1' bgStyle='7'");
        var view = Show<ViewA>();
        Frames(5);
        view.HideSelf();
        Frames(5);
        Show<ViewA>();
        Seconds(1);
        // The first show has no OnAppearDone because hiding cut it short. The second show
        // completes the running disappearance before it starts to appear.
        Assert.Equal("OnInitDone OnAppearStart OnDisappearStart OnDisappearDone OnAppearStart OnAppearDone", Taken());
        // Position and opacity must return to their resting values, and the blur stands at 1
        // although the panel was shown twice.
        Assert.Equal((Vector3.Zero, 1, 1),
            (view.skin.LocalPosition, view.skin.Get<OpacityGroup>()!.Alpha, Views.UIRootCanvas.Blur));
        Assert.Equal("BGImage", Pointers.NodeAt(new(5, 5))?.Name);

        view.HideSelf(hideStyle: HideStyle.Empty);
        Seconds(1);
        Assert.Equal(0, Views.UIRootCanvas.Blur);
    }

    [Fact]
    public void APanelOnItsWayOutDoesNotTakeItsSuccessorAlong()
    {
        Declare<ViewA>("showStyle='1'");
        var first = Show<ViewA>();
        first.HideSelf();
        var second = Show<ViewA>();
        // Hides the old instance again while its successor of the same type is open. Hiding and
        // the final clean-up must go by instance, since going by name would close the second
        // panel.
        first.HideSelf();
        Seconds(1);
        Assert.Equal((false, second), (first.Alive(), Views.GetActiveView<ViewA>()));
    }

    [Fact]
    public void AViewThatPreparesItselfAppearsOnceWithTheLatestArguments()
    {
        Declare<SlowView>();
        var view = Show<SlowView>(1);
        Show<SlowView>(2);
        Facade.Instance.PostNotification("prepared");
        // The second show arrives during preparation: it only replaces the arguments, so the hooks
        // run once with 2. One complaint is expected along the way.
        Assert.Equal(("OnInitDone OnAppearStart OnAppearDone", 2, 1), (Taken(), view.args[0], Complaints.Count));
    }

    [Fact]
    public void AViewThatIsHiddenBecauseItOpensIsNotToldToAppear()
    {
        Declare<ViewA>("cache='1'");
        // Hides the view from inside its own opening, after the notification but before
        // OnAppearStart. The opening must notice this and stop, so no appear hook follows.
        Facade.Instance.AddObserver(ViewCore.NOTI_VIEW_APPEAR_START, _ => Views.HideView(nameof(ViewA)));
        Show<ViewA>();
        Assert.Equal("OnInitDone OnDisappearStart OnDisappearDone", Taken());
    }

    [Fact]
    public void AViewThatIsHiddenAlreadyIsNotHiddenAgain()
    {
        Declare<ViewA>("cache='1'");
        var view = Show<ViewA>();
        view.HideSelf();
        log.Clear();
        Facade.Instance.AddObserver(ViewCore.NOTI_HIDE_PANEL, _ => log.Add("hidden"));

        view.HideSelf();
        Assert.Equal("", Taken());
    }

    [Fact]
    public void ScenesGoBackWithTheirArgumentsAndSurviveAFailedSwitch()
    {
        Declare<ViewA>(isScene: true);
        Declare<ViewB>("backScenes='ViewA' showStyle='1'", isScene: true);
        Declare<ViewC>("res='nowhere'", isScene: true);
        var a = Show<ViewA>("first");
        var b = Show<ViewB>();
        // The old scene stays active under the new one until the transition is over.
        Assert.True(a.active);
        Seconds(0.5f);
        Assert.False(a.active);

        Show<ViewC>();
        // ViewC's skin cannot be loaded, so the current scene stays as it was and no click mask
        // may be left over the screen.
        Assert.Same(b, Views.currentScene);
        Assert.Null(Pointers.NodeAt(new(5, 5)));

        b.Back();
        Seconds(0.5f);
        // Going back shows the same ViewA object with its first arguments, destroys the uncached
        // ViewB and uses up the back entry.
        Assert.Equal((a, true, "first", false, 0), (Views.currentScene, a.active, a.args[0], b.Alive(), Views.BackStackCount));
    }

    [Fact]
    public void TheSceneComesBackWithTheLastOverlayAndTheFrameRateWithIt()
    {
        Declare<ViewA>(isScene: true);
        App.TargetFrameRate = 60;
        Declare<ViewB>("overlayScene='1' fps='30'");
        Declare<ViewC>("overlayScene='1' fps='45'");
        var scene = Show<ViewA>();
        var b = Show<ViewB>();
        var c = Show<ViewC>();
        // Showing an open overlay again must not count it twice, because the single hide below has
        // to bring the scene back.
        Show<ViewC>();
        b.HideSelf();
        Assert.Equal((false, 75), (scene.active, App.TargetFrameRate));
        c.HideSelf();
        Assert.Equal((true, 60), (scene.active, App.TargetFrameRate));
    }

    [Fact]
    public void PanelsStackByLayerThenByArrivalAndTheCleanUpKeepsTheCached()
    {
        Declare<ViewA>("layerIndex='7' isUI='1'");
        Declare<ViewB>("cache='1'");
        Declare<ViewC>("cache='4'");
        var a = Show<ViewA>();
        var b = Show<ViewB>();
        var c = Show<ViewC>();
        // The argument names a view to leave out. Layer 7 puts a on top, and without it c wins
        // over b by having arrived later.
        Assert.Equal((a, c), (Views.GetTopVIew(), Views.GetTopVIew(nameof(ViewA))));
        Show<ViewB>();
        Assert.Same(b, Views.GetTopVIew(nameof(ViewA)));
        Assert.Equal(11, b.skin.Find("part")!.Get<CanvasOrder>()!.Order);

        Views.HideAllPanelViews();
        Facade.Instance.GC(immediate: true);
        Frames(2);
        // The isUI panel is not hidden by HideAllPanelViews. Of the two that are, b survives the
        // collection pass with cache 1, while c with cache 4 is destroyed by it.
        Assert.Equal((true, false, true, false), (a.active, b.active, b.Alive(), c.Alive()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AViewDestroyedWithoutBeingHiddenGivesEverythingBack(bool throughItsObject)
    {
        Declare<ViewA>(isScene: true);
        Declare<ViewB>("overlayScene='1' bgStyle='7' cache='1'");
        Declare<ViewC>("cache='4'");
        var scene = Show<ViewA>();
        var doomed = Show<ViewB>();
        var kept = Show<ViewC>();
        kept.HideSelf();
        // Marks the hub busy, which holds back the collection pass. Destroying the view must
        // release this, as the test does not do so itself.
        doomed.CPUBusyAdd();
        if (throughItsObject) doomed.Object.Destroy();
        else doomed.DisposeImmediate();
        Seconds(1);
        Assert.Equal((true, 0), (scene.active, Views.UIRootCanvas.Blur));

        Facade.Instance.OnThreadingTimer();
        Frames(3);
        Assert.False(kept.Alive(), "The collection pass is no longer held back.");
        Assert.NotSame(doomed, Show<ViewB>());
    }

    [Fact]
    public void APanelWhoseSkinLiesInABundleWaitsAndThenFails()
    {
        Declare<ViewA>("ab='Extra|skin'");
        Facade.Instance.AddObserver(ViewCore.NOTI_VIEW_INIT_FAIL, _ => log.Add("failed"));
        var view = Show<ViewA>();
        Assert.Equal(VState.initing, view.state);
        Frames(4);
        // OnInitDone is absent because the skin never arrived, yet the closing hooks still run,
        // and the failure is announced after them.
        Assert.Equal(("OnDisappearStart OnDisappearDone OnDestroyStart failed", false), (Taken(), view.Alive()));
    }

    [Theory]
    [InlineData(BgStyle.None_Close, false, true)]
    [InlineData(BgStyle.BlackAlpha_Close, false, true)]
    [InlineData(BgStyle.BlackAlpha_Modal, true, false)]
    [InlineData(BgStyle.Blur_Close, true, true)]
    public void ATouchBesideAPanelClosesItByItsStyleAndAHintSaysSo(BgStyle style, bool stays, bool hints)
    {
        ViewBase.SetClickCloseTips(new SceneObject("hint"), new(1, 2, 0));
        Declare<ViewA>($"bgStyle='{(int)style}'");
        var view = Show<ViewA>();
        var hint = view.clickCloseTipsGameObject;
        Assert.Equal(hints, hint is { ActiveInHierarchy: true, Position.X: > 0.99f and < 1.01f });

        InputFeed.MoveMouse(new(5, 5));
        // Press and release at the same point, away from the panel, make up the click on its
        // background.
        InputFeed.Press(MouseButton.Left);
        InputFeed.Release(MouseButton.Left);
        Frames(4);
        Assert.Equal((stays, hints), (view.Alive(), hint.Alive()));
    }

    [Theory]
    [InlineData("Thornveil/Audio/UI/UI_Panel_Open_1", "Thornveil/Audio/UI/UI_Panel_Open_1")]
    [InlineData("", null)]
    public void APanelBringsItsOwnMusicAndGivesTheScenesBack(string music, string? heard)
    {
        const string SceneMusic = "Thornveil/Audio/UI/UI_Click_1";
        Declare<ViewA>($"music='{SceneMusic}'", isScene: true);
        Declare<ViewB>($"music='{music}'");
        Show<ViewA>();
        var panel = Show<ViewB>();
        Assert.Equal(heard, SoundFacade.Instance.GetCrtMusicName());
        // Closing the panel alone must restore the scene's music, without the scene being shown
        // again.
        panel.HideSelf();
        Assert.Equal(SceneMusic, SoundFacade.Instance.GetCrtMusicName());
    }

    [Fact]
    public void SwappedPanelsChangePlacesForTheMouseWithAndWithoutOrdersOfTheirOwn()
    {
        Declare<ViewA>("bgStyle='1'");
        Declare<ViewB>("bgStyle='1'");
        var a = Show<ViewA>();
        var b = Show<ViewB>();
        foreach (var onTop in new ViewBase[] { a, b, a })
        {
            // Each swap reverses the order left by the previous round, starting with b on top, so
            // the loop expects a, b, a. The order components are switched on only for the rounds
            // with a on top.
            ViewLayers.SwapChild(a.Object, b.Object);
            Views.sortingCanvasEnable = onTop == a;
            Frames();
            Assert.Equal((onTop, onTop.Object), (Views.GetTopVIew(), Pointers.NodeAt(new(5, 5))?.Parent));
            Assert.Equal(onTop == a, onTop.Object.Get<CanvasOrder>() is not null);
        }
    }

    [Theory]
    [InlineData("0", 567)]
    [InlineData("1", 640)]
    public void TagsFileNodesAndDragTheSkin(string dragOut, float reached)
    {
        Declare<ViewA>($"dragOut='{dragOut}'");
        var view = Show<ViewA>();
        // A lookup by the end of the tag and the name, which matches the node "[Text]Title".
        Assert.NotNull(view.FindInTag<Label>("]Title"));
        InputFeed.MoveMouse(new(667, 375));
        InputFeed.Press(MouseButton.Left);
        // The first move of 20 only starts the drag, and the second carries the skin 1327 - 687 =
        // 640. With dragOut 0 it stops at 567, which is 667 less half the skin's width of 200.
        foreach (int x in new[] { 687, 1327 })
        {
            InputFeed.MoveMouse(new(x, 375));
            Frames(2);
        }
        Assert.Equal(reached, view.skin.LocalPosition.X, tolerance: 0.01f);
    }

    /// <summary>
    /// The three cases are a cache that is no number, an ab without the bar between bundle and
    /// asset, and an empty class name. All are well-formed XML, so the exception comes from reading
    /// the entry, not from parsing.
    /// </summary>
    [Theory]
    [InlineData("cache='x'")]
    [InlineData("ab='bundle'")]
    [InlineData("csName=''")]
    public void AMalformedEntryStopsTheRegistry(string attributes) =>
        Assert.Throws<ContentException>(() => Declare<ViewA>(attributes));
}
