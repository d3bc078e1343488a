namespace Workshop.Items;

/// <summary>Cream signs on round badges, in the colour of what the buff does.</summary>
class BuffIcons : IPainter
{
    static readonly Tones Cream = "#FFF1D2";

    static readonly (string Key, Tones Colour, Action<Canvas, Tones> Sign)[] All =
    [
        ("burn", "#E8502E", BuffSigns.Burning),
        ("cold", "#5FA8E8", BuffSigns.Snowflake),
        ("earth", Element.Earth.Tones, BuffSigns.FriendOf(Element.Earth)),
        ("fire", Element.Fire.Tones, BuffSigns.FriendOf(Element.Fire)),
        ("water", Element.Water.Tones, BuffSigns.FriendOf(Element.Water)),
        ("wind", Element.Wind.Tones, BuffSigns.FriendOf(Element.Wind)),
        ("vigor", "#D8435A", BuffSigns.MoreLife),
        ("spring", "#3C7FE0", BuffSigns.MoreMana),
        ("focus", "#7A5AD0", BuffSigns.Focus),
        ("poison", "#6FA83A", BuffSigns.Skull),
        ("regen", "#4FB06A", BuffSigns.Sprout),
        ("stun", "#E0A62E", BuffSigns.Stars),
        ("stifle", "#4A7890", BuffSigns.Bubbles),
        ("sunstroke", "#F0862E", BuffSigns.Sun),
        ("fever", "#E86A78", BuffSigns.Thermometer),
        ("slow", "#8A7A98", BuffSigns.Snail),
        ("speed", "#F0B92E", BuffSigns.Boot),
        ("water-drop", "#3FA8DC", BuffSigns.Drops),
        ("shield", "#E8B23A", BuffSigns.StarShield),
        ("bear", "#A0683E", BuffSigns.Paw),
        ("heal", "#5FB548", BuffSigns.Cross),
        ("kitsune", "#E8742E", BuffSigns.Fox),
        ("plague", "#5A5470", BuffSigns.BeakMask),
        ("scholar", "#3E6FA0", BuffSigns.ScholarsHat),
        ("frog", "#6FA83E", BuffSigns.Frog),
        ("beekeeper", "#F2AC2E", BuffSigns.Bee),
        ("petrify", "#7D86A3", BuffSigns.Cracks),
        ("wind-bless", "#3FB6A0", SpellSigns.Wing),
        ("earth-bless", "#A8763C", SpellSigns.EarthShield),
        ("ghoul", "#7C9060", BuffSigns.Tombstone),
        ("dark-ride", "#4E3C80", BuffSigns.Horseshoe),
        ("mana", "#4A8CF0", BuffSigns.ManaDrop),
    ];

    public IEnumerable<Picture> Pictures() => from buff in All
                                              select Frame.Icon($"buff-{buff.Key}", canvas =>
    {
        canvas.Solid(Shape.Circle(32, 32, 27), Cream, shade: 3, light: 0);
        canvas.Solid(Shape.Circle(32, 32, 22.5f), buff.Colour, shade: 5, light: 3, outline: 2);
        canvas.At(32, 32, () => buff.Sign(canvas, Cream), scale: 0.92f);
    });
}
