using Engine.Interface;

namespace Vesk.Utils;

/// <summary>Frequent small edits of a rectangle's size and place.</summary>
public static class RectTransformExtensions
{
    extension(LayoutBox box)
    {
        public void SetSize(float width, float height) => box.SizeDelta = new(width, height);
        public void SetWidth(float width) => box.SizeDelta = box.SizeDelta with { X = width };
        public void SetHeight(float height) => box.SizeDelta = box.SizeDelta with { Y = height };
        public void AddWidth(float width) => box.SizeDelta += new Vector2(width, 0);
        public void AddHeight(float height) => box.SizeDelta += new Vector2(0, height);
        public void SetAnchoredPosX(float x) => box.AnchoredPosition = box.AnchoredPosition with { X = x };
        public void SetAnchoredPosY(float y) => box.AnchoredPosition = box.AnchoredPosition with { Y = y };
    }
}
