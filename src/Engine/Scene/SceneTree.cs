namespace Engine.Scene;

/// <summary>All scene objects of the application, and their share of the frame.</summary>
public static class SceneTree
{
    internal static readonly List<SceneObject> RootList = [];

    static readonly List<(SceneThing Thing, Wait? Delay)> doomed = new(capacity: 1024);

    public static IReadOnlyList<SceneObject> Roots => RootList;

    internal static Schedule Schedule { get; private set; } = new();

    /// <summary>By path from a root, "Canvas/UICamera"; failing that, from any object with the first name.</summary>
    public static SceneObject? Find(string path) =>
        SceneObject.FindAmong(RootList, path)
        ?? RootList.SelectMany(root => root.Walk()).Select(node => node.Find(path)).FirstOrDefault(found => found is not null);

    /// <summary>The first behaviour of a kind in the whole tree. It searches: keep the answer.</summary>
    public static T? Find<T>() where T : class => RootList.SelectMany(root => root.AllInChildren<T>()).FirstOrDefault();

    /// <summary>Destroys every root that is not persistent.</summary>
    public static void Unload()
    {
        foreach (var root in RootList.FindAll(root => !root.Persistent)) root.DestroyNow();
    }

    internal static void DestroyLater(SceneThing thing, Wait? delay) => doomed.Add((thing, delay));

    internal static void Update()
    {
        Schedule.Update();
        Routine.ResumeAll(atEndOfFrame: false);
    }

    internal static void LateUpdate() => Schedule.LateUpdate();

    /// <summary>Comes before drawing, so that what was destroyed in a frame is not seen in it.</summary>
    internal static void EndFrame()
    {
        Routine.ResumeAll(atEndOfFrame: true);
        int kept = 0;
        for (int i = 0; i < doomed.Count; i++)
        {
            if (doomed[i].Delay?.IsOver == false) doomed[kept++] = doomed[i];
            else doomed[i].Thing.DestroyNow();
        }
        doomed.RemoveRange(kept, doomed.Count - kept);
    }

    /// <summary>Destroys everything, the newest root first.</summary>
    internal static void Clear()
    {
        while (RootList.Count > 0)
        {
            var root = RootList[^1];
            RootList.RemoveAt(RootList.Count - 1);
            root.DestroyNow();
        }
        doomed.Clear();
        Routine.ForgetAll();
        Schedule = new();
    }
}
