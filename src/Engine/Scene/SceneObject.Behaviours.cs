using Engine.Resources;

namespace Engine.Scene;

// What an object does. Look-ups take any class or interface and find disabled behaviours and inactive objects too.
public sealed partial class SceneObject
{
    readonly List<Behaviour> behaviours = [];

    public IReadOnlyList<Behaviour> Behaviours => behaviours;

    public T Add<T>() where T : Behaviour, new() => Add(new T());

    public Behaviour Add(Type type) => Add(TypeRegistry.Create<Behaviour>(type));

    /// <summary>On an active object the behaviour's creation and enabling hooks run inside this call.</summary>
    public T Add<T>(T behaviour) where T : Behaviour
    {
        behaviour.Object = this;
        behaviours.Add(behaviour);
        MarkChanged();
        behaviour.Refresh();
        return behaviour;
    }

    public T? Get<T>() where T : class
    {
        foreach (var behaviour in behaviours)
            if (behaviour is T found) return found;
        return null;
    }

    public T GetOrAdd<T>() where T : Behaviour, new() => Get<T>() ?? Add<T>();

    /// <summary>On this object or the nearest one above.</summary>
    public T? GetInParents<T>() where T : class => Get<T>() ?? Parent?.GetInParents<T>();

    /// <summary>On this object or the first one below, depth first.</summary>
    public T? GetInChildren<T>() where T : class => AllInChildren<T>().FirstOrDefault();

    public IEnumerable<T> AllInChildren<T>() where T : class => Walk().SelectMany(node => node.behaviours.OfType<T>());

    /// <summary>A deep copy, see <see cref="Behaviour"/> for what is copied. Its hooks run once all of it exists.</summary>
    public SceneObject Instantiate(SceneObject? parent = null)
    {
        var copier = new Copier();
        var copy = CopyInto(CreateTemplate(Name), copier);
        copier.CopySettings();

        copy.isDormant = false;
        copy.Parent = parent;
        copy.Siblings?.Add(copy);
        copy.Moved();
        copy.RefreshActivity();
        return copy;
    }

    internal void Forget(Behaviour behaviour)
    {
        behaviours.Remove(behaviour);
        MarkChanged();
    }

    SceneObject CopyInto(SceneObject copy, Copier copier)
    {
        copy.Active = Active;
        copy.Layer = Layer;
        copy.LocalPosition = LocalPosition;
        copy.LocalRotation = LocalRotation;
        copy.LocalScale = LocalScale;
        copier.Pair(this, copy);
        foreach (var behaviour in behaviours) copier.Pair(behaviour, copy.Add(behaviour.GetType()));
        foreach (var child in children) child.CopyInto(new(child.Name, copy), copier);
        return copy;
    }
}
