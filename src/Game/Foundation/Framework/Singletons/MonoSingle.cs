using Engine.Scene;

namespace Vesk.Framework;

/// <summary>The one persistent object that carries every <see cref="MonoSingle{T}"/>.</summary>
public static class MonoSingleRoot
{
    public const string Name = "MonoSingle";

    [ResetWithGame] static SceneObject? root;

    public static SceneObject Ensure()
    {
        if (!root.Alive()) root = SceneTree.Find(Name) ?? new(Name);
        root.Persistent = true;
        return root;
    }
}

/// <summary>A behaviour of which there is one, made on first use and anew after its destruction.</summary>
public abstract class MonoSingle<T> : Behaviour where T : MonoSingle<T>, new()
{
    [ResetWithGame] static T? instance;

    protected MonoSingle()
    {
        if (HasInstance) throw CSharpSingleMgr.SecondInstance<T>();
        instance = (T)this;
    }

    public static T Instance => instance.Alive() ? instance : MonoSingleRoot.Ensure().Add<T>();

    public static bool HasInstance => instance.Alive();

    /// <summary>Destroys this singleton alone; the others on the shared root stay.</summary>
    public static void DisposeInstance() => instance?.DestroyNow();
}
