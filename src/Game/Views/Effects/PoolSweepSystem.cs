using Engine.Time;

namespace Thornveil;

/// <summary>Without it every pool would keep the most that was ever seen at once, of every kind that was ever seen.</summary>
[In<SoundAndEffectGroup>]
public sealed class PoolSweepSystem : EntitySystem
{
    /// <summary>Long enough that walking to and fro makes no view twice.</summary>
    public const float SecondsBetween = 30;

    Interval sweep = new(SecondsBetween);

    protected override void OnUpdate()
    {
        if (sweep.Tick(Time.Delta)) PoolCtrl.Instance.Sweep();
    }
}
