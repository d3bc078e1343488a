using System.Runtime.InteropServices;

namespace Thornveil.Relay;

/// <summary>Each line takes one. The system gives a program only so many, and the runtime ends one that needs more.</summary>
static class FileDescriptors
{
    /// <summary>For the program's own files, which are 150, and for lines that wait to be refused.</summary>
    const int Reserve = 256;

    public const string Advice =
        "the system lets it open too few files, and each player needs one. Allow 4096 with \"LimitNOFILE=4096\" in its systemd "
        + "service, or with \"ulimit -n 4096\" as root in the shell that starts it.";

    public static int MaxLines =>
        OperatingSystem.IsWindows() || getdtablesize() is not (> 0 and var all) ? int.MaxValue : Math.Max(all - Reserve, 0);

    [DllImport("libc")]
    static extern int getdtablesize();
}
