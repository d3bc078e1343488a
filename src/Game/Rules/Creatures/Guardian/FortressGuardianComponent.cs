namespace ThornveilCreatureComponent;

public enum FortressGuardianState : byte { Dormant, Intro, Phase1, Switching, Phase2, Returning, Dying, Reviving }

/// <summary>The state of the fortress's boss. It finds its home in its first update.</summary>
public struct FortressGuardianComponent : IComponent
{
    public byte initialized;
    public FortressGuardianState state;
    public float stateElapsed;

    /// <summary>0 asleep, then 1 and 2. It walks home in the phase that it had reached.</summary>
    public byte phase;

    public Entity target;

    /// <summary>The attack that is under way, or 0; and one bit for each of its hits that has fallen.</summary>
    public byte attackType, hitMask;

    public float attackElapsed, attackCooldown;

    // Where it sleeps, and the arena around that.
    public float homeX, moveHeight, leftMost, rightMost, upperSwitchY;
    public bool originalFaceLeft, returnArrived;

    /// <summary>For how long no living player has been in the arena.</summary>
    public float outsideSeconds;

    public uint deathSequence;
    public int lastClearColumn;

    /// <summary>It comes out of a save that does not say that its ruin is complete.</summary>
    public bool ruinIsUnchecked;
}
