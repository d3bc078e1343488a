using Engine.Scene;
using static Thornveil.PlayerFigure;

namespace Thornveil;

// Head, body and weapon arm turn towards the target. Angles are degrees from straight ahead and grow downwards.
public sealed partial class PlayerSurfaceController
{
    const string HeadRotator = "Rotator_Head", BodyRotator = "Rotator_Body", ArmRotator = "Rotator_Arm";

    const float HighestLook = -22, LowestLook = 22, BodyShare = 0.5f;

    /// <summary>The share of the remaining way that is turned in a second.</summary>
    const float AimRate = 10;

    /// <summary>A point of the world.</summary>
    public Vector2 Target { get; set; }

    /// <summary>Looks and points at <see cref="Target"/>.</summary>
    public bool IsAiming { get; set; }

    public float HeadAngle { get; private set; }
    public float ArmAngle { get; private set; }

    /// <summary>From 0, where the arm leans with the body, to 1, where only the target counts.</summary>
    float armLevel;

    SceneObject RotatorArm => field ??= Renderer.AddFollower(ArmRotator);

    void TurnToTarget(float seconds)
    {
        float head = 0, arm = 0, level = 0;
        if (IsAiming && LoopAnimation != AnimationType.Die)
        {
            Vector2 look = Target - RotatorHead.LocalToWorld.Translation, reach = Target - RotatorArm.LocalToWorld.Translation;
            head = Math.Clamp(Downwards(Math.Abs(look.X), look.Y), HighestLook, LowestLook);
            arm = Downwards(Facing < 0 ? -reach.X : reach.X, reach.Y);
            level = 1;
        }
        HeadAngle = Scalar.Lerp(HeadAngle, head, AimRate * seconds);
        ArmAngle = Scalar.Lerp(ArmAngle, arm, AimRate * seconds);
        armLevel = Scalar.Lerp(armLevel, level, AimRate * seconds);

        Turn(HeadRotator, HeadAngle);
        Turn(BodyRotator, HeadAngle * BodyShare);
        Turn(ArmRotator, ArmAngle, armLevel);
    }

    void Turn(string bone, float downwards, float level = 0) =>
        Renderer.Figure.Skeleton.Aim(Renderer.Rig.IndexOfBone(bone), -downwards, level);

    static float Downwards(float ahead, float up) => -float.RadiansToDegrees(MathF.Atan2(up, ahead));
}
