using Engine.Physics;
using Thornveil.Network;
using static Thornveil.PlayerFigure;

namespace ThornveilPlayerSystem;

// The moment of death. What follows it, tombstone and revival, begins from the tag in the next frame.
public sealed partial class PlayerDataSystem
{
    void Die(Entity player)
    {
        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        figure.loopAnima = AnimationType.Die;
        figure.actAnima = AnimationType.None;
        figure.injured = false;

        // Nothing takes these wishes back while he is dead, and the figure would answer them again and again.
        figure.preArmAction = ArmAction.none;
        figure.curArmAction = ArmAction.none;
        figure.consumeItemId = 0;
        Entities.Add<UnitDieComponent>(player);

        // The wind lets go of him, and he falls at once: a body without speed gets its tombstone where it is.
        if (Entities.Has<BuffWindBlessCpt>(player))
        {
            Entities.Add(player, new GravityFactor(ConfigManager.Instance.PlayerData.Gravity));
            Entities.Get<Velocity>(player).Linear.Y -= 1;
        }

        // He could not see it behind them, and would go on crafting.
        TilePanels.CloseAll();

        var place = Entities.Get<Position>(player).XY;

        // A guest says nothing here: his report leaves with his tombstone.
        var blow = Entities.GetOrDefault<PlayerLastDamageSourceComponent>(player);
        if (NetGameManager.Instance is not { HasWorld: true } room) PublishOfflineDeath(PlayerModel?.Name ?? "", blow);
        else if (NetGameManager.HasAuthority)
            room.Report(new PlayerReport.Death(Entities.Get<UnitIDComponent>(player).id, place, blow));
    }

    void PublishOfflineDeath(string victimName, PlayerLastDamageSourceComponent blow)
    {
        var killer = UnitManager.Instance.GetEntity(blow.attackerUnitId);
        bool byPlayer = Entities.Has<PlayerUnitComponent>(killer);
        short kind = Entities.TryGet(killer, out UnitKindComponent species) ? species.kind : blow.attackerKind;
        string killerName = blow.attackerUnitId switch
        {
            0 => "",
            _ when byPlayer => ConsoleMessageText.SomePlayer,
            _ => ConsoleMessageText.ResolveCreatureName(kind),
        };
        ConsoleMessagePublisher.AddKill(ConsoleMessageText.FormatDeath(victimName, killerName, byPlayer, blow.deathCause), 0);
    }
}
