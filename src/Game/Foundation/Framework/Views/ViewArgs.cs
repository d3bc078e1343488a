namespace Vesk.Framework;

/// <summary>All that a view is opened with. It names the view as the registry does, so the opener needs no view class.</summary>
public abstract record ViewArgs(string View)
{
    public void Show() => Facade.Instance.ViewCore.ShowView(View, this);
}

/// <summary>A view that is opened with arguments.</summary>
public abstract class ViewBase<TArgs> : ViewBase where TArgs : ViewArgs
{
    /// <summary>Those of the latest show.</summary>
    public TArgs Args => args is [TArgs given] ? given : DefaultArgs;

    /// <summary>For a view that can also be shown by its name alone.</summary>
    protected virtual TArgs DefaultArgs =>
        throw new InvalidOperationException($"{attri.name} must be shown with one {typeof(TArgs).Name}.");
}
