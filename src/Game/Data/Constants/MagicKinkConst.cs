namespace Thornveil;

/// <summary>The spells; each has a row of the magic table for every level.</summary>
public static class MagicKinkConst
{
    public const int FireBall = 1, Pyroblast = 2, FireWall = 3, DragonsBreath = 4, Flame = 5, Heal = 6;
    public const int IcicleArray = 7, IcicleArrow = 8, Recall = 10, ShatteringRock = 11, SpikyRock = 12;
    public const int Tornado = 14, WaterSteam = 15, Petrification = 16, WindRotatePill = 17, WindBreath = 18;
    public const int WindBless = 19, WindCallGhost = 20, EarthBless = 21, EarthDrill = 22, SummonUndead = 23;
}
