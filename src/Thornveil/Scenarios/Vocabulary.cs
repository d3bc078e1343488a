using Engine.Resources;
using Thornveil.Launch;

namespace Thornveil.Scenarios;

/// <summary>All steps and readings that the program knows.</summary>
static class Vocabulary
{
    static readonly List<Step> steps = TypeRegistry.CreateAll<Step>(typeof(Step).Assembly);

    static readonly List<Reading> readings =
        [.. TypeRegistry.CreateAll<IReadings>(typeof(Step).Assembly).SelectMany(subject => subject.All)];

    public static Step TakeStep(Words words) => Take(steps, words, "step");

    public static Reading TakeReading(Words words) => Take(readings, words, "reading");

    public static void Print()
    {
        Print("Steps", steps);
        Print("Readings", readings);
    }

    static void Print(string title, IEnumerable<Phrase> phrases)
    {
        Console.WriteLine($"{title}:");
        Listing.Print(phrases.Select(phrase => (phrase.Usage, phrase.Help)).Order());
    }

    /// <summary>Of "wait" and "wait until" the longer name wins.</summary>
    static T Take<T>(List<T> phrases, Words words, string kind) where T : Phrase =>
        phrases.OrderByDescending(phrase => phrase.Name.Length).FirstOrDefault(phrase => words.TryTake(phrase.Name))
        ?? throw new StepFailure($"no {kind} is written like this; {Option.Steps.Name} lists them");
}
