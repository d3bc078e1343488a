namespace Play.Tests;

/// <summary>Something by which a guest moves items between her bag and the host's world.</summary>
/// <param name="Before">While the lines are sound.</param>
/// <param name="Does">Her hands, which must get by without any answer.</param>
/// <param name="Home">What she has if she goes home without any answer.</param>
/// <param name="After">What becomes true by itself once the lines are sound again, and then holds.</param>
sealed record Exchange(string[] Before, string Does, string[] Home, params string[] After)
{
    public const string Yard = "440 40 to 443 62";

    const string Station = "440 52", Close = "do settings ; wait 20 frames";

    /// <summary>Her bag is full, and she changes her worn sword for the good one in the chest.</summary>
    public static readonly Exchange Swap = new(
        Open(50000, "PanelChest", "give 50000000 90",
            $"{Put(50000000)} ; give 50000000 20 ; repeat 34 give 50000001 10"),
        $"{Put(50000000)} ; {Take(0)} ; {Close}",
        [Has(50000000, 20), Has(50000001, 340), $"on ann stock 50000000 {Yard} == 110"]);

    /// <summary>The same for a host who was killed and has come back, where it differs.</summary>
    string[] AfterRestart { get => field ?? After; init; }

    static readonly Exchange Chest = new(
        Open(50000, "PanelChest", "give 70000000 5 ; give 40000024 7 ; give 50000000 90",
            $"{Put(70000000)} ; {Put(50000000)} ; give 50000000 20"),
        $"{Put(50000000)} ; {Take(0)} ; {Take(1)} ; {Put(40000024)} ; {Close}",
        [Has(70000000, 5), Has(40000024, 7), Has(50000000, 110)],
        Has(70000000, 5), Stock(70000000, 5), Has(40000024, 0), Stock(40000024, 7), Has(50000000, 90), Stock(50000000, 110));

    static readonly Exchange Furnace = new(
        Open(70000, "PanelFurnace", "give 130007 3 ; give 40000024 7", $"click PanelFurnace/[CLK]input ; {Put(130007)}"),
        $"click PanelFurnace/[CLK]getInput ; click PanelFurnace/[CLK]burn ; {Put(40000024)} ; {Close}",
        [Has(130007, 3), Has(40000024, 7)],
        Has(130007, 3), Stock(130007, 3), Has(40000024, 0), Stock(40000024, 7));

    static readonly Exchange Table = new(
        Open(90000, "PanelEnchantment", "give 50000000 30 ; give 51000007 9",
            "click PanelEnchantment/[CLK]input ; click bag/50000000"),
        $"click PanelEnchantment/[CLK]getInput ; click PanelEnchantment/[CLK]burn ; click bag/51000007 ; {Close}",
        [Has(50000000, 30), Has(51000007, 9)],
        Has(50000000, 30), Stock(50000000, 30), Has(51000007, 0), Stock(51000007, 9));

    static readonly Exchange[] Building =
    [
        new([], Use(110000, "440 48"), [Has(110000, 1)], "tile 440 48 == 110000", Stock(110000, 1)),

        // It stands on the block, which the host has perhaps not placed yet.
        new([], Use(180005, "441 48"), [Has(180005, 1)], "tile 441 48 == 180005", Stock(180005, 1)),
        new(["set wall 441 48 1"], Use(20020000, "440 48"), [Has(20020000, 1)], Stock(20020000, 1), Has(20020000, 0)),

        // The host refuses it: she sees air where he has a block.
        new(["set tile 440 49 110015", "wait 10 frames", "on ann set tile 440 49 0"], Use(140000, "440 49"),
            [Has(140000, 1)], Has(140000, 1), Stock(140000, 1)),
        new(["set tile 439 47 0"], Use(40000003, "439 47"), [Has(40000003, 1)], "water 439 47 == 255"),
        new(["set tile 439 49 0", "pour water 439 49"], Use(40000002, "439 49"),
            [Has(40000002, 1)], "water 439 49 == 0", Stock(40000003, 1), Stock(40000002, 0)),
    ];

    static readonly Exchange[] Belongings =
    [
        new(["set wall 440 48 to 443 51 1", "wait 3 frames", "place tile 441 49 220001"],
            $"give 70000032 1 ; use at 441 49 ; wait 20 frames ; click bag/70000032 ; {Close}",
            [Has(70000032, 1)], Has(70000032, 0), Stock(70000032, 1)),
        new(["spawn pile item 40000030 5 at 44.5 440"], "put player 44.5 440 ; wait 20 frames ; put player 50.5 440",
            [], Has(40000030, 5), Stock(40000030, 5))
        {
            // The pile has another id now, so it lies there again.
            AfterRestart = [Has(40000030, 0), Stock(40000030, 5)],
        },
        new([], "give 180001 4 ; wait 1 frames ; throw 180001 ; put player 47.5 440", [Has(180001, 4)], Stock(180001, 4)),
        new(["spawn woolly creature 0 at 46.5 440", "afflict woolly Stun 1 99"], Use(55000001, "440 46"),
            [Has(55000001, 1)], "unit saddle woolly == 55000001", Stock(55000001, 0))
        {
            // The alpaca has another id now, so the saddle falls at her feet.
            AfterRestart = [Stock(55000001, 1)],
        },
    ];

    static readonly Exchange[] Magic =
    [
        // She knows the spells of the stone, so its gift is dust.
        new(["place tile 440 47 240001", "on ann repeat 1 give 60000028 ; give 60000031 ; give 60000058 ; give 60000061"],
            "use at 440 47", [], "tile 440 47 == 240000", "on ann bag.count 40000050 > 0"),
        new([], "give statue 0 ; wait 1 frames ; select item 40000999 ; use at 440 49",
            ["on ann bag.statues 0 == 1"], "statues == 1", "on ann bag.statues 0 == 0"),
    ];

    static readonly Exchange Death = new(
        [], "give 110000 7 ; give scroll 60000000 ; wait 1 frames ; set vitals 0 0 ; wait until bag.count 110000 == 0",
        [Has(110000, 7), Has(40000094, 1)], Stock(110000, 7), "piles == 1", "on ann player.dead == no");

    /// <summary>What she does in one go. She can have only one container open.</summary>
    public static readonly Exchange[][] Rounds = [[Chest, .. Building], [Furnace, .. Belongings], [Table, .. Magic], [Death]];

    /// <summary>An empty yard with a floor, and in it all that the round needs. The host stands aside.</summary>
    public static IEnumerable<string> Prepare(Exchange[] round) =>
    [
        $"set tile {Yard} 0", $"set wall {Yard} 0", "set tile 438 40 to 439 62 110015", "put player 60.5 440", "sweep up",
        "on ann repeat 1 put player 50.5 440 ; empty bag", "wait 30 frames",
        .. round.Reverse().SelectMany(exchange => exchange.Before), "wait 10 frames",
    ];

    public static IEnumerable<string> Do(Exchange[] round) =>
        round.SelectMany(exchange => exchange.Does.Split(" ; ")).Select(step => $"on ann {step}").Append("wait 10 frames");

    public static IEnumerable<string> ComesTrue(Exchange[] round, bool isHostNew = false)
    {
        string[] truths = [.. round.SelectMany(exchange => isHostNew ? exchange.AfterRestart : exchange.After)];
        return [.. truths.Select(truth => $"wait until {truth}"), "wait 10 frames", .. truths.Select(truth => $"expect {truth}")];
    }

    static string Has(int itemId, int count) => $"on ann bag.count {itemId} == {count}";

    static string Stock(int itemId, int count) => $"stock {itemId} {Yard} == {count}";

    static string Use(int itemId, string cell) => $"give {itemId} 1 ; wait 1 frames ; select item {itemId} ; use at {cell}";

    static string Put(int itemId) => $"click bag/{itemId} ; click PanelNumberFilter/[CLK]OK";

    static string Take(int chestSlot) => $"click PanelChest/{chestSlot} ; click PanelNumberFilter/[CLK]OK";

    static string[] Open(int tileId, string panel, string gifts, string firstMove) =>
    [
        $"place tile {Station} {tileId}", "wait 10 frames", $"on ann repeat 1 {gifts} ; use at {Station}",
        $"wait until on ann view {panel} == appeared", $"on ann repeat 1 {firstMove}",
    ];
}
