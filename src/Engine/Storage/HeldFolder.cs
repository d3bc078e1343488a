using System.Runtime.InteropServices;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Engine.Storage;

/// <summary>
/// An open folder, which stays the same one even when its path leads to another, as it does once a drive has been taken away.
/// .NET refuses to open one. Windows keeps what is open where it is, and has no need of this.
/// </summary>
sealed class HeldFolder : IDisposable
{
    /// <summary>Programs that the game starts, such as a browser, would keep the drive busy.</summary>
    static readonly int notForOtherPrograms = OperatingSystem.IsMacOS() ? 0x100_0000 : 0x8_0000;

    readonly SafeFileHandle handle;

    /// <exception cref="IOException">It cannot be opened.</exception>
    public HeldFolder(string path)
    {
        handle = Open(NameOf(path), notForOtherPrograms);
        if (handle.IsInvalid) throw new IOException($"{path}: {Marshal.GetLastPInvokeErrorMessage()}");
    }

    public void Dispose() => handle.Dispose();

    /// <summary>Many drives refuse it, so nobody is told when it fails.</summary>
    public void Flush() => RandomAccess.FlushToDisk(handle);

    public bool Holds(string name)
    {
        using var file = OpenIn(handle, NameOf(name), notForOtherPrograms);
        return !file.IsInvalid;
    }

    static byte[] NameOf(string path) => Encoding.UTF8.GetBytes(path + '\0');

    [DllImport("libc", EntryPoint = "open", SetLastError = true)]
    static extern SafeFileHandle Open(byte[] path, int flags);

    [DllImport("libc", EntryPoint = "openat", SetLastError = true)]
    static extern SafeFileHandle OpenIn(SafeFileHandle folder, byte[] name, int flags);
}
