using Engine.Graphics;
using Engine.Interface;

namespace Thornveil;

/// <summary>The picture of the world, under all other views. It follows the resolution at which the world is drawn.</summary>
public sealed class PanelMainTex : ViewBase
{
    TextureImage mainTex = null!;

    protected override void OnInitDone() => mainTex = Find<TextureImage>("MainTex");

    protected override void OnAppearStart()
    {
        if (PostEffectManager.Instance is not { } picture) return;
        ShowPicture(picture.GetSceneRT());
        Listen(picture, nameof(picture.OnResolutionChangeEvent), ShowPicture);
    }

    // A picture that nobody sees would still cost its memory, and a pass over the whole screen.
    protected override void OnLateUpdate() => mainTex.Enabled = mainTex.Texture is not null && !Screen.IsCovered;

    void ShowPicture(RenderTarget? picture) => mainTex.Texture = picture;
}

/// <summary>A scene for those who want none.</summary>
public sealed class SceneNothing : ViewBase;
