namespace Thornveil;

/// <summary>The controllers to which a command can be sent, by the names of their classes.</summary>
public static class CtrlName
{
    public const string PoolCtrl = nameof(PoolCtrl), RenderCtrl = nameof(RenderCtrl);
    public const string WorldCtrl = nameof(WorldCtrl), ConsoleCtrl = nameof(ConsoleCtrl);
}
