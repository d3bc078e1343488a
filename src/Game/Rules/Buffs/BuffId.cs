namespace Thornveil;

/// <summary>The buffs that the code knows by name; the numbers are their ids in the buff table.</summary>
public enum BuffId : byte
{
    Burn = 2,
    Cold = 4,
    AttriEarth = 7, AttriFire, AttriWater, AttriWind,
    HPMax = 13, MPMax, MP_Regen, Poisoned, HP_Regen,
    Stun = 20, Stifle, Sunstroke, LowFever, SpeedSub, SpeedAdd, Water, Invincible, BearSuit, InstantHeal,
    KitsuneSuit = 30, PlagueDoctorSuit, ScholarSuit, FrogSuit, BeekeeperSuit, Petrification, WindBless, EarthBless, GhoulSuit,
    DarkAlpacaRide = 39, InstantMana,
}
