namespace Play.Tests;

/// <summary>
/// A host is killed and comes back, and knows nobody. His guests come back in another order, and each is still himself.
/// </summary>
public sealed class ForgetfulHostTests
{
    const string SetsUpAStatue = "repeat 1 give statue 0 ; wait 1 frames ; select item 40000999 ; use at";

    static readonly string[] Dies = ["save world", "cut line ann", "cut line me", "start"];

    static readonly string[] IsBack = ["mend line me", "go online", "wait until on bob trouble == none"];

    static readonly string[] AllAreHere =
    [
        "wait until on bob room-paused == no", "mend line ann", "wait until on ann room-paused == no",
        .. new[] { "", "on ann ", "on bob " }.Select(game => $"wait until {game}players == 3"),
    ];

    static readonly string[] EachIsHimself =
    [
        .. AllAreHere,
        .. new[] { "", "on bob " }.Select(game => $"wait until {game}id.x 10001 == 44.5"),
        .. new[] { "", "on ann " }.Select(game => $"wait until {game}id.x 20001 == 50.5"),
    ];

    [Fact]
    public async Task GuestsKeepTheirIds() => await TheProgram.PlaysWell(
    [
        "start relay", "start copy ann", "start copy bob", "new world home seed 7", "set difficulty 3",
        "set tile 438 40 to 439 62 110015", "set tile 440 40 to 443 62 0", "put player 60.5 440", "save world", "leave world",
        "host home", "on ann join home", "on ann enter world", "on bob join home", "on bob enter world",
        "on ann put player 44.5 440", "on bob put player 50.5 440", "wait 1 second",

        "# The answer to him is lost, since his line drops once more.",
        .. Dies, .. IsBack, "jam line bob in", "enter world", "wait until players == 2", "cut line bob", "mend line bob",
        .. EachIsHimself, .. Builds("bob", "440 52"),

        "# It is lost, since the host's own line drops.",
        .. Dies, .. IsBack, "jam line me out", "enter world", "wait until players == 2", "cut line me", "mend line me",
        .. EachIsHimself, .. Builds("bob", "440 53"),

        "# While nobody hears him, he sets up a statue.",
        "jam line me in", $"on bob {SetsUpAStatue} 440 49", "wait 10 frames",
        .. Dies, .. IsBack, "enter world", .. EachIsHimself, .. ThereAre(statues: 1),

        "# His game was killed, too, and gets the ids that were hers. She gets others, though the first answer to her is lost.",
        "jam line me in", $"on ann {SetsUpAStatue} 440 46", "wait 10 frames",
        .. Dies, "kill copy bob", "start copy bob", .. IsBack, "enter world",
        "on bob go online", "on bob enter world", "mend line ann", "wait until on ann trouble == none", "jam line ann in",
        "wait until players == 3", "cut line ann", .. AllAreHere,
        "wait until id.x 20001 == 44.5", "wait until on bob id.x 20001 == 44.5",
        .. Builds("ann", "440 43"), .. ThereAre(statues: 2), "agree on cells units",
    ]);

    static string[] Builds(string guest, string cell) =>
    [
        $"on {guest} repeat 1 give 110000 1 ; wait 1 frames ; select item 110000 ; use at {cell}",
        $"wait until tile {cell} == 110000",
    ];

    static IEnumerable<string> ThereAre(int statues) =>
        new[] { "", "on ann ", "on bob " }.Select(game => $"wait until {game}statues == {statues}");
}
