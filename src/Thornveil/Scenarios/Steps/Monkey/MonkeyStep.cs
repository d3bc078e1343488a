namespace Thornveil.Scenarios;

sealed class MonkeyStep() : Step("monkey N bouts [at the title|in the editor|at a chest] [staying] [seed N]",
    "random keys, clicks, fingers and mishaps; fails if anything sticks. Staying, he answers no question and does not leave")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var monkey = player.Monkey;
        int bouts = words.Int();
        var haunt = TakeHaunt(words.After("bouts"), monkey);
        monkey.Stays = words.TryTake("staying");
        if (words.TryTake("seed")) monkey.Chance = new(words.Int());

        for (int bout = 1; bout <= bouts; bout++)
        {
            haunt.PlayBout();
            player.FailAtLoggedError();
        }
    }

    public static Haunt TakeHaunt(Words words, Monkey monkey)
    {
        if (words.TryTake("at", "the", "title")) return new TitleHaunt(monkey);
        if (words.TryTake("in", "the", "editor")) return new EditorHaunt(monkey);
        if (words.TryTake("at", "a", "chest")) return new ChestHaunt(monkey);
        return new WorldHaunt(monkey);
    }
}

sealed class MonkeyRestsStep() : Step("monkey rests [at the title]", "end all that is passing or only cached; for \"level\"")
{
    public override void Play(Words words, ScenarioPlayer player) => MonkeyStep.TakeHaunt(words, player.Monkey).Rest();
}

sealed class MonkeyReportsStep() : Step("monkey reports", "print how long he has played, and what he has and has not met")
{
    public override void Play(Words words, ScenarioPlayer player) => Console.WriteLine(player.Monkey.Coverage);
}
