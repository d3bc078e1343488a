using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

/// <summary>Every kind meets a player in its own element, does what its row says, and dies. A new one joins by itself.</summary>
public sealed class EveryKindTests : CreatureStage
{
    const int Flies = 1, Swims = 2;
    const float PlayerX = 40.5f, CreatureX = 47.5f, OutOfTheWay = 90.5f;

    public static IEnumerable<object[]> Kinds =>
        from kind in typeof(CreatureIDConst).GetFields()
        let id = (int)kind.GetRawConstantValue()!
        where id != CreatureIDConst.FORTRESS_GUARDIAN
        select new object[] { kind.Name, id };

    static CollectionService Encyclopedia => CollectionService.Instance;

    [Theory, MemberData(nameof(Kinds))]
    public void LeftAloneItDoesNotTurnRoundInEveryStep(string name, int id)
    {
        const int Watched = 20 * 60, Step = 6;
        AddPlayer(1);
        var me = AddInItsElement(id);
        int hastyTurns = 0, sinceTurn = Step;
        for (int frame = 0; frame < Watched; frame++)
        {
            bool facedLeft = me.Figure.faceLeft;
            Frames(1);
            sinceTurn++;
            if (me.Figure.faceLeft == facedLeft) continue;
            if (sinceTurn < Step) hastyTurns++;
            sinceTurn = 0;
        }

        Assert.True(hastyTurns <= 2, $"{name} does, {hastyTurns} times.");
    }

    [Theory, MemberData(nameof(Kinds))]
    public void ItFightsOrFleesAndDropsItsLoot(string name, int id)
    {
        AddPlayer(PlayerX);
        var me = AddInItsElement(id);

        // Some kinds also cast spells, and those must not stand in for their own attack.
        if (me.Row.SkillId > 0) me.Get<CreatureSkillRuntimeComponent>().cooldownTimer = float.MaxValue;
        Enraged(me);
        float health = PlayerHp;
        if (me.Species.Attack is not null) Watch(me, () => PlayerHp < health, $"{name} has not hurt the player");
        else if (me.Species is { Threat.Anger: PositiveEscape, Mind.WhenFleeing: not null })
            Watch(me, () => me.DistanceTo(Player) >= me.Row.AlarmRange - 1, $"{name} has not got away");

        Entities.PlaceUnit(Player, new(OutOfTheWay, Floor));
        Hit(me, 100 * me.Row.Hp);
        Frames(4);
        AssertLootOf(me.Row);
        Assert.True(Encyclopedia.IsUnlocked(Encyclopedia.Table.OfCreature(id)!.Id), $"{name} was not counted");
        for (int frame = 0; Entities.Exists(me.Entity); frame++)
        {
            Assert.True(frame < 180, $"{name} does not fade away");
            AssertClipExists(me);
            Frames(1);
        }
    }

    /// <summary>Minds run less often than bodies, so for some frames a body still has the target that has gone.</summary>
    [Theory, MemberData(nameof(Kinds))]
    public void NothingIsAimedAtATargetThatHasGone(string name, int id)
    {
        AddPlayer(OutOfTheWay);
        var me = Add(id, CreatureX);
        var gone = Add(CreatureIDConst.ALPACA, 10).Entity;
        Entities.Add<UnitDestroyComponent>(gone);
        FramesUntil(() => !Entities.Exists(gone));
        World.GetSystem<CreatureAIGroup>().Enabled = false;
        me.Get<CreatureTargetComponent>() = new(gone, Creature.FreshThreat);
        me.State = PositiveAttack;

        for (int frame = 0; frame < 45; frame++)
        {
            Frames(1);
            Assert.True(me.Velocity.X == 0, $"{name} makes off at {me.Velocity}.");
            Assert.True(Entities.Query().All<BulletUnitComponent>().IsEmpty, $"{name} has shot.");
        }
    }

    Creature AddInItsElement(int id)
    {
        int element = ConfigManager.Instance.CreatureDataMap[id].MoveType;
        if (element == Swims) Draw([.. Enumerable.Repeat($"{"#",34}{new string('~', 20)}#", 6)]);
        int height = element switch { Flies => 4, Swims => 2, _ => 0 };
        return Add(id, new Vector2(CreatureX, Floor + height));
    }

    void Watch(Creature me, Func<bool> isDone, string complaint)
    {
        for (int frame = 0; !isDone(); frame++)
        {
            Assert.True(frame < 12 * 60, $"{complaint}: it is at {me.Place}, {me.State}.");
            Frames(1);
            Assert.True(float.IsFinite(me.Place.X + me.Place.Y + me.Velocity.X + me.Velocity.Y));
            Assert.False(me.Scene.IsObstacle((int)me.Box.Center.Y, (int)me.Box.Center.X), $"It is in the rock at {me.Place}.");
            AssertClipExists(me);
        }
    }

    /// <summary>A figure that lacks the loop which its rules ask for would stand about, even when dead.</summary>
    void AssertClipExists(Creature me) => Assert.Contains(
        NameOf.Member(me.Figure.loopAnima), World.GetSystem<CreatureClipClockSystem>().RigOf(me.Entity)!.Clips.Keys);

    void AssertLootOf(CreatureData row)
    {
        var loot = Piles().ToLookup(pile => pile.itemId, pile => pile.count);
        foreach (var drop in row.DropItems) Assert.InRange(loot[drop.ItemId].Sum(), drop.Min, drop.Max);
        var possible = row.DropItems.Select(drop => drop.ItemId).Concat(row.DropRandomItems.Select(drop => drop.ItemId));
        Assert.Subset(possible.ToHashSet(), loot.Select(pile => pile.Key).ToHashSet());
    }
}
