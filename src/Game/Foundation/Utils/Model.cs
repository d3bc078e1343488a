namespace Vesk.Utils;

/// <summary>Health and warmth change in many frames, so a change of a number is reported without allocating.</summary>
public readonly struct ValueChangeEventArgs(string key, object? oldValue, object? newValue)
{
    readonly object? before = oldValue, after = newValue;
    readonly (float Before, float After)? numbers;

    public ValueChangeEventArgs(string key, float oldValue, float newValue) : this(key, null, null) =>
        numbers = (oldValue, newValue);

    public string key { get; } = key;
    public object? oldValue => numbers?.Before ?? before;
    public object? newValue => numbers?.After ?? after;
}

public sealed class ModelEventArgs(string type, params object?[] args) : EventArgs
{
    public string type { get; } = type;
    public object?[] args { get; } = args;
}

/// <summary>Data that views show: they subscribe while they are open and hear of every change.</summary>
public class Model
{
    /// <summary>One property has a new value.</summary>
    public event EventHandler<ValueChangeEventArgs>? ValueChangeEvent;

    /// <summary>Something with a name has happened.</summary>
    public event EventHandler<ModelEventArgs>? Event;

    public void DispatchValueChangeEvent(string key, object? oldValue, object? newValue) =>
        ValueChangeEvent?.Invoke(this, new(key, oldValue, newValue));

    public void DispatchValueChangeEvent(ValueChangeEventArgs args) => ValueChangeEvent?.Invoke(this, args);

    public void DispatchEvent(string type, params object?[] args) => Event?.Invoke(this, new(type, args));

    public void DispatchEvent(ModelEventArgs args) => Event?.Invoke(this, args);

    /// <summary>Drops every subscriber.</summary>
    public virtual void Dispose()
    {
        ValueChangeEvent = null;
        Event = null;
    }

    /// <summary>The body of a setter: <c>set => Set(ref field, value, "hp");</c>. True when the value was a new one.</summary>
    protected bool Set<T>(ref T stored, T value, string key)
    {
        if (EqualityComparer<T>.Default.Equals(stored, value)) return false;
        var old = stored;
        stored = value;
        ValueChangeEvent?.Invoke(this, old is float from && value is float to ? new(key, from, to) : new(key, old, value));
        return true;
    }
}
