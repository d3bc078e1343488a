using Engine.Physics;
using static Thornveil.PlayerFigure;

namespace ThornveilPlayerSystem;

/// <summary>
/// Turns the move stick and the jump into the local player's velocity, facing and gait. It runs right before each step of
/// the physics: a key shows in the same frame, and a jump is equally high and wide at every frame rate.
/// </summary>
[In<FixedStepGroup>, Before<PhysicsStepGroup>]
public sealed class PlayerMovementSystem : EntitySystem
{
    const float TakesOffAbove = 0.1f;

    const float DropsBelow = -0.7f, DropSeconds = 0.1f;

    [Gate] readonly Query players = LocalPlayer.Living();

    protected override void OnUpdate()
    {
        if (WorldEntryWarmupGate.Active || InputManager.Instance is not { } hub) return;
        foreach (var player in players.Snapshot())
        {
            ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
            var intent = World.GetSystem<PlayerControllerSystem>().IntentOf(hub, figure.faceLeft);
            var locomotion = new PlayerLocomotion(Entities, player, intent, Time.Delta);

            bool isSeated = Entities.TryGet(player, out InteractivingComponent seat);
            if (!isSeated) figure.loopAnima = AnimationType.Idle;
            if (!PlayerControllerSystem.IsStunned(Entities, player))
            {
                if (!isSeated) Steer(player, locomotion, intent);
                else if (intent.Move != Vector2.Zero) Entities.Add<TileInteractiveEndComponent>(seat.tileEntity);
            }

            // In this clip the alpaca beats its wings, and a blow that stuns the rider does not stop it.
            bool flies = Entities.GetOrDefault<FlyingAlpacaRideStateCpt>(player).isFlying;
            if (flies) Entities.Get<PlayerSpineComponent>(player).loopAnima = AnimationType.Air_Up;
            if (!Entities.Has<UnitInvincibleComponent>(player)) locomotion.Brake();
        }
        hub.ResetJumpBtn();
    }

    void Steer(Entity player, PlayerLocomotion locomotion, PlayerIntent intent)
    {
        if (Entities.Has<UnitInvincibleComponent>(player))
        {
            locomotion.Fly();
            return;
        }

        bool rides = Entities.TryGet(player, out FlyingAlpacaRideStateCpt alpaca);
        alpaca.isFlying |= alpaca.flyEnergy > 0 && (intent.Jump || intent.Move.Y > TakesOffAbove);

        if (alpaca.isFlying || Entities.Has<BuffWindBlessCpt>(player))
        {
            bool rises = locomotion.Glide().Y > 0;
            alpaca.flyEnergy = Riding.FlyEnergyAfter(Time.Delta, alpaca.flyEnergy, flies: true);
            alpaca.isFlying &= alpaca.flyEnergy > 0 && (rises || !locomotion.Stands);
        }
        else if (Entities.Has<UnitInWaterComponent>(player) || Entities.Has<UnitInLavaComponent>(player)) locomotion.Swim();
        else
        {
            locomotion.Walk();
            if (intent.Move.Y <= DropsBelow && !Entities.Has<UnitIgnorePlatform>(player))
                Entities.Add(player, new UnitIgnorePlatform(DropSeconds));
            if (locomotion.Stands) alpaca.flyEnergy = Riding.FlyEnergyAfter(Time.Delta, alpaca.flyEnergy, flies: false);
        }
        if (rides) Entities.Add(player, alpaca);
    }
}

/// <summary>Invincible or carried by the wind, he weighs nothing. Sitting or lying, he stays as the furniture put him.</summary>
[In<FixedStepGroup>, Before<PhysicsStepGroup>]
public sealed class InvinciblePlayerGravitySystem : EntitySystem
{
    [Gate] readonly Query players = LocalPlayer.Living().All<GravityFactor>();

    protected override void OnUpdate()
    {
        foreach (var player in players)
        {
            ref var gravity = ref Entities.Get<GravityFactor>(player);
            if (Entities.Has<UnitInvincibleComponent>(player) || Entities.Has<BuffWindBlessCpt>(player)) gravity = new(0);
            else if (!Entities.Has<InteractivingComponent>(player)) gravity = new(ConfigManager.Instance.PlayerData.Gravity);
        }
    }
}
