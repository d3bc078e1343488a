namespace Vesk.Framework;

// A scene goes when the next one has appeared. One that the next may go back to waits on a stack.
public sealed partial class ViewCore
{
    /// <summary>The most recent first.</summary>
    readonly List<ViewBase> stack = [];

    /// <summary>The scene being left, while a switch is under way.</summary>
    ViewBase? previous;
    int overlaySceneCount;

    public ViewBase? currentScene { get; private set; }

    public int BackStackCount => stack.Count;

    public void GoBackScene()
    {
        if (currentScene is null) Log.Error("逻辑错误:第一个场景不能调用Back");
        else if (currentScene.attri.backScenes is null) Log.Error("逻辑错误:未配置backScenes的场景不能调用back功能");
        else if (stack is [var last, ..]) SwitchTo(last, last.args);
        else
        {
            Log.Warning("上一Scene未记录，不能返回。请检查当前场景是否开启backEnable");
            Log.Warning("Back时栈中没有场景");
        }
    }

    internal void StartOverlayScene()
    {
        overlaySceneCount++;
        if (overlaySceneCount == 1) currentScene?.Hide(cache: true);
    }

    internal void EndOverlayScene()
    {
        overlaySceneCount--;
        if (overlaySceneCount == 0) currentScene?.Show(currentScene.args);
    }

    void ShowScene(ViewAttri attri, int appointLayer, object?[] args)
    {
        if (currentScene?.attri.name == attri.name) Log.Warning($"试图切换场景至当前场景：{attri.name}");
        else SwitchTo(Load(attri, appointLayer), args);
    }

    void SwitchTo(ViewBase scene, object?[] args)
    {
        if (previous is not null)
        {
            Log.Error("逻辑有漏洞：上一场景未处理Hide，不能打开新的场景");
            return;
        }
        previous = currentScene;
        currentScene = scene;
        scene.Show(args);
    }

    void OnViewAppeared(params object?[] args)
    {
        if (currentScene is not { } scene || args[1] != scene) return;
        var left = previous;
        previous = null;
        if (left is not null) Leave(left, scene);
        facade.PostNotification(NOTI_SWITCH_SCENE, left?.attri.name, scene.attri.name);
    }

    void OnViewFailed(params object?[] args)
    {
        if (args[1] == currentScene && previous is not null) FallBackOnPreviousScene();
    }

    void FallBackOnPreviousScene()
    {
        currentScene = previous;
        previous = null;
    }

    void Leave(ViewBase left, ViewBase next)
    {
        // Coming back to a scene on the stack drops what lies before it, and keeps what lies behind it.
        bool mayComeBack = next.attri.backScenes?.Contains(left.attri.name) == true;
        int dropCount = stack.IndexOf(next);
        if (dropCount < 0) dropCount = mayComeBack ? 0 : stack.Count;
        var dropped = stack[..dropCount];
        stack.RemoveAll(scene => scene == next || dropped.Contains(scene));
        dropped.ForEach(Release);

        if (!mayComeBack)
        {
            Release(left);
            return;
        }
        stack.Insert(0, left);
        left.Hide(cache: true);
    }

    void Release(ViewBase scene)
    {
        if (!scene.attri.cache) Unregister(scene);
        scene.Hide(scene.attri.cache);
    }
}
