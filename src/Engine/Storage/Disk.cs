using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine.Storage;

/// <summary>Flushes files on Linux and macOS, where .NET does not say when that fails.</summary>
static class Disk
{
    const int Interrupted = 4;

    /// <summary>EINVAL, EROFS, ENOTSUP and ENOSYS: the drive has nothing to flush, since it keeps nothing back.</summary>
    static readonly int[] needsNoFlush = OperatingSystem.IsMacOS() ? [22, 30, 45, 78] : [22, 30, 95, 38];

    /// <exception cref="IOException">A part of the file is lost.</exception>
    public static void Flush(SafeFileHandle file, string name)
    {
        while (Sync(file) != 0)
        {
            int error = Marshal.GetLastPInvokeError();
            if (needsNoFlush.Contains(error)) return;
            if (error != Interrupted) throw new IOException($"{name}: {Marshal.GetPInvokeErrorMessage(error)}", error);
        }
    }

    [DllImport("libc", EntryPoint = "fsync", SetLastError = true)]
    static extern int Sync(SafeFileHandle file);
}
