using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

public enum VState
{
    undefined, preiniting, initing, postiniting, appearing, appeared, disappearing, disappeared, destroying, destroyed,
}

/// <summary>
/// The base of every scene and panel. A view finds its nodes in <see cref="OnInitDone"/>, fills itself when it
/// appears, and handles clicks in <see cref="OnCLK"/>. This file: what a view works with.
/// </summary>
public partial class ViewBase : BaseMono
{
    /// <summary>Keeps a touch on the background from closing the view.</summary>
    protected internal bool bgClickCloseDisable;

    public ViewAttri attri { get; internal set; } = null!;

    /// <summary>The root of the view's nodes; there from <see cref="OnInitDone"/> on.</summary>
    public SceneObject skin { get; private set; } = null!;

    /// <summary>Those of the latest show.</summary>
    public object?[] args { get; private set; } = [];

    /// <summary>The latest show brought different objects from the one before.</summary>
    public bool argsChanged { get; private set; }

    public bool inited { get; private set; }

    public bool active { get => Object.Active; set => Object.Active = value; }
    public bool skinActive { get => skin.Alive() && skin.Active; set => skin?.Active = value; }
    public bool isPreiniting => state == VState.preiniting;
    public bool isPostiniting => state == VState.postiniting;

    public Vector2 GetSkinTransSize() => skin?.Get<LayoutBox>()?.SizeDelta ?? Vector2.Zero;

    /// <summary>Closes a panel; a scene only goes when another comes.</summary>
    public void HideSelf(bool forceDestroy = false, HideStyle hideStyle = HideStyle.Undefined)
    {
        if (!attri.isScene) Views?.Hide(this, forceDestroy, hideStyle);
    }

    public void Back()
    {
        if (attri.isScene) Views?.GoBackScene();
        else HideSelf();
    }

    /// <summary>The node at a path below the skin.</summary>
    /// <exception cref="InvalidOperationException">The skin has none there.</exception>
    protected SceneObject Find(string path) =>
        skin.Find(path) ?? throw new InvalidOperationException($"The skin of {attri.name} has no node \"{path}\".");

    /// <inheritdoc cref="Find"/>
    protected T Find<T>(string path) where T : class =>
        Find(path).Get<T>() ?? throw new InvalidOperationException($"\"{path}\" of {attri.name} has no {typeof(T).Name}.");

    /// <summary>
    /// A view that must prepare something first overrides this and calls <see cref="PreinitDone"/> when it is ready.
    /// </summary>
    protected virtual void OnPreinitStart()
    {
        if (!attri.isLua) PreinitDone();
    }

    protected virtual void OnPreinitDone() { }
    protected virtual void OnInitStart() { }

    /// <summary>Once for each view object: the skin is loaded.</summary>
    protected virtual void OnInitDone() { }

    /// <summary>Like <see cref="OnPreinitStart"/>, with the skin at hand.</summary>
    protected virtual void OnPostinitStart()
    {
        if (!attri.isLua) PostinitDone();
    }

    protected virtual void OnPostinitDone() { }
    protected virtual void OnAppearStart() { }
    protected virtual void OnAppearDone() { }
    protected virtual void OnDisappearStart() { }
    protected virtual void OnDisappearDone() { }

    protected virtual void OnDestroyStart() { }

    /// <summary>Esc was pressed, and this view is the topmost that takes it; a scene gets it when no panel does.</summary>
    protected internal virtual void OnEscape() => HideSelf();

    /// <summary>A node with "[CLK]" or "[OnClick]" in its name was clicked.</summary>
    protected virtual void OnCLK(SceneObject target) { }
}
