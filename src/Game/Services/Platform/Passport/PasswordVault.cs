using System.Security.Cryptography;
using System.Text;
using Engine.Storage;

namespace Thornveil.Platform;

/// <summary>
/// Seals passwords with AES-GCM. The key is a file that only this user can read; it lies beside the archive, not in it, so that
/// it never travels to a cloud.
/// </summary>
public static class PasswordVault
{
    public const string KeyFileName = "passport.key";

    const int KeySize = 32, NonceSize = 12, TagSize = 16, HeadSize = NonceSize + TagSize;

    static string KeyPath => DataFolder.PathOf(KeyFileName);

    /// <summary>Base64 of nonce, tag and cipher text. Empty for an empty password, and when no key can be kept.</summary>
    public static string Seal(string password)
    {
        if (password == "" || (ReadKey() ?? MakeKey()) is not { } key) return "";
        byte[] plain = Encoding.UTF8.GetBytes(password);
        Span<byte> box = new byte[HeadSize + plain.Length];
        RandomNumberGenerator.Fill(box[..NonceSize]);
        using var cipher = new AesGcm(key, TagSize);
        cipher.Encrypt(box[..NonceSize], plain, box[HeadSize..], box[NonceSize..HeadSize]);
        return Convert.ToBase64String(box);
    }

    /// <summary>Null for a text that this key has not sealed.</summary>
    public static string? Open(string text)
    {
        Span<byte> box = new byte[text.Length];
        if (!Convert.TryFromBase64String(text, box, out int length) || length < HeadSize || ReadKey() is not { } key) return null;
        try
        {
            byte[] plain = new byte[length - HeadSize];
            using var cipher = new AesGcm(key, TagSize);
            cipher.Decrypt(box[..NonceSize], box[HeadSize..length], box[NonceSize..HeadSize], plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    static byte[]? ReadKey()
    {
        try
        {
            return File.ReadAllBytes(KeyPath) is { Length: KeySize } key ? key : null;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            return null;
        }
    }

    static byte[]? MakeKey()
    {
        // On Windows the data folder itself is the user's own.
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            byte[] key = RandomNumberGenerator.GetBytes(KeySize);
            if (File.Exists(KeyPath)) SafeFile.KeepAside(KeyPath);
            using var file = new FileStream(KeyPath, options);
            file.Write(key);
            SafeFile.Flush(file);
            return key;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogWarning($"[PasswordVault] 无法保存密钥，密码不会被记住: {e.Message}");
            return null;
        }
    }
}
