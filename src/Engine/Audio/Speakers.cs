using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>The system's audio device. It fetches the mix on its own thread, so a slow frame is not heard.</summary>
public sealed unsafe class Speakers : IAudioOutput
{
    const int BlockFrames = 512;

    readonly SDL_AudioStream* stream;

    Speakers(SDL_AudioStream* stream) => this.stream = stream;

    /// <summary>Null, and logged, on a machine without a device.</summary>
    public static Speakers? TryOpen()
    {
        using var quiet = new AlsaSilence();
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundFile.SampleRate };
        var stream = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)
            ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, 0)
            : null;
        if (stream is null)
        {
            Log.WarningOnce($"[Speakers] There is no sound: {SDL_GetError()}");
            return null;
        }
        SDL_ResumeAudioStreamDevice(stream);
        return new(stream);
    }

    public void Advance(int frames) { }

    public void Dispose()
    {
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint unused, SDL_AudioStream* stream, int bytesWanted, int bytesInAll)
    {
        var block = stackalloc Vector2[BlockFrames];
        for (int frames = bytesWanted / sizeof(Vector2); frames > 0; frames -= BlockFrames)
        {
            int count = Math.Min(frames, BlockFrames);
            Mixer.Mix(new(block, count));
            SDL_PutAudioStreamData(stream, (nint)block, count * sizeof(Vector2));
        }
    }
}
