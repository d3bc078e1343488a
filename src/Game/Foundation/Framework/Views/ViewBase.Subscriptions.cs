namespace Vesk.Framework;

// What a view listens to, owns or has borrowed is given up automatically. Taken in OnInitDone, it lasts until the view is
// destroyed; taken later, until the view begins to disappear or is shown anew.
public partial class ViewBase
{
    readonly Subscriptions untilDestroyed = new(), whileShown = new();

    Subscriptions Current => state == VState.initing ? untilDestroyed : whileShown;

    /// <inheritdoc cref="Subscriptions.Listen"/>
    protected void Listen(object source, string eventName, Delegate handler) => Current.Listen(source, eventName, handler);

    /// <inheritdoc cref="Subscriptions.AddObserver"/>
    protected void AddObserver(string name, Delegates.D_ParamsObj observer) => Current.AddObserver(name, observer);

    protected T Own<T>(T part) where T : IDisposable => Current.Own(part);

    /// <summary>For whatever else must be undone.</summary>
    protected void Defer(Action ending) => Current.Defer(ending);
}
