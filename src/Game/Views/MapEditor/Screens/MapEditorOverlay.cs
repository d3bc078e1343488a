using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.MapEditor;

/// <summary>A skin that lies over the editor's screens until it is answered.</summary>
sealed class MapEditorOverlay
{
    readonly SceneObject root;

    /// <param name="screen">The one that asks; the overlay goes with the scene that holds it.</param>
    public MapEditorOverlay(SceneObject screen, string skinName)
    {
        root = ResFacade.Instantiate($"UI/{skinName}", screen.Parent)!;
        root.Name = skinName;
        root.Add<Page>();
    }

    public T Find<T>(string name) where T : class => root.FindDeep(name)!.Get<T>()!;

    public void Wire(string name, Action action) => Find<Button>(name).Clicked += action;

    /// <summary>Wires the two buttons that end it. Enter and Esc do the same, even when no field has the focus.</summary>
    public void WireAnswers(string yes, Action confirm)
    {
        Wire("取消", Close);
        Wire(yes, confirm);
        root.Add(new AnswerKeys(confirm, Close));
    }

    public void Close()
    {
        root.Active = false;
        root.Destroy();
    }

    sealed class AnswerKeys(Action confirm, Action cancel) : Behaviour
    {
        protected override void OnUpdate()
        {
            if (TextInput.Composition != "") return;
            if (Keyboard.WasPressed(Key.Escape)) cancel();
            else if (Keyboard.WasEnterPressed) confirm();
        }
    }
}

static class MapEditorButtonBinder
{
    /// <summary>Makes the node a button, if it is not one yet.</summary>
    public static void Wire(this SceneObject node, Action action)
    {
        node.Get<Graphic>()?.TakesPointers = true;
        node.GetOrAdd<Button>().Clicked += action;
    }
}
