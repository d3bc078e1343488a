using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

/// <summary>
/// A player who has learnt the guardian's ways, with keys and mouse only: he stays at its feet, runs between its legs when it
/// winds up, and strikes its back while it recovers.
/// </summary>
sealed class FightStep() : Step(
    "fight NAME [standing] [for N seconds]",
    "fight that guardian until one of the two falls, dodging unless standing; the selected item is drunk at half health")
{
    const int MaxFrames = 600 * 60, FramesToDrink = 150;

    /// <summary>Nobody sees a wind-up in its first frame.</summary>
    const float ReactionSeconds = 0.2f;

    const float KeptDistance = 2.4f, NearEnough = 0.3f;

    static EntityManager Entities => Actors.Entities;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var boss = words.Unit();
        bool dodges = !words.TryTake("standing");
        int frames = words.TryTake("for") ? words.Duration() : MaxFrames;
        var fighter = Actors.Find("player");
        var hands = new HeldActions();
        int nextDrink = 0;

        for (int frame = 0; frame < frames && BothStand(); frame++)
        {
            var vitals = Entities.Get<PlayerInfomationComponent>(fighter);
            var feet = Entities.Get<Position>(boss).XY;
            float x = Entities.Get<Position>(fighter).XY.X;
            int nearSide = x < feet.X ? -1 : 1;
            int side = dodges && IsSeenToAttack(boss) ? BackOf(boss) : nearSide;
            float way = feet.X + side * KeptDistance - x;
            bool drinks = vitals.hp <= vitals.hpMax / 2 && frame >= nextDrink;
            if (drinks) nextDrink = frame + FramesToDrink;

            InputFeed.MoveMouse(Camera.Main!.WorldToScreen(new(x + MathF.CopySign(KeptDistance, feet.X - x), feet.Y + 1.5f)));
            hands.Set(GameAction.Left, way < -NearEnough);
            hands.Set(GameAction.Right, way > NearEnough);
            hands.Set(GameAction.Dig, MathF.Abs(way) < 1 && !Entities.Has<UnitInvincibleComponent>(boss));
            hands.Set(GameAction.Use, drinks);
            player.Frames(1);
        }
        hands.LetGo();
        player.Frames(2);

        bool BothStand() =>
            Entities.Get<CreatureInfomationComponent>(boss).hp > 0 && Entities.Get<PlayerInfomationComponent>(fighter).hp > 0;
    }

    static bool IsSeenToAttack(Entity boss) =>
        Entities.Get<FortressGuardianComponent>(boss) is { attackType: not 0, attackElapsed: >= ReactionSeconds };

    static int BackOf(Entity boss) => Entities.Get<CreatureSpineComponent>(boss).faceLeft ? 1 : -1;
}

sealed class FetchStep() : Step("fetch ITEM", "run and jump to the pile of this item, if one still lies in the world")
{
    const int MaxSteps = 200;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var entities = Actors.Entities;
        int itemId = words.Int();
        var pile = entities.Query().All<ItemUnitComponent>().ToList()
            .Find(pile => entities.Get<ItemUnitComponent>(pile).itemId == itemId);
        for (int steps = 0; entities.Exists(pile); steps++)
        {
            if (steps == MaxSteps) throw new StepFailure($"it still lies at {entities.UnitBox(pile).Center}");
            float way = entities.UnitBox(pile).Center.X - entities.UnitBox(Actors.Find("player")).Center.X;
            var towards = way < 0 ? GameAction.Left : GameAction.Right;
            player.Hold(MathF.Abs(way) < 0.5f ? GameAction.Up : towards, frames: 4);
        }
    }
}

sealed class GuardianReadings : IReadings
{
    static FortressGuardianComponent Of(Words words) => Actors.Entities.GetOrDefault<FortressGuardianComponent>(words.Unit());

    public IEnumerable<Reading> All =>
    [
        new("guardian state NAME", "dormant, intro, phase1, switching, phase2, returning, …", words => Of(words).state),
        new("guardian attack NAME", "1 to 3 for its blows, 4 for the trample, else 0", words => (int)Of(words).attackType),
    ];
}
