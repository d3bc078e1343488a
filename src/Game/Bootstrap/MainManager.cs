namespace Thornveil;

/// <summary>
/// Builds the game's managers in a fixed order and disposes them again. Leaving a world replaces the main manager and
/// with it all others, so nobody keeps a manager: each is reached through its own <c>Instance</c>.
/// </summary>
public sealed partial class MainManager
{
    /// <summary>Null before the start and during a reset.</summary>
    public static MainManager? Instance { get; private set; }

    public ConfigManager? ConfigManager { get; set; }
    public TileManager? TileManager { get; set; }
    public UnitManager? UnitManager { get; set; }

    /// <summary>Each manager is stored before it is initialised, so that its <c>Instance</c> answers meanwhile.</summary>
    public static void Init()
    {
        Instance?.Dispose();
        var main = Instance = new MainManager();
        (main.ConfigManager = new()).Init();
        if (World.Default is not { } world) return;
        (main.TileManager = new()).Init(512, 2560, world);
        (main.UnitManager = new(world)).Init();
    }

    public void Dispose()
    {
        UnitManager = Release(UnitManager);
        TileManager = Release(TileManager);
        ConfigManager = Release(ConfigManager);
        Instance = null;
    }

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
            Log.Error($"[MainManager] Dispose {name} failed:\n{failure}");
        }
    }
}
