using System.Text.Json;
using Engine.Hosting;
using Thornveil.Launch;

namespace Thornveil.Scenarios;

enum OrderKind { PlayFrame, PlayStep, Read }

/// <summary>From a scenario to a further copy, as a line of JSON. Each gets one <see cref="Answer"/>.</summary>
sealed record Order(OrderKind Kind, string[] Words);

/// <param name="IsBusy">A step is under way, and needs more frames.</param>
sealed record Answer(bool IsBusy, string? Value, string? Failure);

/// <summary>The program as a further copy in somebody else's scenario: it plays no frame that it is not told to.</summary>
sealed class Follower
{
    readonly TextWriter answers = Console.Out;
    readonly ScenarioPlayer player;

    public Follower(CommandLine line) => player = new(line) { BeforeFrame = AwaitFrame };

    /// <summary>Until the input ends; then the program does too. False, and the reason is printed, if that goes wrong.</summary>
    public bool Run()
    {
        Console.SetOut(Console.Error);
        return player.Supervise(() =>
        {
            Launcher.Start(player.Line);
            LockstepSocket.Install();
            while (NextOrder(isBusy: false) is { } order)
            {
                Action work = order.Kind == OrderKind.PlayStep ? () => player.PlayStep(new(order.Words)) : () => App.Step();
                Reply(isBusy: false, failure: player.FailureOf(work));
            }
            string? failure = player.FailureOf(App.Stop);
            if (failure is not null) Console.Error.WriteLine($"the end: {failure}");
            return failure is null;
        });
    }

    void AwaitFrame()
    {
        Reply(isBusy: true);
        if (NextOrder(isBusy: true) is null) throw new StepFailure("the scenario has ended");
    }

    /// <summary>Readings are answered on the way, even in the middle of a step.</summary>
    Order? NextOrder(bool isBusy)
    {
        while (Console.ReadLine() is { } text)
        {
            var order = JsonSerializer.Deserialize<Order>(text)!;
            if (order.Kind != OrderKind.Read) return order;

            var words = new Words(order.Words);
            try
            {
                Reply(isBusy, value: Condition.Show(Vocabulary.TakeReading(words).Read(words)));
            }
            catch (StepFailure failure)
            {
                Reply(isBusy, failure: failure.Message);
            }
        }
        return null;
    }

    void Reply(bool isBusy, string? value = null, string? failure = null) =>
        answers.WriteLine(JsonSerializer.Serialize(new Answer(isBusy, value, failure)));
}
