using System.Runtime.InteropServices;
using SDL;

namespace Engine.Audio;

/// <summary>
/// What the speakers use of SDL. A sound server may keep its callers waiting for ever, and SDL crashes if the window's events
/// are read while sound is opened or closed. So on Linux, which alone has such servers, sound has an SDL of its own: the same
/// library from a second file. However long that waits, the window hears the player.
/// </summary>
static unsafe class SdlAudio
{
    const string Name = "SDL3-sound", Shared = "SDL3";

    static SdlAudio() => NativeLibrary.SetDllImportResolver(typeof(SdlAudio).Assembly, (name, user, places) =>
        name == Name && !OperatingSystem.IsLinux() ? NativeLibrary.Load(Shared, user, places) : 0);

    public static string Error => Marshal.PtrToStringUTF8(SDL_GetError()) ?? "";

    /// <summary>Null when none is open.</summary>
    public static string? Driver => Marshal.PtrToStringUTF8(SDL_GetCurrentAudioDriver());

    public static bool HasDevice
    {
        get
        {
            int count;
            SDL_free(SDL_GetAudioPlaybackDevices(&count));
            return count > 0;
        }
    }

    public static void Set(ReadOnlySpan<byte> hint, string value)
    {
        fixed (byte* name = hint) SDL_SetHintWithPriority(name, value, SDL_HintPriority.SDL_HINT_OVERRIDE);
    }

    [DllImport(Name)]
    public static extern SDLBool SDL_InitSubSystem(SDL_InitFlags systems);

    [DllImport(Name)]
    public static extern SDL_InitFlags SDL_WasInit(SDL_InitFlags systems);

    [DllImport(Name)]
    public static extern void SDL_QuitSubSystem(SDL_InitFlags systems);

    [DllImport(Name)]
    public static extern SDL_AudioStream* SDL_OpenAudioDeviceStream(
        SDL_AudioDeviceID device, SDL_AudioSpec* format,
        delegate* unmanaged[Cdecl]<nint, SDL_AudioStream*, int, int, void> feed, nint data);

    [DllImport(Name)]
    public static extern SDLBool SDL_ResumeAudioStreamDevice(SDL_AudioStream* stream);

    [DllImport(Name)]
    public static extern SDLBool SDL_PutAudioStreamData(SDL_AudioStream* stream, void* data, int bytes);

    [DllImport(Name)]
    public static extern void SDL_DestroyAudioStream(SDL_AudioStream* stream);

    [DllImport(Name)]
    static extern nint SDL_GetError();

    [DllImport(Name)]
    static extern nint SDL_GetCurrentAudioDriver();

    [DllImport(Name)]
    static extern nint SDL_GetAudioPlaybackDevices(int* count);

    [DllImport(Name)]
    static extern void SDL_free(nint memory);

    [DllImport(Name)]
    static extern SDLBool SDL_SetHintWithPriority(
        byte* name, [MarshalAs(UnmanagedType.LPUTF8Str)] string value, SDL_HintPriority priority);
}
