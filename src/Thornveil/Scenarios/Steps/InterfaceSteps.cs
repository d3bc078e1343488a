using System.Globalization;
using System.Reflection;
using Engine.Input;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Vesk.Framework;

namespace Thornveil.Scenarios;

sealed class ClickStep() : Step("click VIEW/NODE", "click its middle; fails if it is covered. bag/ITEM is that item's slot")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        InputFeed.MoveMouse(InterfaceReadings.UncoveredMiddle(words));
        InputFeed.Press(MouseButton.Left);
        InputFeed.Release(MouseButton.Left);
        player.Frames(2);
    }
}

sealed class TypeStep() : Step("type TEXT", "write into the input field that has the focus")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        if (!TextInput.IsActive) throw new StepFailure("no input field has the focus");
        InputFeed.Type(words.Text());
        player.Frames(1);
    }
}

sealed class ShowStep() : Step("show VIEW [TEXT ...]", "show a view of the registry; the words begin its record of arguments")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        string name = words.Text();
        object?[] args = RecordOf(TypeRegistry.Find<ViewBase>(name)) is { } record ? [Fill(record, [.. words.Rest()])] : [];
        Facade.Instance.ViewCore.ShowView(name, args);
    }

    static Type? RecordOf(Type? view) =>
        view is null ? null : view.GenericTypeArguments.FirstOrDefault() ?? RecordOf(view.BaseType);

    static object Fill(Type record, string[] texts)
    {
        var constructor = record.GetConstructors().Single();
        return constructor.Invoke([.. constructor.GetParameters().Select(ValueOf)]);

        object? ValueOf(ParameterInfo parameter, int index)
        {
            if (index < texts.Length)
                return Convert.ChangeType(texts[index], parameter.ParameterType, CultureInfo.InvariantCulture);
            return parameter.HasDefaultValue ? parameter.DefaultValue : null;
        }
    }
}

sealed class InterfaceReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("view VIEW", "its state, such as appeared; hidden when it is not shown", words =>
            Facade.Instance.ViewCore.GetActiveView(words.Text())?.state.ToString() ?? "hidden"),
        new("text VIEW/NODE", "what a label or an input field says", words => TextOf(Node(words))),
        new("shown VIEW/NODE", "whether the node is active", words => Node(words).ActiveInHierarchy),
        new("zoom", "of the world's picture, from 0.6, near, to 1.5, far", _ => RenderManager.Instance.ViewScale),
        new("node x VIEW/NODE", "its distance from its anchor", words => Node(words).Box().AnchoredPosition.X),
        new("node scale VIEW/NODE", "how much it is enlarged", words => Node(words).LocalScale.X),
    ];

    /// <summary>
    /// After the view's name comes a path below its skin, or below any node in it. "bag/ITEM" is the first slot with that item.
    /// </summary>
    public static SceneObject Node(Words words)
    {
        if (words.Text().Split('/', 2) is not [var name, var path]) throw new StepFailure("a node is written VIEW/NODE");
        if (name == "bag")
        {
            name = nameof(SceneMain);
            path = $"slot{ItemProxy.Instance.FindSlot(item => $"{item.ItemId}" == path)}";
        }
        var view = Facade.Instance.ViewCore.GetActiveView(name) ?? throw new StepFailure($"{name} is not shown");
        return view.skin.Walk().Select(node => node.Find(path)).FirstOrDefault(found => found is not null)
            ?? throw new StepFailure($"{name} has no node \"{path}\"");
    }

    /// <summary>Of the node, on the screen.</summary>
    public static Vector2 UncoveredMiddle(Words words)
    {
        var node = Node(words);
        Layout.Update(Facade.Instance.ViewCore.UIRoot);
        var middle = node.Box().LocalToScreen(node.Box().Rect.Center)!.Value;
        var hit = Pointers.NodeAt(middle);
        if (hit?.IsWithin(node) != true)
            throw new StepFailure($"a pointer on {node.Name} meets {hit?.Path ?? "nothing"}");
        return middle;
    }

    static string TextOf(SceneObject node) =>
        node.Get<InputField>()?.Text ?? node.Get<Label>()?.Text ?? throw new StepFailure("it has no words");
}
