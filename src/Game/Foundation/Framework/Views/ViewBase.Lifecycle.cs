using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

// The way through the states, in order.
public partial class ViewBase
{
    const float DestroyDelay = 0.01f;

    ViewTransition? transition;
    ViewBaseBG? bg;
    bool destroyAfterDisappear, overlaysScene;

    public VState state
    {
        get;
        private set
        {
            field = value;
            RefreshBusy();
        }
    }

    /// <summary>For the view core; everyone else calls <see cref="ViewCore.ShowView"/>.</summary>
    internal void Show(object?[] newArgs)
    {
        // A view that is on its way out finishes that first, so that its hooks always come in pairs.
        if (state == VState.disappearing) DisappearDone();

        argsChanged = !args.SequenceEqual(newArgs, ReferenceEqualityComparer.Instance);
        args = newArgs;
        if (isPreiniting)
        {
            Log.Warning($"V正在预准备中，此时再次打开该V，忽略上一次打开行为。{attri.name}");
            return;
        }

        whileShown.Dispose();
        transition?.Stop();
        active = true;
        if (TryEnter(VState.preiniting, ViewCore.NOTI_VIEW_PREINIT_START)) OnPreinitStart();
    }

    public void PreinitDone()
    {
        if (!Require(isPreiniting, "当前不在 preinit 阶段，无法执行 PreinitDone")) return;
        OnPreinitDone();
        if (isPreiniting) Init();
    }

    public void PreinitFail()
    {
        if (Require(isPreiniting, "当前不在 preinit 阶段，无法执行 PreinitFail")) Fail();
    }

    public void PostinitDone()
    {
        if (!Require(isPostiniting, "当前不在postinit阶段，无法执行 PostinitDone")) return;
        OnPostinitDone();
        if (isPostiniting) Appear();
    }

    public void PostinitFail()
    {
        if (Require(isPostiniting, "当前不在postinit阶段，无法执行 PostinitFail")) Fail();
    }

    /// <summary>For the view core; everyone else calls <see cref="HideSelf"/>.</summary>
    internal void Hide(bool cache, HideStyle hideStyle = HideStyle.Undefined)
    {
        destroyAfterDisappear = !cache;
        if (state is VState.disappearing or >= VState.destroying) return;

        clickCloseTipsGameObject?.Active = false;
        DisappearStart();
        if (state != VState.disappearing) return;
        if (!skinActive)
        {
            DisappearDone();
            return;
        }

        UndoFrameRate();
        OverlayScene(false);
        PlayClosingSounds();
        transition!.Disappear(hideStyle == HideStyle.Undefined ? attri.hideStyle : hideStyle, DisappearDone);
    }

    /// <summary>Goes through what is left of its way out without waiting for a transition.</summary>
    internal void DisappearAndDispose()
    {
        if (state is VState.appearing or VState.appeared) DisappearStart();
        if (state == VState.disappearing) DisappearDone();
        DisposeImmediate();
    }

    public void DisposeImmediate()
    {
        if (state >= VState.destroying) return;
        state = VState.destroying;
        Announce(ViewCore.NOTI_VIEW_DESTROY_START);
        OnDestroyStart();
        transition?.Stop();
        ReturnClickCloseTips();
        GiveBack();

        // For the frame that is left to it, it must neither run nor be clicked.
        Object.Active = false;
        Object.Destroy(DestroyDelay, unscaled: true);
        state = VState.destroyed;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        GiveBack();
    }

    /// <summary>Releases all that the view holds outside itself, since it may be destroyed without being hidden.</summary>
    void GiveBack()
    {
        whileShown.Dispose();
        untilDestroyed.Dispose();
        Views?.Forget(this);
        bg?.StopBlurring();
        OverlayScene(false);
        UndoFrameRate();
        CPUBusyClear();
    }

    // Every hook may hide or show the view, so each step checks whether it is still its turn.
    void Init()
    {
        state = VState.initing;
        if (inited)
        {
            Postinit();
            return;
        }

        OnInitStart();
        bg ??= new(this);
        if (attri.abName is null) OnSkinLoaded(ResFacade.Load<SceneObject>(attri.resPath!));
        else ABFacade.Instance.LoadAssetAsync<SceneObject>(attri.abName, attri.assetName!, (found, _, _) => OnSkinLoaded(found));
    }

    void OnSkinLoaded(SceneObject? template)
    {
        if (state != VState.initing || !Object.Alive()) return;
        if (template is null)
        {
            Log.Error($"ViewBase初始化Skin失败,资源错误，abName={attri.abName},assetName={attri.assetName} resPath={attri.resPath}");
            Fail();
            return;
        }

        PutOnSkin(template);
        transition = new(this, bg!);
        inited = true;
        OnInitDone();
        if (state == VState.initing) Postinit();
    }

    void Postinit()
    {
        state = VState.postiniting;
        OnPostinitStart();
    }

    void PutOnSkin(SceneObject template)
    {
        skin = template.Instantiate(Object);
        skin.Name = attri.name;
        skin.Layer = Object.Layer;
        skin.Active = false;
        skin.ToLocalDefault();
        if (attri.adaptiveScreen && skin.Get<LayoutBox>() is { } root) root.Stretch();
        else if (attri.adaptiveScreen) Log.Error($"窗口没有自适应RectTransform,name={attri.name}");
        RefreshBusy();
        InitTag();
    }

    void Fail()
    {
        HideSelf();
        // A scene cannot be hidden. It stays, but must not go on blocking the one that the player is still in.
        if (attri.isScene)
        {
            state = VState.undefined;
            active = false;
        }
        Announce(ViewCore.NOTI_VIEW_INIT_FAIL);
    }

    void Appear()
    {
        if (TryEnter(VState.appearing, ViewCore.NOTI_VIEW_APPEAR_START)) OnAppearStart();
        if (state != VState.appearing) return;
        if (skinActive)
        {
            AppearDone();
            return;
        }

        skinActive = true;
        PlayOpeningSounds();
        transition!.Appear(attri.showStyle, AppearDone);
    }

    void AppearDone()
    {
        if (state != VState.appearing) return;
        ApplyFrameRate();
        OverlayScene(attri is { overlayScene: true, isScene: false });
        ShowClickCloseTips();
        state = VState.appeared;
        OnAppearDone();
        Announce(ViewCore.NOTI_VIEW_APPEAR_DONE);
    }

    void DisappearStart()
    {
        if (TryEnter(VState.disappearing, ViewCore.NOTI_VIEW_DISAPPEAR_START)) OnDisappearStart();
        if (state == VState.disappearing) whileShown.Dispose();
    }

    void DisappearDone()
    {
        transition?.Stop();
        bg?.FadeOut(0);
        skinActive = false;
        active = false;
        state = VState.disappeared;
        OnDisappearDone();
        if (destroyAfterDisappear) DisposeImmediate();
        if (HasFacade && (destroyAfterDisappear || attri.cacheType != ViewCacheType.CacheView)) facade.GC();
        Announce(ViewCore.NOTI_VIEW_DISAPPEAR_DONE);
    }

    void OverlayScene(bool overlays)
    {
        if (overlaysScene == overlays) return;
        overlaysScene = overlays;
        if (overlays) Views?.StartOverlayScene();
        else Views?.EndOverlayScene();
    }

    /// <summary>False when a listener has hidden or shown the view in response.</summary>
    bool TryEnter(VState next, string notification)
    {
        state = next;
        Announce(notification);
        return state == next;
    }

    void Announce(string notification) => PostNotification(notification, attri.name, this);

    static bool Require(bool condition, string warning)
    {
        if (!condition) Log.Warning(warning);
        return condition;
    }
}
