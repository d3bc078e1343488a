using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The life of a world from entry to exit. Senders reach it by its commands; it lasts for the whole run.</summary>
public sealed partial class WorldCtrl : ControllerBase
{
    public const int INIT_WORLD_BEGIN = 0;
    public const int INIT_WORLD_COMPLETE = 1;

    /// <summary>Takes a <see cref="Thornveil.WorldInfo"/>.</summary>
    public const int SET_WORLD = 2;

    public const int SAVE_WORLD = 4;
    public const int CHANGE_WORLD = 6;
    public const int DESTROY_WORLD = 8;

    public static WorldCtrl Instance => Facade.Instance.GetOrCreateController<WorldCtrl>();

    public WorldInfo WorldInfo { get; set; }

    public short WorldGroundI => WorldInfo.worldGroundI;

    public void SetGroudI(short groundI) => WorldInfo = WorldInfo with { worldGroundI = groundI };

    /// <summary>A guest takes over the host's description; unlike <see cref="SET_WORLD"/> it leaves the clock alone.</summary>
    public void ApplyWorldInfoPatch(WorldInfo info) => WorldInfo = info;

    public override object? ExecuteCommand(int cmdId, object?[] cmdArgs)
    {
        switch (cmdId)
        {
            case SET_WORLD: SetWorld((WorldInfo)cmdArgs[0]!); break;
        }
        return null;
    }

    protected override void OnCreate() => cache = true;

    void SetWorld(WorldInfo info)
    {
        WorldInfo = info;
        World.Default!.GetSystem<WorldTimeSystem>().SetWorldTimeByWorldInfo(info.worldTime);
    }
}

public static class CtrlName
{
    public const string WorldCtrl = nameof(Thornveil.WorldCtrl);
}
