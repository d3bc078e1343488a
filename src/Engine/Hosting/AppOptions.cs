namespace Engine.Hosting;

/// <param name="DataFolder">Where saves and preferences are kept.</param>
public sealed record AppOptions(string DataFolder)
{
    /// <summary>Null for a run without a window.</summary>
    public IFront? Front { get; init; }

    /// <summary>Makes the run scripted: random streams start from this seed and all clocks move by frames alone.</summary>
    public uint? Seed { get; init; }

    /// <summary>A fault in a system or behaviour ends the run instead of being logged.</summary>
    public bool FaultsAreFatal { get; init; }
}

/// <summary>What people see and touch: the window with its input and its drawing. It outlives a restart.</summary>
public interface IFront
{
    bool IsOnBattery { get; }

    /// <summary>The first thing in a frame.</summary>
    void ReadInput();

    /// <summary>The last thing in a frame.</summary>
    void Draw();
}
