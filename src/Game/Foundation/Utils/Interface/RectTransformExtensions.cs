using Engine.Interface;

namespace Vesk.Utils;

/// <summary>Frequent small edits of a rectangle's size and place.</summary>
public static class RectTransformExtensions
{
    extension(LayoutBox rect)
    {
        public void SetSize(float width, float height) => rect.SizeDelta = new(width, height);
        public void SetWidth(float width) => rect.SizeDelta = rect.SizeDelta with { X = width };
        public void SetHeight(float height) => rect.SizeDelta = rect.SizeDelta with { Y = height };
        public void AddWidth(float width) => rect.SizeDelta += new Vector2(width, 0);
        public void AddHeight(float height) => rect.SizeDelta += new Vector2(0, height);
        public void SetAnchoredPosX(float x) => rect.AnchoredPosition = rect.AnchoredPosition with { X = x };
        public void SetAnchoredPosY(float y) => rect.AnchoredPosition = rect.AnchoredPosition with { Y = y };
    }
}
