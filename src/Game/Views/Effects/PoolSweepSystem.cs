namespace Thornveil;

/// <summary>Without it every pool would keep the most that was ever seen at once, of every kind that was ever seen.</summary>
[In<SoundAndEffectGroup>]
public sealed class PoolSweepSystem : EntitySystem
{
    /// <summary>Long enough that walking to and fro makes no view twice.</summary>
    public const float SecondsBetween = 30;

    float waited;

    protected override void OnUpdate()
    {
        waited += Time.Delta;
        if (waited < SecondsBetween) return;
        waited = 0;
        PoolCtrl.Instance.Sweep();
    }
}
