using Engine.Entities;
using ThornveilWorldSystem;

namespace Thornveil.Scenarios;

static class ErrandWords
{
    /// <summary>"3", or "3 or 4 or 5".</summary>
    public static int[] Alternatives(this Words words)
    {
        List<int> numbers = [words.Int()];
        while (words.TryTake("or")) numbers.Add(words.Int());
        return [.. numbers];
    }
}

sealed class GatherStep() : Step("gather COUNT ITEM from TILE [or TILE ...]", "dig the nearest, until he has that many more")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        int count = words.Int(), itemId = words.Int();
        new Traveller(player).Gather(itemId, Traveller.Count(itemId) + count, words.After("from").Alternatives());
    }
}

sealed class BreakThroughStep() : Step("break through I J to I J", "dig these cells with his best pickaxe, whoever interrupts")
{
    public override void Play(Words words, ScenarioPlayer player) => new Traveller(player).BreakThrough([.. words.Cells()]);
}

sealed class ScoopStep() : Step("scoop water|lava into COUNT ITEM", "fill that many buckets or bottles at the nearest pool")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var liquid = words.Choice<LiquidKind>();
        int count = words.After("into").Int();
        new Traveller(player).Scoop(words.Int(), liquid, count);
    }
}

sealed class HuntStep() : Step(
    "hunt KIND [or KIND ...] [for ITEM] until READING OP VALUE",
    "wait for such wild creatures around here, fight them and pick the item up")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        int[] kinds = words.Alternatives();
        int? itemId = words.TryTake("for") ? words.Int() : null;
        new Traveller(player).Hunt(kinds, itemId, new(words.After("until")));
    }
}

sealed class SaddleStep() : Step("saddle KIND [or KIND ...] with ITEM", "wait for such a wild alpaca, and put the saddle on")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        new Traveller(player).Saddle(words.Alternatives(), words.After("with").Int());
}

sealed class GoNearStep() : Step("go near I J", "take the player to the ground nearest to the cell")
{
    public override void Play(Words words, ScenarioPlayer player) => new Traveller(player).GoNear(words.Cell());
}

sealed class SetUpStep() : Step("set up ITEM", "take it from the bag and place it on the nearest free ground")
{
    public override void Play(Words words, ScenarioPlayer player) => new Traveller(player).Build(words.Int());
}

sealed class UseNearestStep() : Step("use nearest TILE [or TILE ...]", "take the player there, and click the right button on it")
{
    public override void Play(Words words, ScenarioPlayer player) => new Traveller(player).UseNearest(words.Alternatives());
}

sealed class TakeStep() : Step("take ITEM", "open the bag and click the item, which selects it or puts it on")
{
    public override void Play(Words words, ScenarioPlayer player) => new Traveller(player).Take(words.Int());
}

sealed class ConsumeStep() : Step("consume ITEM", "take it from the bag, and eat or drink it")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var traveller = new Traveller(player);
        int itemId = words.Int(), before = Traveller.Count(itemId);
        traveller.Persist(() => Traveller.Count(itemId) < before, maxAttempts: 3, () => traveller.Consume(itemId),
            () => "it is still in the bag");
    }
}

sealed class CastStep() : Step("cast a spell", "take the first from the bag, and hold the right button until it costs mana")
{
    public override void Play(Words words, ScenarioPlayer player) => new Traveller(player).CastASpell();
}

sealed class KeepStep() : Step("keep ITEM ...", "when the bag fills up on an errand, all but these, gear and food is thrown away")
{
    public override void Play(Words words, ScenarioPlayer player) => Traveller.Kept = [.. words.Rest().Select(int.Parse)];
}

sealed class SkipToHourStep() : Step("skip to hour N [of day N]", "turn the world's clock forward until it next shows this")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var clock = World.Default!.GetSystem<WorldTimeSystem>();
        float hour = words.Float();
        int next = clock.WorldDay + (hour < clock.WorldTime24H ? 1 : 0);
        int day = words.TryTake("of", "day") ? Math.Max(next, words.Int()) : next;
        clock.WorldTime = day * WorldTimeSystem.SecondsADay + hour * WorldTimeSystem.SecondsAnHour;
    }
}
