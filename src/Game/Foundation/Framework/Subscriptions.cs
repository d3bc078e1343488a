namespace Vesk.Framework;

/// <summary>
/// Listeners and other things that end together. Disposing gives them up, newest first; it can then be used again.
/// </summary>
public sealed class Subscriptions : IDisposable
{
    readonly Stack<Action> endings = [];

    /// <summary>Listens to an event: <c>Listen(bag, nameof(bag.onItemChanged), OnItemChanged)</c>.</summary>
    /// <param name="source">The event's owner; for a static event its type.</param>
    /// <exception cref="ArgumentException">There is no such event, or the handler does not fit it.</exception>
    public void Listen(object source, string eventName, Delegate handler)
    {
        var type = source as Type ?? source.GetType();
        var found = type.GetEvent(eventName) ?? throw new ArgumentException($"{type.Name} has no public event {eventName}.");
        var fitted = Delegate.CreateDelegate(found.EventHandlerType!, handler.Target, handler.Method, throwOnBindFailure: false)
            ?? throw new ArgumentException($"{eventName} wants a {found.EventHandlerType}, not a {handler.GetType()}.");
        found.AddEventHandler(source, fitted);
        Defer(() => found.RemoveEventHandler(source, fitted));
    }

    /// <summary>Observes a notification of the facade.</summary>
    public void AddObserver(string name, Delegates.D_ParamsObj observer)
    {
        var facade = Facade.Instance;
        facade.AddObserver(name, observer);
        Defer(() => facade.RemoveObserver(name, observer));
    }

    public T Own<T>(T part) where T : IDisposable
    {
        Defer(part.Dispose);
        return part;
    }

    public void Defer(Action ending) => endings.Push(ending);

    public void Dispose()
    {
        while (endings.TryPop(out var ending)) ending();
    }
}
