using Vesk.Framework;

namespace Thornveil.Scenarios;

sealed class TraceStep() : Step("trace messages", "print each notification (NAME:VIEW) and command (CONTROLLER:NUMBER)")
{
    /// <summary>What was traced and has not been asked for yet.</summary>
    internal static readonly Queue<string> Unheard = [];

    public override void Play(Words words, ScenarioPlayer player)
    {
        Unheard.Clear();
        Facade.Instance.Posting += (name, args) => Note(args is [string about, ..] ? $"{name}:{about}" : name);
        Facade.Instance.Commanding += (controller, number) => Note($"{controller}:{number}");
    }

    static void Note(string message)
    {
        Console.WriteLine(message);
        Unheard.Enqueue(message);
    }
}

sealed class HeardStep() : Step("heard MESSAGE ...", "these were traced in this order, after those of the last such line")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        foreach (string wanted in words.Rest())
            if (!SkipTo(wanted)) throw new StepFailure($"{wanted} did not come, or came too early");
    }

    static bool SkipTo(string wanted)
    {
        while (TraceStep.Unheard.TryDequeue(out var message))
            if (message == wanted) return true;
        return false;
    }
}
