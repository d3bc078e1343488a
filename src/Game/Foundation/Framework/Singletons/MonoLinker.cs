using Engine.Hosting;
using Engine.Time;

namespace Vesk.Framework;

/// <summary>Hands the frame's calls on to plain objects. A callback added twice is called twice.</summary>
public sealed class MonoLinker : MonoSingle<MonoLinker>
{
    Delegates.D? onUpdate, onLateUpdate, onDestroy;
    Delegates.D_Float? onUpdateDeltaTime, onUpdateUnscaledDeltaTime;
    Delegates.D_Bool? onApplicationPause, onApplicationFocus;

    public void AddUpdate(Delegates.D func) => onUpdate += func;
    public void RemoveUpdate(Delegates.D func) => onUpdate -= func;
    public void AddUpdateDeltaTime(Delegates.D_Float func) => onUpdateDeltaTime += func;
    public void RemoveUpdateDeltaTime(Delegates.D_Float func) => onUpdateDeltaTime -= func;
    public void AddUpdateUnscaledDeltaTime(Delegates.D_Float func) => onUpdateUnscaledDeltaTime += func;
    public void RemoveUpdateUnscaledDeltaTime(Delegates.D_Float func) => onUpdateUnscaledDeltaTime -= func;
    public void AddLateUpdate(Delegates.D func) => onLateUpdate += func;
    public void RemoveLateUpdate(Delegates.D func) => onLateUpdate -= func;
    public void AddDestroy(Delegates.D func) => onDestroy += func;
    public void RemoveDestroy(Delegates.D func) => onDestroy -= func;
    public void AddApplicationPause(Delegates.D_Bool func) => onApplicationPause += func;
    public void RemoveApplicationPause(Delegates.D_Bool func) => onApplicationPause -= func;
    public void AddApplicationFocus(Delegates.D_Bool func) => onApplicationFocus += func;
    public void RemoveApplicationFocus(Delegates.D_Bool func) => onApplicationFocus -= func;

    protected override void OnCreate()
    {
        App.PauseChanged += OnApplicationPause;
        App.FocusChanged += OnApplicationFocus;
    }

    protected override void OnUpdate()
    {
        onUpdate?.Invoke();
        onUpdateDeltaTime?.Invoke(Clock.Delta);
        onUpdateUnscaledDeltaTime?.Invoke(Clock.UnscaledDelta);
    }

    protected override void OnLateUpdate() => onLateUpdate?.Invoke();

    protected override void OnDestroy()
    {
        App.PauseChanged -= OnApplicationPause;
        App.FocusChanged -= OnApplicationFocus;
        onDestroy?.Invoke();
    }

    void OnApplicationPause(bool paused) => onApplicationPause?.Invoke(paused);

    void OnApplicationFocus(bool focused) => onApplicationFocus?.Invoke(focused);
}
