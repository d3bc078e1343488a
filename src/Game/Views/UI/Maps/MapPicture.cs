using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A part of the world on the <see cref="TextureImage"/> of its node: a pixel for each cell, and the markers.</summary>
public sealed class MapPicture : Behaviour
{
    /// <summary>A whole world is painted over a few frames, while its panel comes in.</summary>
    const int CellsAFrame = 200_000;

    /// <summary>The cells come from the bottom up, a texture's rows from the top down.</summary>
    static readonly Vector4 UpsideDown = new(0, 1, 1, -1);

    /// <summary>Marks the player. A child of this node.</summary>
    public LayoutBox playerIcon = null!;

    /// <summary>Copied for each marker. A child of this node.</summary>
    public SceneObject marker = null!;

    readonly List<MapMarker> markers = [];
    readonly List<Image> icons = [];
    PixelTexture? texture;
    Rect area;
    ReadOnlyMemory<MiniMapSystem.Color> source;
    int paintedRows;

    /// <summary>On a picture that is itself scaled, this keeps the icons at their size.</summary>
    public float IconScale
    {
        get;
        set
        {
            field = value;
            foreach (var icon in Object.Children) icon.LocalScale = new(value);
        }
    } = 1;

    /// <param name="colors">Those of the area's cells, row by row from the bottom.</param>
    public void Show(Rect cells, ReadOnlyMemory<MiniMapSystem.Color> colors)
    {
        area = cells;
        source = colors;
        paintedRows = 0;
        if (texture?.Size != area.Size) MakeTexture();
        PaintSomeRows();
        MapMarkerManager.CollectAllMarkers(area, markers);
        while (icons.Count < markers.Count) icons.Add(MakeIcon());
        for (int i = 0; i < icons.Count; i++)
        {
            icons[i].Object.Active = i < markers.Count;
            if (i >= markers.Count) continue;
            icons[i].Sprite = markers[i].Kind.Icon;
            Pin(icons[i].Box, markers[i].Position);
        }
    }

    public void ShowPlayer(Vector2 position) => Pin(playerIcon, position);

    protected override void OnUpdate() => PaintSomeRows();

    protected override void OnDestroy() => texture?.Dispose();

    void Pin(LayoutBox icon, Vector2 position) => icon.AnchorMin = icon.AnchorMax = (position - area.Min) / area.Size;

    Image MakeIcon()
    {
        var icon = marker.Instantiate(Object);
        playerIcon.Object.SiblingIndex = int.MaxValue;
        return icon.Get<Image>()!;
    }

    void MakeTexture()
    {
        texture?.Dispose();
        texture = new((int)area.Width, (int)area.Height, new(Blocky: true));
        var image = Object.Get<TextureImage>()!;
        image.Texture = texture;
        image.Part = UpsideDown;
    }

    void PaintSomeRows()
    {
        if (texture is null || paintedRows == texture.Height) return;
        int rows = Math.Min(texture.Height - paintedRows, CellsAFrame / texture.Width);
        var colors = source.Span.Slice(paintedRows * texture.Width, rows * texture.Width);
        var pixels = texture.Pixels.All[(paintedRows * texture.Width)..];
        for (int i = 0; i < colors.Length; i++) pixels[i] = new(colors[i].r, colors[i].g, colors[i].b, byte.MaxValue);
        texture.MarkChanged(paintedRows, rows);
        paintedRows += rows;
    }
}
