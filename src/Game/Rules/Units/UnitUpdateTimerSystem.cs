namespace ThornveilUnitSystem;

/// <summary>Runs every unit's cooldowns down to 0, and lets bullets age.</summary>
[In<UnitLifeGroup>, After<UnitInitedSystem>]
public sealed class UnitUpdateTimerSystem : EntitySystem
{
    [Gate] readonly Query players = new Query().All<UnitInitedComponent, PlayerTimerComponent>();
    [Gate] readonly Query creatures = new Query().All<UnitInitedComponent, CreatureTimerComponent>();
    [Gate] readonly Query bullets = new Query().All<UnitInitedComponent, BulletTimerComponent>();

    protected override void OnUpdate()
    {
        foreach (var player in players)
        {
            ref var timers = ref Entities.Get<PlayerTimerComponent>(player);
            CountDown(ref timers.attackTimer);
            CountDown(ref timers.beStunTimer);
        }

        foreach (var creature in creatures)
        {
            ref var timers = ref Entities.Get<CreatureTimerComponent>(creature);
            CountDown(ref timers.stateKeepTimer);
            CountDown(ref timers.beStunTimer);
            CountDown(ref timers.attackTimer);
            CountDown(ref timers.avoidTimer);
            CountDown(ref timers.wanderAudioTimer);
            CountDown(ref timers.truceTimer);
        }

        foreach (var bullet in bullets)
        {
            ref var timers = ref Entities.Get<BulletTimerComponent>(bullet);
            CountDown(ref timers.attackTimer);
            timers.updateTimer += Time.Delta;
        }
    }

    void CountDown(ref float seconds) => seconds = MathF.Max(0, seconds - Time.Delta);
}
