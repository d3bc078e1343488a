using Engine.Entities;
using Thornveil.Network;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

sealed class DuelsStep() : Step("duels YES|NO", "on the host: whether the players of the room may hurt each other")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        NetGameBootstrap.Room!.Subject<Combat>().RequestSetAllowPvp(words.YesOrNo());
}

sealed class OtherPlayersReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("lines TEXT", "how many lines of the console hold this text", words => Lines(words.Text())),
        new("dig-rings", "how many other players are seen to dig",
            _ => World.Default!.GetSystem<RemoteDigMarksSystem>().RingCount),
        new("unit mount NAME", "the kind that a player rides; -1 on foot",
            words => Riding.MountOf(words.Unit())?.mountKind ?? -1),
        new("unit pose NAME", "of a player: Idle, Run, Interaction_Bed, …",
            words => Actors.Entities.Get<PlayerSpineComponent>(words.Unit()).loopAnima),
        new("unit meal NAME", "the item that a player begins to eat or drink, or 0",
            words => Actors.Entities.Get<PlayerSpineComponent>(words.Unit()).consumeItemId),
        new("unit wears NAME PLACE", "the item id that a player is seen to wear there, or 0", Worn),
    ];

    static int Lines(string text) => ConsoleCtrl.Instance.Messages.Count(line => line.Content.Contains(text));

    static object Worn(Words words)
    {
        var player = words.Unit();
        return EquipmentSlot.Of(words.Choice<EquipmentIndex>().ToItemTag())!.Shown(Actors.Entities, player);
    }
}
