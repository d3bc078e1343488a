using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>One of a row of things that are reached in turn: a quest, a reward of the encyclopedia.</summary>
readonly struct StepCell(SceneObject cell)
{
    public Image Icon => Part<Image>("iconImage");

    public static void ShowSelected(SceneObject cell, int index, bool isSelected)
    {
        cell.Find("bgImage")!.Active = !isSelected;
        cell.Find("highLightImage")!.Active = isSelected;
    }

    public void Show(string caption, bool isLocked, bool isMarked)
    {
        Part<Label>("nameText").Text = caption;
        Icon.Grey = isLocked;
        cell.Find("lockGO")!.Active = isLocked;
        cell.Find("completeGO")!.Active = isMarked;
    }

    public void ShowArrow(bool hasNext, bool isLit)
    {
        cell.Find("arrowImage")!.Active = hasNext;
        Part<Image>("arrowImage").SetSpriteWithAtlas(AtlasName.UI1, isLit ? "icon_arrow_0" : "icon_arrow_1");
    }

    T Part<T>(string name) where T : class => cell.Find(name)!.Get<T>()!;
}
