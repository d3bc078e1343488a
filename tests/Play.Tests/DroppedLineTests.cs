namespace Play.Tests;

/// <summary>
/// A guest does everything that moves an item between her bag and the host's world, and either line drops at each point of the
/// exchange. Afterwards every item is where she meant it to be, once.
/// </summary>
public sealed class DroppedLineTests
{
    /// <summary>The ways in which a line is jammed in turn before it is cut, for her line and for the host's.</summary>
    static readonly (string Lost, string[] Hers, string[] His)[] Points =
    [
        ("her word", ["out"], ["in"]),
        ("the answer", ["in"], ["out"]),
        ("her confirmation of the answer", ["in", "out"], ["out", "in"]),
    ];

    [Fact]
    public async Task NoItemIsDoubledOrLost()
    {
        List<string> script =
        [
            "start relay", "start copy ann", "new world home seed 7", "set difficulty 3", "save world", "leave world",
            "host home", "on ann join home", "on ann enter world",
        ];
        foreach (var (lost, hers, his) in Points)
            foreach (var round in Exchange.Rounds)
            {
                script.AddRange([$"# Her line loses {lost}.", .. Play(round, "ann", hers)]);
                script.AddRange([$"# His line loses {lost}.", .. Play(round, "me", his)]);
            }
        await TheProgram.PlaysWell(script);
    }

    static IEnumerable<string> Play(Exchange[] round, string line, string[] jams) =>
    [
        .. Exchange.Prepare(round),
        $"jam line {line} {jams[0]}", .. Exchange.Do(round),
        .. jams.Skip(1).SelectMany(way => new[] { $"jam line {line} {way}", "wait 10 frames" }),
        $"cut line {line}", "wait until on ann room-paused == yes", $"mend line {line}", "wait until on ann room-paused == no",
        "wait 30 frames", .. Exchange.ComesTrue(round), "agree on cells containers units",
    ];
}
