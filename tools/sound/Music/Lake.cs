using Workshop.Score;

namespace Workshop.Music;

/// <summary>A lake under the earth: a low flute over slow bells, and another flute that answers from the far shore.</summary>
class Lake : ISoundMaker
{
    const string
        Water = "G4:3 A4:.5 G4:.5 / E4:1 C4:3 / -:1 D4:1 E4:1 G4:1 / A4:3 -:1 / ",
        Home = "D5:1.5 C5:.5 A4:1 E4:1 / G4:3 -:1",
        FarShore = "A5:2 C6:.5 A5:.5 G5:1 / D5:3 -:1 / -:4 / -:4 / E5:1 G5:1 A5:2 / G5:3 -:1",
        NearShore = "-:1 A4:1 G4:1 E4:1 / D4:3 -:1 / -:4 / -:4 / E4:1 G4:1 A4:1 C5:1 / D5:3 -:1";

    public IEnumerable<Clip> Clips() => [Clip.Music("music_lake", Write)];

    static Theme Write()
    {
        var lake = new Theme(Scale.C, beatsPerMinute: 64, bars: 32) { Room = new(3.2f, 2600, 1.05f) };
        lake.Seats[Part.LowFlute] = new(-4, 0.1f, -7);
        lake.Seats[Part.Flute] = new(-9, 0.5f, 2);
        lake.Seats[Part.Bell] = new(-4, -0.1f, -4);
        lake.Seats[Part.Scallops] = new(-6, -0.3f, -7);

        lake.Melody(Part.LowFlute, 2, Water + "G4:3 A4:.5 G4:.5 / E4:1 C5:3 / " + Home, 0.62f);
        lake.Melody(Part.Flute, 14, FarShore, 0.5f);
        lake.Melody(Part.LowFlute, 16, NearShore, 0.58f);
        lake.Melody(Part.Zither, 24, Water + "C5:3 D5:.5 C5:.5 / A4:1 E5:3 / " + Home, 0.62f);
        lake.Melody(Part.LowFlute, 25, "-:2 G4:1 E4:1 / -:4 / -:1 E4:1 D4:2 / -:4 / -:2 A4:1 C5:1", 0.45f);

        const string full = "xxx.x.xx", few = "x.x.....", wide = "x...x...";
        foreach (var (bar, root, mask, drone) in new[]
        {
            (0, "G4", full, "D3 G3"), (2, "C5", few, "C3 G3"), (4, "G4", wide, "D3 G3"), (6, "C5", few, "C3 G3"),
            (8, "G4", few, "D3 G3"), (10, "G4", full, "D3 G3"), (12, "D4", full, "D3 A3"), (14, "D4", wide, "D3 A3"),
            (16, "D4", few, "D3 A3"), (18, "C5", wide, "C3 G3"), (20, "A4", few, "E3 A3"), (22, "G4", full, "D3 G3"),
            (24, "C5", few, "C3 G3"), (26, "G4", wide, "D3 G3"), (28, "C5", few, "C3 G3"), (30, "G4", few, "D3 G3"),
        })
        {
            Ripple(lake, bar, Scale.Key(root), mask);
            lake.Pad(bar, 2, drone);
        }
        lake.Scallops(14, "D3 D3 D3 D3 C3 C3 A2 A2", 0.42f, "x.xxx.x.x.x.....");
        return lake;
    }

    /// <summary>A scallop at half speed: one bass note, and a bump of bells that takes two bars.</summary>
    static void Ripple(Theme lake, int bar, int root, string mask)
    {
        int[] steps = [0, 3, 5, 6, 7, 6, 5, 3];
        lake.Notes.Add(new(Part.Bass, bar * 4, 6, root - 24, 0.42f));
        for (int beat = 0; beat < 8; beat++)
            if (mask[beat] == 'x') lake.Notes.Add(new(Part.Bell, bar * 4 + beat, 2, lake.Scale.Step(root, steps[beat]), 0.4f));
    }
}
