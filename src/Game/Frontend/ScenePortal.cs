namespace Thornveil;

/// <summary>The backdrop of the title and its menus.</summary>
public sealed partial class ScenePortal : ViewBase;
