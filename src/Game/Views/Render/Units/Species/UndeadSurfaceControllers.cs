using Engine.Scene;
using Engine.Time;
using static Thornveil.CreatureFigure;

namespace Thornveil;

public abstract class SwiperSurfaceController : CreatureSurfaceController
{
    protected override float StartOf(AnimationType act) => act == AnimationType.Attack ? WindUpSeconds : 0;
}

/// <summary>Its rig wears sword and scarf from the start.</summary>
public sealed class SkeletonSurfaceController : SwiperSurfaceController;

/// <summary>Every ghoul is put together from one of three heads, bodies and pairs of legs.</summary>
public sealed class GhoulSurfaceController : SwiperSurfaceController
{
    static readonly string[] HeadNames = ["Head_1", "Head_2", "Head_3"];
    static readonly string[] BodyNames = ["Body_1", "Body_2", "Body_3"];
    static readonly string[] LegNames = ["Leg_1", "Leg_2", "Leg_3"];

    public override void Dress(EntityManager entities, Entity creature)
    {
        var looks = entities.GetOrDefault<GhoulUnitComponent>(creature);
        Outfit["Head"] = Variety(HeadNames, looks.headVariety);
        Outfit["Body"] = Variety(BodyNames, looks.bodyVariety);
        Outfit["Leg_F"] = Variety(LegNames, looks.legVariety);
        Outfit["Leg_B"] = Outfit["Leg_F"];
    }

    static string Variety(string[] pictures, int variety) => pictures[Math.Min(variety, pictures.Length - 1)];
}

/// <summary>A skeleton with hat, bow and quiver, whose bow arm follows its aim.</summary>
public sealed class SkeletonArcherSurfaceController : CreatureSurfaceController
{
    const float ArmFollowRate = 10;

    float armAngle, armLevel;

    public override void Dress(EntityManager entities, Entity creature)
    {
        Outfit["Hat"] = "Archer";
        foreach (string slot in (ReadOnlySpan<string>)["Bow", "Arrow Bag", "Arrow"]) Outfit[slot] = slot;
        foreach (string slot in (ReadOnlySpan<string>)["Sword", "Scarf 1", "Scarf 2"]) Outfit[slot] = null;
        armAngle = armLevel = 0;
    }

    /// <summary>Also tells the archer where his arrow lies, so that it leaves from there.</summary>
    public override void Follow(EntityManager entities, Entity creature)
    {
        if (!entities.Has<SkeletonArcherUnitComponent>(creature)) return;
        ref var archer = ref entities.Get<SkeletonArcherUnitComponent>(creature);
        string? arrow = archer.isReloading == 0 ? "Arrow" : null;
        if (Outfit["Arrow"] != arrow) Outfit["Arrow"] = arrow;

        var way = new Vector2(archer.aimTargetX, archer.aimTargetY) - PlaceOf(Shoulder);
        bool aims = archer.isPointingAtTarget == 1 && LoopAnimation != AnimationType.Die;
        float wanted = aims ? float.RadiansToDegrees(MathF.Atan2(way.Y, way.X * Facing)) : 0;
        armAngle = Scalar.Lerp(armAngle, wanted, ArmFollowRate * Clock.Delta);
        armLevel = Scalar.Lerp(armLevel, aims ? 1 : 0, ArmFollowRate * Clock.Delta);
        Renderer.Figure.Skeleton.Aim(Renderer.Rig.IndexOfBone(Shoulder.Name), armAngle, armLevel);

        archer.projectorPosX = Nock.Position.X;
        archer.projectorPosY = Nock.Position.Y;
    }

    SceneObject Shoulder => field ??= Renderer.AddFollower("Rotator_Arm");
    SceneObject Nock => field ??= Renderer.AddFollower("Projector_Arrow");

    protected override string ClipFor(AnimationType animation) => animation switch
    {
        AnimationType.Idle => "Idle_Archer",
        AnimationType.Walk or AnimationType.Walk_Backward => "Walk_Archer",
        AnimationType.Run => "Run_Archer",
        _ => base.ClipFor(animation),
    };

    static Vector2 PlaceOf(SceneObject joint) => new(joint.Position.X, joint.Position.Y);
}
