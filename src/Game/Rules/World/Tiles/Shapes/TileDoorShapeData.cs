using static Thornveil.TileFacingRules;

namespace Thornveil;

/// <summary>The shape byte of a door, unpacked.</summary>
public readonly record struct TileDoorShapeData(bool faceLeft, bool isOpen)
{
    public TileDoorShapeData(byte shape) : this(FaceLeft(shape), IsOpen(shape)) { }

    public static bool IsOpen(byte shape) => (shape & DoorOpenShapeMask) != 0;

    public static bool FaceLeft(byte shape) => (shape & FlipXShapeMask) != 0;

    public byte GetShape() => (byte)((faceLeft ? FlipXShapeMask : 0) | (isOpen ? DoorOpenShapeMask : 0));
}
