namespace ThornveilCreatureComponent;

public enum FortressGuardianState : byte { Dormant, Intro, Phase1, Switching, Phase2, Returning, Dying, Reviving }

/// <summary>The state of the fortress's boss. He is born with all of it zero and finds his home in his first update.</summary>
public struct FortressGuardianComponent : IComponent
{
    public byte initialized;
    public FortressGuardianState state;
    public byte phase, attackType, hitMask, rewardIssued, returnArrived, environmentVersion;
    public bool originalFaceLeft;
    public Entity target;

    // His home and the arena around it.
    public float homeX, moveHeight, leftMost, rightMost, upperSwitchY;

    public float stateElapsed, attackElapsed, attackCooldown, outsideSeconds, directionLockSeconds;
    public uint attackSequence, deathSequence;
    public int lastClearColumn;
}
