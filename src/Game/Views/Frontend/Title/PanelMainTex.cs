using Engine.Graphics;
using Engine.Interface;

namespace Thornveil;

/// <summary>The picture of the world, under all other views. It follows the resolution at which the world is drawn.</summary>
public sealed class PanelMainTex : ViewBase
{
    protected override void OnAppearStart()
    {
        if (PostEffectManager.Instance is not { } picture) return;
        ShowPicture(picture.GetSceneRT());
        Listen(picture, nameof(picture.OnResolutionChangeEvent), ShowPicture);
    }

    void ShowPicture(RenderTarget? picture)
    {
        var mainTex = Find<TextureImage>("MainTex");
        mainTex.Texture = picture;
        mainTex.Enabled = picture is not null;
    }
}

/// <summary>A scene for those who want none.</summary>
public sealed class SceneNothing : ViewBase;
