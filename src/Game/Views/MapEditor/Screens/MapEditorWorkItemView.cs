using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.MapEditor;

/// <summary>The card of one work. It owns the texture of its thumbnail.</summary>
public sealed class MapEditorWorkItemView : Behaviour
{
    public Button openButton = null!, duplicateButton = null!, renameButton = null!, deleteButton = null!;
    public Label nameText = null!, sizeText = null!;
    public Image thumbnail = null!;

    PixelTexture? texture;

    public void Show(MapPackageManifest work)
    {
        nameText.Text = work.displayName;
        sizeText.Text = $"{work.width}×{work.height}";
    }

    /// <summary>A damaged picture leaves the card as it is.</summary>
    public void ShowThumbnail(byte[] png)
    {
        if (Pixels.Decode(png) is not { } pixels) return;
        texture = new(pixels);
        thumbnail.Sprite = new("thumbnail", texture);
    }

    protected override void OnDestroy() => texture?.Dispose();
}
