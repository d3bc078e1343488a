using Engine.Animation;
using Engine.Scene;

namespace Thornveil;

/// <summary>The ball of wind grows and whirls faster while it is charged, and leaves the hand with a gust.</summary>
public sealed class WindRotatePillEffectDriver : Behaviour
{
    public const int EffectId = 30;

    const float SmallestScale = 0.1f, LargestScale = 1.1f;
    const string BuildupValue = "Buildup", LaunchEffect = "PF_Fx_Windbreath_Start";

    bool launched;

    protected override void OnEnable()
    {
        launched = false;
        Show(buildup: 0);
    }

    protected override void OnUpdate()
    {
        if (!World.Default!.Entities.TryGet(Object.Get<EffectFollowEntity>()!.Entity, out EffectSurfaceComponent pill)) return;
        Show(Scalar.Clamp01(pill.customParam0));

        bool flies = pill.customState == ThornveilPlayerSystem.WindRotatePillCasting.PHASE_LAUNCH;
        if (flies && !launched)
        {
            var gust = EffectRenderer.PlayAt(Effects.Content[LaunchEffect], Object.LocalPosition);
            gust.Object.LocalRotation = pill.rotationAngle.Z;
        }
        launched = flies;
    }

    void Show(float buildup)
    {
        Object.LocalScale = new(float.Lerp(SmallestScale, LargestScale, buildup));
        Object.Get<EffectRenderer>()!.Playing.Set(BuildupValue, buildup);
    }
}
