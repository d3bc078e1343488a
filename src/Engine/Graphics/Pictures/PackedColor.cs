namespace Engine.Graphics;

/// <summary>A colour as the GPU gets it: four bytes, alpha multiplied in. With alpha 0 it adds to what lies behind.</summary>
public readonly record struct PackedColor(byte R, byte G, byte B, byte A)
{
    public static readonly PackedColor White = new(255, 255, 255, 255);

    public static implicit operator PackedColor(Color color)
    {
        var unit = Vector4.Clamp(color.ToVector(), Vector4.Zero, Vector4.One);
        var bytes = (unit with { W = 1 }) * unit.W * 255 + new Vector4(0.5f);
        return new((byte)bytes.X, (byte)bytes.Y, (byte)bytes.Z, (byte)bytes.W);
    }

    /// <summary>A tint for glows: brightens, and hides nothing.</summary>
    public static PackedColor Additive(Color color) => (PackedColor)color with { A = 0 };
}
