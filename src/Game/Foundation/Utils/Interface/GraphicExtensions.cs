using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>Greying and flashing of pictures and labels.</summary>
public static class GraphicExtensions
{
    static readonly Material ColorFlash = new("interface-flash");

    public static void ToGray(this Graphic graphic) => graphic.Grey = true;

    public static void BackGray(this Graphic graphic) => graphic.Grey = false;

    /// <summary>Greys every picture and label at and below the node.</summary>
    public static void ToGray(this SceneObject? node) => SetGrey(node, true);

    public static void BackGray(this SceneObject? node) => SetGrey(node, false);

    public static void ShowColorFlash(this Graphic graphic) => graphic.Material = ColorFlash;

    public static void HideColorFlash(this Graphic graphic)
    {
        if (graphic.Material == ColorFlash) graphic.Material = null;
    }

    static void SetGrey(SceneObject? node, bool grey)
    {
        foreach (var graphic in node?.AllInChildren<Graphic>() ?? []) graphic.Grey = grey;
    }
}
