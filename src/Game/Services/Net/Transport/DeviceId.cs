using System.Security.Cryptography;
using Engine.Storage;

namespace Thornveil.Network;

/// <summary>128 random bits in the data folder, by which a relay knows this player again. Nobody else may learn them.</summary>
static class DeviceId
{
    const string FileName = "device-id";
    const int Digits = 32;

    public static string ReadOrCreate()
    {
        string path = DataFolder.PathOf(FileName), fresh = RandomNumberGenerator.GetHexString(Digits, lowercase: true);
        try
        {
            if (File.Exists(path) && File.ReadAllText(path) is { Length: Digits } kept) return kept;
            SafeFile.Write(path, fresh);
            if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(path, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // He can play all the same, only not return to a room after a restart.
            Debug.LogWarning($"[DeviceId] 无法保存设备标识：{e.Message}");
        }
        return fresh;
    }
}
