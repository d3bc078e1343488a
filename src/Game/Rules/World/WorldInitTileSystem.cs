namespace ThornveilWorldSystem;

/// <summary>The systems that make a world: the grid, then the generator. It rests while no world is being made.</summary>
[In<InitializationGroup>(Place.Last), After<EndOfInitializationCommands>]
public sealed class TileInitializationSystemGroup : SystemGroup;

/// <summary>
/// Replaces the cells of the last world with empty ones. That takes a few milliseconds, but it is done in the frame
/// after it was asked for, so that whoever asked has time to listen and the loading screen is up.
/// </summary>
[In<TileInitializationSystemGroup>]
public sealed class WorldInitTileSystem : EntitySystem
{
    public event Action<float>? onProgressChange;
    public event Action? onCompleted;

    /// <summary>Stops the simulation; whoever fills the new grid starts it again.</summary>
    public void InitWorld()
    {
        World.GetSystem<TileInitializationSystemGroup>().Enabled = true;
        World.GetSystem<SimulationGroup>().Enabled = false;
        onProgressChange?.Invoke(0);
        if (TileManager.Current?.EcsWorld != World) throw new InvalidOperationException("InitWorld 缺少有效的 AllTileListEntity");
        TileManager.Instance.DestroyGrid();
        Enabled = true;
    }

    protected override void OnCreate() => Enabled = false;

    protected override void OnUpdate()
    {
        Enabled = false;
        TileManager.Instance.BuildGrid();
        onProgressChange?.Invoke(1);
        onCompleted?.Invoke();
    }

    protected override void OnDestroy()
    {
        onProgressChange = null;
        onCompleted = null;
    }
}
