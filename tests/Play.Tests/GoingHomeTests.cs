namespace Play.Tests;

/// <summary>
/// A guest's word no longer reaches the host, and she cannot know. She does everything that moves an item out of her bag, and
/// then the room ends for her. What she has is looked up in her own world.
/// </summary>
public sealed class GoingHomeTests
{
    const string AtTheTitle = "wait until on ann view PanelGamePortal == appeared within 60 seconds";

    /// <summary>The relay keeps her place.</summary>
    const string IsBack = "on ann go online";

    /// <param name="Jam">Whose line falls silent.</param>
    /// <param name="Steps">Up to the title.</param>
    /// <param name="Return">Into a room for the next round.</param>
    sealed record Ending(string Jam, string[] Steps, params string[] Return);

    static readonly string[] ByTheMenu =
    [
        "on ann do settings", "wait until on ann view PanelGameSettings == appeared",
        "on ann click PanelGameSettings/[CLK]BtnGameWorldBackMainMenu", "wait until on ann view PanelAlert == appeared",
        "on ann click PanelAlert/[CLK]BtnRight", AtTheTitle,
    ];

    static readonly Dictionary<string, Ending> Endings = new()
    {
        ["menu"] = new("ann out", [.. ByTheMenu, "mend line ann"], IsBack),
        ["window"] = new("ann out", ["on ann close window", "quit copy ann", "mend line ann", "start copy ann"], IsBack),
        ["countdown"] = new("ann out", ["cut line ann", AtTheTitle, "mend line ann"], IsBack),
        ["host leaves"] = new(
            "me in", ["close window", "start", AtTheTitle, "mend line me"],
            "host home", "on ann join home"),
        ["host never comes back"] = new(
            "me in", ["cut line me", "start", AtTheTitle, "mend line me"],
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
        foreach (var round in Exchange.Rounds)
            script.AddRange(
            [
                "on ann enter world", .. Exchange.Prepare(round),
                $"jam line {ending.Jam}", .. Exchange.Do(round), .. ending.Steps,
                "on ann enter world attic", .. round.SelectMany(exchange => exchange.Home).Select(has => $"expect {has}"),
                "on ann leave world", .. ending.Return,
            ]);
        await TheProgram.PlaysWell(script);
    }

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
