using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Audio;

/// <summary>
/// ALSA prints eight lines of its own when it finds no sound card. While this exists it prints nothing; the call still
/// fails with its reason.
/// </summary>
readonly unsafe struct AlsaSilence : IDisposable
{
    const nint UsualHandler = 0;

    readonly delegate* unmanaged[Cdecl]<nint, int> setHandler;

    public AlsaSilence()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out nint alsa)) return;
        if (!NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out nint function)) return;
        setHandler = (delegate* unmanaged[Cdecl]<nint, int>)function;
        setHandler((nint)(delegate* unmanaged[Cdecl]<nint, int, nint, int, nint, void>)&Ignore);
    }

    public void Dispose()
    {
        if (setHandler is not null) setHandler(UsualHandler);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(nint file, int line, nint function, int error, nint format) { }
}
