using Engine.Graphics;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// Builds the game's managers in a fixed order and disposes them again. Leaving a world replaces the main manager and
/// with it all others, so nobody keeps a manager: each is reached through its own <c>Instance</c>.
/// </summary>
public sealed class MainManager
{
    /// <summary>Null before the start and during a reset.</summary>
    [ResetWithGame]
    public static MainManager? Instance { get; private set; }

    /// <summary>Each manager is stored before it is initialised, so that its <c>Instance</c> works meanwhile.</summary>
    public static void Init()
    {
        StaticState.ForgetWhenTheAppStops();
        Instance?.Dispose();
        Instance = new MainManager();
        AssetManager.Current = new();
        AssetManager.Current.Init();
        ConfigManager.Current = new();
        ConfigManager.Current.Init();
        InputManager.Instance = new();
        InputManager.Instance.Init();
        if (World.Default is not { } world) return;

        var size = Main.Instance?.StartWorldSize ?? WorldSize.Standard;
        TileManager.OfGame = new();
        TileManager.OfGame.Init(size.Height, size.Width, world);
        UnitManager.Current = new(world) { ViewPool = new UnitViewPool() };
        UnitManager.Current.Init();
        if (Camera.Main is not { } camera) return;

        RenderManager.Current = new(world, camera);
        RenderManager.Current.Init();
    }

    public void Dispose()
    {
        Guarded("ECS system groups", StopSimulation);
        UnitManager.Current = Release(UnitManager.Current);
        TileManager.OfGame = Release(TileManager.OfGame);
        AssetManager.Current = Release(AssetManager.Current);
        RenderManager.Current = Release(RenderManager.Current);
        InputManager.Instance = Release(InputManager.Instance);
        ConfigManager.Current = Release(ConfigManager.Current);
        Instance = null;
    }

    /// <summary>Outside a world the rules rest; entering one switches them on again.</summary>
    internal static void StopSimulation()
    {
        Switch<TileInitializationSystemGroup>(false);
        Switch<SimulationGroup>(false);
    }

    static void Switch<TGroup>(bool on) where TGroup : SystemGroup => World.Default?.FindSystem<TGroup>()?.Enabled = on;

    static T? Release<T>(T? manager) where T : class, IDisposable
    {
        Guarded(typeof(T).Name, () => manager?.Dispose());
        return null;
    }

    /// <summary>A step that fails must not keep the later ones from cleaning up.</summary>
    static void Guarded(string name, Action step)
    {
        try
        {
            step();
        }
        catch (Exception failure)
        {
            Debug.LogError($"[MainManager] Dispose {name} failed:\n{failure}");
        }
    }
}
