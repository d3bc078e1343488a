using System.Security.Cryptography;
using System.Text;
using Engine.Storage;

namespace Thornveil.Network;

/// <summary>
/// By this a relay recognises a player, and nobody else may learn it. It is made from 128 random bits in the data folder and its
/// whereabouts: whoever gives his worlds to a friend copies the file too, and two games with one id would push each other out.
/// </summary>
static class DeviceId
{
    const string FileName = "device-id";
    const int Digits = 32;

    public static string ReadOrCreate()
    {
        string path = DataFolder.PathOf(FileName), fresh = RandomNumberGenerator.GetHexString(Digits, lowercase: true);
        try
        {
            if (File.Exists(path) && File.ReadAllText(path) is { Length: Digits } kept) return Here(kept);
            SafeFile.Write(path, fresh);
            if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(path, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // He can play all the same, only not return to a room after a restart.
            Debug.LogWarning($"[DeviceId] 无法保存设备标识：{e.Message}");
        }
        return Here(fresh);
    }

    static string Here(string secret)
    {
        byte[] place = Encoding.UTF8.GetBytes($"{secret}\n{Environment.MachineName}\n{DataFolder.Root}");
        return Convert.ToHexStringLower(SHA256.HashData(place), 0, Digits / 2);
    }
}
