using Engine.Physics;

namespace Thornveil;

/// <summary>
/// Queries for the player who sits at this machine, with which a system rests while he is not there. Whoever only wants the
/// entity asks <see cref="UnitManager.GetLocalPlayer"/>.
/// </summary>
public static class LocalPlayer
{
    public static Query DeadOrAlive() => new Query().All<PlayerUnitComponent, Position>().None<UnLocalUnitComponent>();

    public static Query Living() =>
        DeadOrAlive().All<PlayerSpineComponent, PlayerInfomationComponent, Velocity>().None<UnitDieComponent>();

    public static Query Dead() => DeadOrAlive().All<UnitDieComponent>();
}
