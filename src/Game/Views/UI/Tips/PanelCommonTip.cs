namespace Thornveil;

/// <summary>
/// A skin with no behaviour, which nothing shows. To tell the player something, call <see cref="TipsManager"/>.
/// </summary>
public sealed class PanelCommonTip : ViewBase;
