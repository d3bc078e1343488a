using System.Security.Cryptography;

namespace Vesk.Utils;

public static class EncryptUtils
{
    static readonly Range ScrambledStretch = 16..80;

    /// <summary>32 lower-case hexadecimal digits. For services that ask for this signature; it protects nothing.</summary>
    public static string GetMD5(string text) => Convert.ToHexStringLower(MD5.HashData(BitUtil.GetBytes(text)));

    /// <summary>Inverts a stretch near the start in place, so that other programs do not recognise a bundle.</summary>
    public static void ABEncrypt(byte[] bytes)
    {
        if (bytes.Length < ScrambledStretch.End.Value) return;
        foreach (ref byte value in bytes.AsSpan(ScrambledStretch)) value = (byte)~value;
    }

    public static void ABDecrypt(byte[] bytes) => ABEncrypt(bytes);
}
