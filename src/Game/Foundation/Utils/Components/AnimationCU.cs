using Engine.Scene;

namespace Vesk.Utils;

/// <summary>A flip book of scene objects, turned by animation events and buttons.</summary>
public sealed class AnimationCU : Behaviour
{
    public List<SceneObject> gameObjects = [];
    public int index;

    public void ResetAni() => TurnTo(0);

    /// <summary>The next page; after the last comes the first.</summary>
    public void Switch() => TurnTo(index + 1);

    public void ShowNameGo(string name) => SetActive(true, name);
    public void HideNameGo(string name) => SetActive(false, name);
    public void ShowAll() => SetActive(true);
    public void HideAll() => SetActive(false);

    void TurnTo(int page)
    {
        if (gameObjects.Count == 0) return;
        gameObjects[index % gameObjects.Count].Active = false;
        index = page % gameObjects.Count;
        gameObjects[index].Active = true;
    }

    void SetActive(bool active, string? name = null)
    {
        foreach (var page in gameObjects)
            if (name is null || page.Name == name) page.Active = active;
    }
}
