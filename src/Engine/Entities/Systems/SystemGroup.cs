namespace Engine.Entities;

/// <summary>Systems that run in order and are switched together. Stopping a group stops every member.</summary>
public abstract class SystemGroup : EntitySystem
{
    internal EntitySystem[] Members = [];

    /// <summary>With a rate the members run once for each step that is due, and see that step's time.</summary>
    public IGroupRate? Rate { get; set; }

    protected override void OnUpdate()
    {
        if (Rate is null)
        {
            UpdateMembers();
            return;
        }

        var outer = World.Time;
        for (int taken = 0; Rate.TryStep(outer, taken, out var step); taken++)
        {
            World.Time = step;
            try { UpdateMembers(); }
            finally { World.Time = outer; }
        }
    }

    internal override void Stop()
    {
        base.Stop();
        foreach (var member in Members) member.Stop();
    }

    void UpdateMembers()
    {
        foreach (var member in Members) member.Update();
    }
}

/// <summary>One of the four groups at the top of a world.</summary>
public abstract class Phase : SystemGroup;

public sealed class InitializationGroup : Phase;

/// <summary>Steps of 1/60 s. It belongs to the simulation and rests while that is switched off.</summary>
public sealed class FixedStepGroup : Phase
{
    const int MaxStepsAFrame = 3;

    public FixedStepGroup() => Rate = new FixedRate(Engine.Time.Clock.FixedStep, MaxStepsAFrame);
}

public sealed class SimulationGroup : Phase;

public sealed class PresentationGroup : Phase;
