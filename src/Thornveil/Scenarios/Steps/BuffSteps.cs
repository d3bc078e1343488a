using Engine.Entities;
using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilEffectSystem;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

sealed class SetVitalsStep() : Step("set vitals HP MP", "give the player this much health and mana")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        ref var vitals = ref Actors.Entities.Get<PlayerInfomationComponent>(Actors.Find("player"));
        vitals.hp = words.Float();
        vitals.mp = words.Float();
    }
}

sealed class SetDifficultyStep() : Step("set difficulty N", "from 1, easy, to 4")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = (byte)words.Int() };
}

sealed class AfflictStep() : Step("afflict NAME BUFF LEVEL SECONDS", "put a buff on a unit: Burn, Cold, Stun, …")
{
    public override void Play(Words words, ScenarioPlayer player) => World.Default!.GetSystem<BuffCreateSystem>()
        .AddBuffToUnit(words.Unit(), (uint)words.Choice<BuffId>(), words.Int(), words.Float());
}

sealed class GiveScrollStep() : Step("give scroll MAGIC", "put a scroll with this spell sealed in it into the bag")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        ItemProxy.Instance.PickItem(ItemProxy.CreateBoundMagicItem(EnchantmentConst.EmptyScrollItemId, 1, words.Int()));
}

sealed class GiveStatueStep() : Step("give statue KIND", "put the statue of such a creature into the bag")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        ItemProxy.Instance.PickItem(
            ItemProxy.CreateItem(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, 1, (short)words.Int()));
}

sealed class BuffReadings : IReadings
{
    static EntityManager Entities => Actors.Entities;

    public IEnumerable<Reading> All =>
    [
        new("unit has NAME BUFF", "yes while it has that buff",
            words => Entities.HasLocalBuff(words.Unit(), words.Choice<BuffId>())),
        new("player.hp-max", "with his buffs", _ => Of<PlayerInfomationComponent>().hpMax),
        new("player.speed", "the factor on his speed", _ => Of<UnitMoveSpeedFactorCpt>().value),
        new("player.attack", "the factor on his blows", _ => Of<UnitAttackFactorCpt>().value),
        new("player.temperature", "of his body", _ => Of<TemperatureComponent>().temperature),
        new("player.oxygen", "the air he has left; 0 above water", _ => Of<OxygenCpt>().value),
        new("player.dead", "yes until he is revived", _ => Entities.Has<UnitDieComponent>(Actors.Find("player"))),
        new("bag.scrolls MAGIC", "how many scrolls and books hold this spell",
            words => Count<ItemBoundMagicModel>(words.Int(), scroll => scroll.BoundMagicId)),
        new("bag.statues KIND", "how many statues of this creature the bag holds",
            words => Count<ItemCreatureStatueModel>(words.Int(), statue => statue.CreatureKind)),
        new("effects", "how many of the table are playing", _ => World.Default!.GetSystem<EffectPoolSystem>().LiveCount),
    ];

    static T Of<T>() where T : struct, IComponent => Entities.GetOrDefault<T>(Actors.Find("player"));

    static int Count<TItem>(int wanted, Func<TItem, int> content) where TItem : ItemModel =>
        ItemProxy.Instance.Items.Where(item => !item.IsEmpty).OfType<TItem>().Count(item => content(item) == wanted);
}
