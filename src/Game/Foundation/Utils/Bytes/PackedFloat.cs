namespace Vesk.Utils;

/// <summary>
/// The float of saves and messages. It looks like IEEE 754 (sign, exponent byte, 23 digits) and is not: the mantissa has
/// no hidden one, digits are cut off instead of rounded, and below 1 the mantissa is the plain fraction whatever the
/// exponent says. So the resolution is never finer than 2^-23, and from 2^22 on it is whole numbers.
/// </summary>
public static class PackedFloat
{
    const int MantissaDigits = 23;
    const uint MantissaMask = (1 << MantissaDigits) - 1;
    const uint SignBit = 1u << 31;

    /// <summary>The exponent byte is this plus the number of digits before the point.</summary>
    const int Bias = 126;

    /// <summary>How many digits the format looks at on either side of the point.</summary>
    const int MaxDigits = 31;

    public static uint Pack(float value)
    {
        if (value == 0 || float.IsNaN(value)) return 0;

        double magnitude = Math.Min(Math.Abs((double)value), int.MaxValue);
        int leadingDigit = Math.ILogB(magnitude);
        int exponent = Bias + 1 + (leadingDigit < -MaxDigits ? 0 : leadingDigit);
        int wholeDigits = Math.Max(0, leadingDigit + 1);
        uint mantissa = (uint)(magnitude * PowerOfTwo(MantissaDigits - wholeDigits));
        return (value < 0 ? SignBit : 0) | (uint)exponent << MantissaDigits | mantissa;
    }

    public static float Unpack(uint word)
    {
        int wholeDigits = Math.Clamp((byte)(word >> MantissaDigits) - Bias, 0, MaxDigits);
        float magnitude = (float)((word & MantissaMask) * PowerOfTwo(wholeDigits - MantissaDigits));
        return (word & SignBit) == 0 ? magnitude : -magnitude;
    }

    static double PowerOfTwo(int exponent) => BitConverter.Int64BitsToDouble((1023L + exponent) << 52);
}
