using static Thornveil.TileStateConst;

namespace Thornveil;

/// <summary>Which tiles can face either way, and how: furniture is mirrored, doors swing, platforms change their state.</summary>
public static class TileFacingRules
{
    public const byte FlipXShapeMask = 128;
    public const byte DoorOpenShapeMask = 64;

    /// <summary>Each style of platform has three states: flat and two stairs.</summary>
    public const int PlatformStatesPerStyle = 3;

    const byte Signpost = 1;
    const byte Cobweb = 8;

    public static bool UsesFlipX(int type, int state) => type switch
    {
        TileTypeConst.Sign => state == Signpost,
        TileTypeConst.Bed => true,
        TileTypeConst.Light => state != Campfire,
        TileTypeConst.SmallDecoration => IsSmallFurniture(state),
        TileTypeConst.LargeDecoration => IsLargeFurniture(state),
        _ => false,
    };

    public static bool IsSmallFurniture(int state) => state is not (Cobweb or Fortress_Stair or Vine or Waterweed);

    public static bool IsLargeFurniture(int state) => state is not (Stable or Stone_of_Recall or Recharge_Stone or Fireplace);

    public static bool UsesDoorSwing(int type, int state) => type == TileTypeConst.Door && state != Wooden_Trapdoor;

    public static bool UsesPlatformCycle(int type, int state) =>
        type == TileTypeConst.Platform && state < FORTRESS_PLATFORM_CENTER;

    public static bool CanTweakFacing(int type, int state) => KeepsFacingShape(type, state) || UsesPlatformCycle(type, state);

    /// <summary>The tile's shape byte carries a facing, which must outlive changes of its state.</summary>
    public static bool KeepsFacingShape(int type, int state) => UsesFlipX(type, state) || UsesDoorSwing(type, state);

    public static byte ToggleFlipXShape(byte shape) => (byte)(shape ^ FlipXShapeMask);

    /// <summary>−1 for left, +1 for right.</summary>
    public static int FacingFromShape(byte shape) => (shape & FlipXShapeMask) != 0 ? -1 : 1;

    public static byte CyclePlatformState(byte state) => state < FORTRESS_PLATFORM_CENTER
        ? (byte)(FlatPlatformState(state) + (state + 1) % PlatformStatesPerStyle)
        : state;

    /// <summary>The first state of the style that <paramref name="state"/> belongs to.</summary>
    public static byte FlatPlatformState(byte state) => (byte)(state - state % PlatformStatesPerStyle);
}
