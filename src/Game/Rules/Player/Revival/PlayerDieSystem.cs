using static Thornveil.PlayerFigure;

namespace ThornveilPlayerSystem;

/// <summary>A while after his death the local player stands at his spawn point again, whole, and safe for a moment.</summary>
[In<BookkeepingGroup>, Before<PlayerDataSystem>]
public sealed class PlayerDieSystem : EntitySystem
{
    const float SecondsDead = 5, GraceSeconds = 5;

    [Gate] readonly Query dead = LocalPlayer.Dead();

    float deadFor;

    protected override void OnUpdate()
    {
        if (!dead.TryFirst(out var player)) return;
        Entities.GetList<UnitBeAttackBufferData>(player).Clear();
        if ((deadFor += Time.Delta) < SecondsDead) return;

        deadFor = 0;
        var spawnPoint = CurrentWorld.Instance.GetLocalPlayerSpawnPointWorldPos();
        Entities.PlaceUnit(player, PlayerReviveApplyUtil.ResolveSpawnWorldPosition(spawnPoint));
        ref var vitals = ref Entities.Get<PlayerInfomationComponent>(player);
        vitals.hp = vitals.hpMax;
        vitals.mp = vitals.mpMax;
        Entities.Get<PlayerSpineComponent>(player).loopAnima = AnimationType.Idle;
        Entities.Get<PlayerLastDamageSourceComponent>(player) = default;
        Entities.Remove<UnitDieComponent>(player);
        Entities.Add(player, new ReviveGraceComponent(GraceSeconds));
    }
}

[In<BookkeepingGroup>]
public sealed class ReviveGraceTimerSystem : EntitySystem
{
    [Gate] readonly Query spared = new Query().All<ReviveGraceComponent>();

    protected override void OnUpdate()
    {
        foreach (var player in spared.Snapshot())
            if ((Entities.Get<ReviveGraceComponent>(player).remainingTime -= Time.Delta) <= 0)
                Entities.Remove<ReviveGraceComponent>(player);
    }
}
