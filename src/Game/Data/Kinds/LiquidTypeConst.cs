namespace Thornveil;

/// <summary>The liquids as items and buckets number them.</summary>
public static class LiquidTypeConst
{
    public const byte Water = 0;
    public const byte Lava = 1;
}

/// <summary>What a cell holds, as network messages number it.</summary>
public enum LiquidKind : byte { None, Water, Lava }
