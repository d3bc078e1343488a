using Engine.Scene;

namespace Thornveil;

/// <summary>One button, which enters the world that was set.</summary>
public sealed class PanelCharacterSaveFile : ViewBase
{
    protected override void OnCLK(SceneObject target)
    {
        if (target.Name != "[CLK]game") return;
        ShowView(nameof(PanelLoading));
        HideSelf();
    }
}
