namespace Thornveil;

/// <summary>The species by their ids in the creature table: 200000 plus the kind.</summary>
public static class CreatureIDConst
{
    public const int ALPACA = 200000;
    public const int SLIME = 200001;
    public const int FROG = 200002;
    public const int HYENA = 200003;
    public const int ONIONMONSTER = 200004;
    public const int SPIDER = 200005;
    public const int BOAR = 200006;
    public const int BISON = 200007;
    public const int BROWNALPACA = 200008;
    public const int ANGORA = 200009;
    public const int GIANTANGORA = 200010;
    public const int HERMITCRAB = 200011;
    public const int OSTRICH = 200012;
    public const int TREESPIRIT = 200013;
    public const int FALCON = 200014;
    public const int BAT = 200015;
    public const int BEE = 200016;
    public const int HAWK = 200017;
    public const int GREEDYCHEST = 200018;
    public const int GHOST = 200019;
    public const int WRAITH = 200020;
    public const int SLIME_FIRE = 200021;
    public const int SLIME_ICE = 200022;
    public const int DARK_ALPACA_RIDER = 200023;
    public const int DRAGONFISH = 200024;
    public const int PIRANHA = 200025;
    public const int GIANT_DRAGONFISH = 200026;
    public const int GIANT_HERMITCRAB = 200027;
    public const int GIANT_HAWK = 200028;
    public const int GIANT_FROG = 200029;
    public const int ICE_CHEST = 200030;
    public const int STONE_CHEST = 200031;
    public const int LAVA_CHEST = 200032;
    public const int ICE_ALPACA = 200033;
    public const int LAVA_ALPACA = 200034;
    public const int STONE_ALPACA = 200035;
    public const int FLY_ALPACA = 200036;
    public const int ANCIENT_SLIME = 200037;
    public const int ANCIENT_SLIME_ICE = 200038;
    public const int ANCIENT_SLIME_LAVA = 200039;
    public const int WRAITH_DARK = 200040;
    public const int GHOST_WHITE = 200041;
    public const int GIANT_FALCON = 200042;
    public const int FORTUNE_BROCADE_RABBIT = 200043;
    public const int GHOUL = 200044;
    public const int SKELETON_ARCHER = 200045;
    public const int SKELETON = 200046;
    public const int FORTRESS_GUARDIAN = 200047;
    public const int GIANT_GHOUL = 200048;
    public const int GIANT_SKELETON = 200049;
}
