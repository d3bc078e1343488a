using Engine.Entities;
using ThornveilWorldSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

sealed class ClaimStep() : Step("claim quest N", "open the notebook and take the reward; fails unless this quest is done")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        int id = words.Int();
        var quest = QuestTaskProxy.Instance.lastModel!;
        if (quest.id != id || !quest.IsClaimable) throw new StepFailure($"quest {quest.id} stands at {quest.count}");
        var traveller = new Traveller(player);
        traveller.Open<PanelQuestTask>(GameAction.Quests, stationId: null);
        traveller.Click("PanelQuestTask/[CLK]get");
        if (!quest.rewardGeted) throw new StepFailure("the reward was not paid");
        traveller.ClosePanel();
    }
}

/// <summary>Opens a panel of recipes, turns the wheel to one that he can pay for, and clicks its button.</summary>
abstract class RecipePanelStep(string usage, string help) : Step(usage, help)
{
    const int MaxRecipes = 100;

    protected static void Make<TArgs>(RecipePanel<TArgs> panel, int itemId, int times, ScenarioPlayer player)
        where TArgs : ViewArgs
    {
        var traveller = new Traveller(player);
        string name = panel.GetType().Name;
        player.PlayStep(new(["hover", $"{name}/item{panel.Current?.Output.ItemId}"]));
        player.PlayStep(new(["wheel", $"{MaxRecipes}"]));
        for (int turns = 0; !IsAtRecipe(); turns++)
        {
            if (turns == MaxRecipes) throw new StepFailure("the panel has no such recipe that he can pay for");
            player.PlayStep(new(["wheel", "-1"]));
        }
        for (int made = 0; made < times; made++)
        {
            int before = Traveller.Count(itemId);
            traveller.Click($"{name}/[CLK]make");
            if (Traveller.Count(itemId) <= before) throw new StepFailure($"he could make it only {made} times");
        }
        traveller.ClosePanel();

        bool IsAtRecipe() => panel.Current is { } recipe && recipe.Output.ItemId == itemId && Crafting.CanPay(recipe.Inputs);
    }

    protected static int Times(Words words) => words.TryTake("times") ? words.Int() : 1;
}

sealed class CraftStep()
    : RecipePanelStep("craft ITEM [times N] [at table]", "make it by clicking, by hand or at the nearest table")
{
    const int Table = 60000;

    public override void Play(Words words, ScenarioPlayer player)
    {
        int itemId = words.Int(), times = Times(words);
        var traveller = new Traveller(player);
        var panel = traveller.Open<PanelCrafting>(GameAction.Crafting, words.TryTake("at", "table") ? Table : null);
        string category = $"PanelCrafting/[CLK]tag{RecipeBook.CategoryOf(ConfigManager.Instance.ItemDataMap[itemId])}";
        traveller.Click(category);
        // The second click folds it up again; unfolded, it pushes the other categories out of sight.
        traveller.Click(category);
        Make(panel, itemId, times, player);
    }
}

sealed class BrewStep() : RecipePanelStep("brew ITEM [times N]", "make it by clicking at the nearest alchemy table")
{
    const int AlchemyTable = 80000;

    public override void Play(Words words, ScenarioPlayer player) =>
        Make(new Traveller(player).Open<PanelAlchemy>(GameAction.Use, AlchemyTable), words.Int(), Times(words), player);
}

sealed class SmeltStep() : Step(
    "smelt ITEM with FUEL",
    "put all of both into the nearest furnace, turn the clock by six hours, and take out the product and the fuel that is left")
{
    const int Furnace = 70000, Hours = 6;

    public override void Play(Words words, ScenarioPlayer player)
    {
        int source = words.Int(), fuel = words.After("with").Int();
        var traveller = new Traveller(player);
        traveller.Open<PanelFurnace>(GameAction.Use, Furnace);
        Put("input", source);
        Put("burn", fuel);
        traveller.ClosePanel();
        World.Default!.GetSystem<WorldTimeSystem>().WorldTime += Hours * WorldTimeSystem.SecondsAnHour;

        traveller.Open<PanelFurnace>(GameAction.Use, Furnace);
        traveller.Click("PanelFurnace/BgImage");
        bool wantsFuel = InterfaceReadings.Node(new(["PanelFurnace/[CLK]burn"])).ActiveInHierarchy;
        if (!wantsFuel) traveller.Click("PanelFurnace/[CLK]getFuel");
        traveller.ClosePanel();

        void Put(string button, int itemId)
        {
            traveller.Click($"PanelFurnace/[CLK]{button}");
            traveller.Click($"bag/{itemId}");
            if (Traveller.Count(itemId) > 0) traveller.Click("PanelNumberFilter/[CLK]OK");
        }
    }
}
