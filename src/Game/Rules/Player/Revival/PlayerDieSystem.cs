using Thornveil.Network;
using ThornveilBuffSystem;

namespace ThornveilPlayerSystem;

/// <summary>The local player's death: he gets his tombstone, and after a while he is back at his spawn point.</summary>
[In<BookkeepingGroup>, Before<PlayerDataSystem>]
public sealed class PlayerDieSystem : EntitySystem
{
    public const float ReviveTime = 5;

    /// <summary>A guest who has had no answer by then asks the host again.</summary>
    const float Patience = 3;

    [Gate] readonly Query dead = LocalPlayer.Dead();

    protected override void OnUpdate()
    {
        if (!dead.TryFirst(out var player)) return;
        Entities.GetList<UnitBeAttackBufferData>(player).Clear();
        PlayerDeathTombstoneUtil.TryCreateDeathTombstone(Entities, player);

        if (!Entities.Has<ReviveCountdownComponent>(player)) Entities.Add(player, new ReviveCountdownComponent(ReviveTime));
        ref var countdown = ref Entities.Get<ReviveCountdownComponent>(player);
        countdown.remainingTime -= Time.Delta;
        if (countdown.remainingTime > 0 || NetGameManager.Instance is { HasWorld: false }) return;
        countdown.remainingTime = Patience;

        // A body that is still falling or adrift pays the same price.
        PlayerDeathTombstoneUtil.CreateDeathTombstoneNow(Entities, player);
        Revive(player);
    }

    void Revive(Entity player)
    {
        // The buffs go with the revival, and so does what they add to his maxima.
        var vitals = Entities.Get<PlayerInfomationComponent>(player);
        float hp = vitals.hpMax - BuffStats.Bonus(Entities, player, BuffStat.HPMax);
        float mp = vitals.mpMax - BuffStats.Bonus(Entities, player, BuffStat.MPMax);

        if (NetGameManager.HasAuthority)
            PlayerReviveApplyUtil.Apply(Entities, player, CurrentWorld.Instance.GetLocalPlayerSpawnPointWorldPos(), hp, mp);
        uint id = Entities.Get<UnitIDComponent>(player).id;
        NetGameManager.Instance?.Report(new PlayerReport.Revive(id, Entities.Get<Position>(player).XY, hp, mp));
    }
}

[In<BookkeepingGroup>]
public sealed class ReviveGraceTimerSystem : EntitySystem
{
    [Gate] readonly Query spared = new Query().All<ReviveGraceComponent>();

    protected override void OnUpdate()
    {
        foreach (var player in spared.Snapshot())
        {
            ref var grace = ref Entities.Get<ReviveGraceComponent>(player);
            grace.remainingTime -= Time.Delta;
            if (grace.remainingTime <= 0) Entities.Remove<ReviveGraceComponent>(player);
        }
    }
}
