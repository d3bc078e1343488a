namespace Engine.Scene;

/// <summary>A node of the one tree that holds world views and interface. This file: its place in the tree.</summary>
public sealed partial class SceneObject : SceneThing
{
    readonly List<SceneObject> children = [];

    /// <summary>A template, or a copy still being made: nothing below it is active.</summary>
    bool isDormant;

    public SceneObject(string name, SceneObject? parent = null) : this(name, parent, dormant: false) { }

    SceneObject(string name, SceneObject? parent, bool dormant)
    {
        Name = name;
        Parent = parent;
        isDormant = dormant;
        ActiveInHierarchy = ShouldBeActive;
        Siblings?.Add(this);
        parent?.MarkChanged();
    }

    public string Name { get; set; }
    public SceneObject? Parent { get; private set; }

    /// <summary>In drawing order, later on top.</summary>
    public IReadOnlyList<SceneObject> Children => children;

    /// <summary>Render layer, 0 to 31.</summary>
    public int Layer { get; set => Change(ref field, value); }

    /// <summary>A root with this flag outlives <see cref="SceneTree.Unload"/>.</summary>
    public bool Persistent { get; set; }

    /// <summary>Its own switch; see <see cref="ActiveInHierarchy"/> for the outcome.</summary>
    public bool Active
    {
        get;
        set
        {
            if (Change(ref field, value)) RefreshActivity();
        }
    } = true;

    public bool ActiveInHierarchy { get; private set; }

    /// <summary>Grows whenever this object or one below it changes, so that caches over a subtree know when to refresh.</summary>
    public int Revision { get; private set; }

    /// <summary>Setting it beyond either end means first or last.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings || !siblings.Remove(this)) return;
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            MarkChanged();
        }
    }

    /// <summary>The names from the root down, joined by slashes.</summary>
    public string Path => Parent is null ? Name : $"{Parent.Path}/{Name}";

    List<SceneObject>? Siblings => Parent?.children ?? (isDormant ? null : SceneTree.RootList);

    bool ShouldBeActive => Active && !isDormant && (Parent?.ActiveInHierarchy ?? true);

    /// <summary>The root of a tree that sleeps for good and serves as the pattern for <see cref="Instantiate"/>.</summary>
    public static SceneObject CreateTemplate(string name) => new(name, null, dormant: true);

    /// <summary>Becomes the last child of the parent, or a root.</summary>
    /// <param name="keepWorld">Stay where it is seen, instead of keeping the local values.</param>
    public void SetParent(SceneObject? parent, bool keepWorld = false)
    {
        if (parent == Parent) return;
        if (parent is not null && parent.IsWithin(this)) throw new InvalidOperationException($"{Path} cannot hang below itself.");

        var position = Position;
        var rotation = Rotation;
        var scale = Scale;
        Detach();
        Parent = parent;
        Siblings?.Add(this);
        Moved();
        if (keepWorld)
        {
            Position = position;
            Rotation = rotation;
            Scale = scale;
        }
        RefreshActivity();
    }

    public bool IsWithin(SceneObject ancestor) => this == ancestor || Parent?.IsWithin(ancestor) == true;

    /// <summary>By exact names, "a/b/c", inactive objects included. The empty path is this object.</summary>
    public SceneObject? Find(string path) => path == "" ? this : FindAmong(children, path);

    /// <summary>The first object of this name anywhere below, depth first.</summary>
    public SceneObject? FindDeep(string name) => Walk().Skip(1).FirstOrDefault(found => found.Name == name);

    /// <summary>This object and all below it, depth first, inactive ones included.</summary>
    public IEnumerable<SceneObject> Walk() => children.SelectMany(child => child.Walk()).Prepend(this);

    /// <summary>Tells the caches above that something here has changed.</summary>
    public void MarkChanged()
    {
        for (var node = this; node is not null; node = node.Parent) node.Revision++;
    }

    public override string ToString() => Path;

    internal static SceneObject? FindAmong(List<SceneObject> candidates, ReadOnlySpan<char> path)
    {
        int slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var candidate in candidates)
        {
            if (!name.SequenceEqual(candidate.Name)) continue;
            if (slash < 0) return candidate;
            if (FindAmong(candidate.children, path[(slash + 1)..]) is { } found) return found;
        }
        return null;
    }

    private protected override void TearDown()
    {
        Active = false;
        foreach (var behaviour in behaviours.ToArray()) behaviour.End();
        foreach (var child in children.ToArray()) child.DestroyNow();
        foreach (var behaviour in behaviours.ToArray()) behaviour.DestroyNow();
        Detach();
        Parent = null;
        isDormant = true;
    }

    void Detach()
    {
        Siblings?.Remove(this);
        Parent?.MarkChanged();
    }

    bool Change<T>(ref T current, T value)
    {
        if (EqualityComparer<T>.Default.Equals(current, value)) return false;
        current = value;
        MarkChanged();
        return true;
    }

    /// <summary>The whole subtree knows its new state before the first hook runs.</summary>
    void RefreshActivity()
    {
        if (ActiveInHierarchy == ShouldBeActive) return;
        SpreadActivity();
        RunActivityHooks();
    }

    void SpreadActivity()
    {
        ActiveInHierarchy = ShouldBeActive;
        foreach (var child in children)
            if (child.Active) child.SpreadActivity();
    }

    // Hooks may add and remove children and behaviours, hence the copies.
    void RunActivityHooks()
    {
        using (var copy = new ListSnapshot<Behaviour>(behaviours))
            foreach (var behaviour in copy.Span) behaviour.Refresh();

        using var present = new ListSnapshot<SceneObject>(children);
        foreach (var child in present.Span)
            if (child.Active) child.RunActivityHooks();
    }
}
