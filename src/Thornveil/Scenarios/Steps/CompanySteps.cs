using Engine.Time;

namespace Thornveil.Scenarios;

sealed class StartRelayStep() : Step("start relay [OPTIONS]", "start a relay for this game and its copies, in place of any other")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().StartRelay(words.Rest());
}

sealed class KillRelayStep() : Step("kill relay", "end it without a word")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().KillRelay();
}

sealed class StartCopyStep() : Step("start copy NAME [OPTIONS]", "start another game, with a data folder of its own")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        Company.Gather().StartCopy(words.Text(), player.Line, words.Rest());
}

sealed class QuitCopyStep() : Step("quit copy NAME", "let it end properly, and save nothing")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().Dismiss(words.Text()).Quit();
}

sealed class KillCopyStep() : Step("kill copy NAME", "end it as a crash would; started again, it finds its data folder")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().Dismiss(words.Text()).Kill();
}

sealed class OnStep() : Step("on NAME STEP", "let a copy take the step; all games run meanwhile")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var copy = Company.Gather().Copy(words.Text());
        copy.BeginStep(words.Rest());
        while (copy.IsBusy) player.Frame();
    }
}

sealed class MeanwhileStep() : Step("meanwhile NAME STEP", "let a copy begin the step, and go on with the next line")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().Copy(words.Text()).BeginStep(words.Rest());
}

sealed class AwaitStep() : Step("await NAME", "let all games run until the copy has finished its step")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var copy = Company.Gather().Copy(words.Text());
        while (copy.IsBusy) player.Frame();
    }
}

sealed class DelayLineStep() : Step("delay line NAME MILLISECONDS", "of game time, each way between a copy, or me, and the relay")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        Company.Gather().ProxyOf(words.Text()).DelayFrames = Round.HalfToEven(words.Float() / 1000 / Clock.FixedStep);
}

sealed class JamLineStep() : Step("jam line NAME out|in|none", "hold up everything to or from a copy, or me, until it is cut")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        Company.Gather().ProxyOf(words.Text()).Jam = words.Choice<Jam>();
}

sealed class CutLineStep() : Step("cut line NAME", "break the connection of a copy, or of me, and refuse new ones")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().ProxyOf(words.Text()).Cut();
}

sealed class MendLineStep() : Step("mend line NAME", "let it connect again")
{
    public override void Play(Words words, ScenarioPlayer player) => Company.Gather().ProxyOf(words.Text()).Mend();
}

sealed class CompanyReadings : IReadings
{
    public IEnumerable<Reading> All =>
        [new("on NAME READING", "a reading of a copy", words => Company.Gather().Copy(words.Text()).Read(words.Rest()))];
}
