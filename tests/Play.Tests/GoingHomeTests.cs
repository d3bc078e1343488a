namespace Play.Tests;

/// <summary>
/// A guest's word no longer reaches the host, or his answer her, and she cannot know which. She does everything that moves an
/// item out of her bag, and then the room ends for her. What she has is looked up in her own world.
/// </summary>
public sealed class GoingHomeTests
{
    const string AtTheTitle = "wait until on ann view PanelGamePortal == appeared within 60 seconds";

    /// <summary>The relay keeps her place.</summary>
    const string IsBack = "on ann go online";

    /// <param name="Jam">The line that falls silent before her word has reached the host.</param>
    /// <param name="LateJam">The same, before his answer has reached her.</param>
    /// <param name="Steps">Up to the title.</param>
    /// <param name="Return">Into a room for the next round.</param>
    sealed record Ending(string Jam, string LateJam, string[] Steps, params string[] Return);

    static readonly string[] ByTheMenu =
    [
        "on ann do settings", "wait until on ann view PanelGameSettings == appeared",
        "on ann click PanelGameSettings/[CLK]BtnGameWorldBackMainMenu", "wait until on ann view PanelAlert == appeared",
        "on ann click PanelAlert/[CLK]BtnRight", AtTheTitle,
    ];

    static readonly Dictionary<string, Ending> Endings = new()
    {
        ["menu"] = new("ann out", "ann in", [.. ByTheMenu, "mend line ann"], IsBack),
        ["window"] = new("ann out", "ann in", ["on ann close window", "quit copy ann", "mend line ann", "start copy ann"], IsBack),
        ["countdown"] = new("ann out", "ann in", ["cut line ann", AtTheTitle, "mend line ann"], IsBack),
        ["host leaves"] = new(
            "me in", "me out", ["close window", "start", AtTheTitle, "mend line me"],
            "host home", "on ann join home"),
        ["host never comes back"] = new(
            "me in", "me out", ["cut line me", "start", AtTheTitle, "mend line me"],
            "go online", "enter world", "leave world", "host home", "on ann join home"),
    };

    public static TheoryData<string> Ways => [.. Endings.Keys];

    [Theory, MemberData(nameof(Ways))]
    public async Task WhatTheHostNeverHeardOfIsHersAgain(string way)
    {
        var ending = Endings[way];
        List<string> script =
        [
            "start relay", "start copy ann", "on ann new world attic", "on ann save world", "on ann leave world",
            "new world home seed 7", "set difficulty 3", "save world", "leave world", "host home", "on ann join home",
        ];
        foreach (var round in Exchange.Rounds) script.AddRange([.. GoHome(round, ending.Jam), .. ending.Return]);
        script.AddRange(GoHome([Exchange.Swap], ending.LateJam));
        await TheProgram.PlaysWell(script);

        IEnumerable<string> GoHome(Exchange[] round, string jam) =>
        [
            "on ann enter world", .. Exchange.Prepare(round),
            $"jam line {jam}", .. Exchange.Do(round), .. ending.Steps,
            "on ann enter world attic", "wait 10 frames",
            .. round.SelectMany(exchange => exchange.Home).Select(has => $"expect {has}"), "on ann leave world",
        ];
    }

    /// <summary>She throws a sword out in every frame of the host's last save, and after it.</summary>
    [Fact]
    public async Task WhatTheLastSaveOfTheHostWouldMissStaysHers() => await TheProgram.PlaysWell(
    [
        "start relay", "start copy ann", "on ann new world attic", "on ann save world", "on ann leave world",
        "host home seed 7", "on ann join home", "on ann enter world", .. Exchange.Prepare([]),
        "on ann repeat 20 give 50000000 10", "wait 10 frames",
        "do settings", "wait until view PanelGameSettings == appeared",
        "click PanelGameSettings/[CLK]BtnGameWorldBackMainMenu", "wait until view PanelAlert == appeared",
        "click PanelAlert/[CLK]BtnRight", "wait until saving == yes",
        .. Enumerable.Repeat<string[]>(["on ann throw 50000000", "wait 1 frames"], 20).SelectMany(steps => steps),
        AtTheTitle, "on ann enter world attic", "expect on ann bag.count 50000000 == 200",
        "enter world home", "expect piles == 0",
    ]);

    /// <summary>What she has left behind is in the host's world alone.</summary>
    [Fact]
    public async Task WhoLeavesOnASlowLineHasNothingTwice()
    {
        List<string> script =
        [
            "start relay", "start copy ann", "on ann new world attic", "on ann save world", "on ann leave world",
            "new world home seed 7", "set difficulty 3", "save world", "leave world", "host home",
        ];
        foreach (var round in Exchange.Rounds)
            script.AddRange(
            [
                "on ann join home", "on ann enter world", .. Exchange.Prepare(round),
                "delay line ann 500", .. Exchange.Do(round), .. ByTheMenu, "wait until players == 1",
                "delay line ann 0", "on ann enter world attic", .. Exchange.ComesTrue(round), "on ann leave world",
            ]);
        await TheProgram.PlaysWell(script);
    }

    [Fact]
    public async Task AHostWhoWasKilledAndIsBackHearsOfItAll()
    {
        List<string> script =
        [
            "start relay", "start copy ann", "new world home seed 7", "set difficulty 3", "save world", "leave world",
            "host home", "on ann join home", "on ann enter world",
        ];
        foreach (var round in Exchange.Rounds)
            script.AddRange(
            [
                .. Exchange.Prepare(round), "save world", "jam line me in", .. Exchange.Do(round),
                "cut line me", "start", "mend line me", "go online", "enter world", "wait until on ann room-paused == no",
                "wait 30 frames", .. Exchange.ComesTrue(round, isHostNew: true),
            ]);
        await TheProgram.PlaysWell(script);
    }
}
