using Workshop.Score;

namespace Workshop.Music;

/// <summary>
/// The mine: wooden bars and a zither walk beside the ore carts. Where the carts stop, the lake is heard from far away.
/// </summary>
class Mine : ISoundMaker
{
    const string
        Rails = "C5:.5 D5:1 C5:.5 A4:1 E4:1 / G4:1 A4:2 -:1 / C5:.5 E5:1 D5:.5 C5:1 A4:1 / G4:2 -:2 / ",
        Onward = "C5:.5 D5:1 C5:.5 A4:1 E4:1 / G4:1 A4:1 E5:2 / G5:.5 E5:1 D5:.5 C5:1 D5:1 / A4:3 -:1",
        Upward = "E5:.5 G5:1 E5:.5 D5:1 A4:1 / C5:1 D5:1 E5:2 / A5:.5 G5:1 E5:.5 D5:1 E5:1 / A4:3 -:1",
        Lamp = "E4:1 G4:1 A4:2 / C5:1.5 A4:.5 G4:2 / E4:1 G4:1 A4:1 C5:1 / D5:3 -:1 / ",
        Shadow = "E5:1 D5:1 C5:2 / D5:1.5 C5:.5 A4:2 / G4:1 A4:1 C5:1 G4:1 / A4:3 -:1";

    public IEnumerable<Clip> Clips() => [Clip.Music("music_mine", Write)];

    static Theme Write()
    {
        var mine = new Theme(Scale.C, beatsPerMinute: 80, bars: 40) { Room = new(2.8f, 2600, 1.05f) };
        mine.Seats[Part.LowFlute] = new(-15, 0.4f, 4);

        mine.Melody(Part.Bar, 2, Rails + Onward, 0.62f);
        mine.Melody(Part.Zither, 12, Lamp + Shadow, 0.56f);
        mine.Melody(Part.LowFlute, 21, "G4:3 A4:.5 G4:.5 / E4:1 C4:3", 0.5f);
        mine.Melody(Part.Zither, 24, Rails + Upward, 0.58f);
        mine.Melody(Part.Bar, 25, "-:2 E5:.5 D5:.5 C5:1 / -:4 / -:2 A4:.5 C5:.5 D5:1 / -:4 / -:2 C5:.5 A4:.5 C5:1", 0.48f);
        mine.Melody(Part.Bar, 34, Shadow, 0.58f);

        const string railRoots = "A2 A2 C3 G2 A2 C3 D3 A2", lampRoots = "A2 C3 C3 G2 C3 D3 G2 A2", walk = "x.x.x...x.x.....";
        mine.Scallops(0, "A2 A2", 0.36f, walk);
        mine.Scallops(2, railRoots, 0.38f, walk);
        mine.Scallops(10, "A2 A2", 0.36f, walk);
        mine.Scallops(12, lampRoots, 0.34f, "x...x.x.x...x...");
        mine.Scallops(24, railRoots, 0.36f, "x.x.x.x.x.x.....");
        mine.Scallops(32, "A2 A2 C3 D3 G2 A2", 0.36f, walk);
        mine.Bass(2, railRoots, 0.42f);
        mine.Bass(12, lampRoots, 0.42f);
        mine.Bass(24, railRoots, 0.42f);
        mine.Bass(34, "C3 D3 G2 A2", 0.42f);
        foreach (var (bar, bars, notes) in new[]
        {
            (0, 2, "E3 A3"), (10, 4, "E3 A3"), (14, 5, "G3 C4"), (19, 2, "E3 A3"), (21, 3, "C3 G3"), (32, 2, "E3 A3"),
            (38, 2, "E3 A3"),
        })
            mine.Pad(bar, bars, notes);

        var drops = new[] { (10, 1, "A5"), (11, 0, "D6"), (20, 1, "E6"), (23, 1, "A5"), (38, 2, "D6"), (39, 1, "A5") };
        foreach (var (bar, beat, note) in drops)
            mine.Notes.Add(new(Part.Bell, bar * 4 + beat, 2, Scale.Key(note), 0.42f));

        mine.Strokes(Part.HandDrum, 0, 12, "6...3...", "A2", 0.6f);
        mine.Strokes(Part.HandDrum, 24, 14, "6...3...", "A2", 0.6f);
        mine.Strokes(Part.Drum, 12, 12, "6...............", "A1", 0.6f);
        mine.Strokes(Part.Block, 0, 12, "..............43", "A4");
        mine.Strokes(Part.Block, 22, 18, "..............43", "A4");
        return mine;
    }
}
