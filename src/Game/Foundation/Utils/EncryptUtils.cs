using System.Security.Cryptography;

namespace Vesk.Utils;

public static class EncryptUtils
{
    static readonly Range ScrambledStretch = 16..80;

    /// <summary>32 lower-case hexadecimal digits. For services that ask for this signature; it protects nothing.</summary>
    /// <exception cref="CryptographicException">The system's policy forbids MD5.</exception>
    public static string GetMD5(string text)
    {
        try
        {
            return Convert.ToHexStringLower(MD5.HashData(BitUtil.GetBytes(text)));
        }
        catch (CryptographicException e)
        {
            throw new CryptographicException($"GetMD5() fail, error:{e.Message}", e);
        }
    }

    /// <summary>Inverts a stretch near the start in place, so that other programs do not recognise a bundle.</summary>
    public static void ABEncrypt(byte[] bytes)
    {
        if (bytes.Length < ScrambledStretch.End.Value) return;
        foreach (ref byte value in bytes.AsSpan(ScrambledStretch)) value = (byte)~value;
    }

    public static void ABDecrypt(byte[] bytes) => ABEncrypt(bytes);
}
