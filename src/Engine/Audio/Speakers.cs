using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>The system's audio device. It fetches the mix on its own thread, so a slow frame is not heard.</summary>
public sealed unsafe class Speakers : IAudioOutput
{
    const int BlockFrames = 512;
    static readonly TimeSpan LookInterval = TimeSpan.FromSeconds(5);

    /// <summary>Null while there is no device any more.</summary>
    SDL_AudioStream* stream;
    long lastLook = Stopwatch.GetTimestamp();

    Speakers() { }

    /// <summary>Null, and logged, on a machine without a device.</summary>
    public static Speakers? TryOpen()
    {
        var speakers = new Speakers();
        speakers.Open();
        if (speakers.stream is null)
        {
            Log.WarningOnce($"[Speakers] There is no sound: {SDL_GetError()}");
            return null;
        }

        // While a sound server starts again, SDL would rather take the card for itself.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        return speakers;
    }

    /// <summary>SDL follows a device that is plugged in, but not a sound server that was restarted.</summary>
    public void Advance(int frames)
    {
        if (Stopwatch.GetElapsedTime(lastLook) > LookInterval)
        {
            if (!HasDevice)
            {
                Dispose();
                Open();
            }
            lastLook = Stopwatch.GetTimestamp();
        }
        if (stream is null) Fetch(frames, null);
    }

    public void Dispose()
    {
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    static bool HasDevice
    {
        get
        {
            using var devices = SDL_GetAudioPlaybackDevices();
            return devices is { Count: > 0 };
        }
    }

    void Open()
    {
        using var quiet = new AlsaSilence();
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundFile.SampleRate };
        stream = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)
            ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, 0)
            : null;
        if (stream is not null) SDL_ResumeAudioStreamDevice(stream);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint unused, SDL_AudioStream* stream, int bytesWanted, int bytesInAll) =>
        Fetch(bytesWanted / sizeof(Vector2), stream);

    /// <summary>Without a stream, the voices still take their time.</summary>
    static void Fetch(int frames, SDL_AudioStream* stream)
    {
        var block = stackalloc Vector2[BlockFrames];
        for (; frames > 0; frames -= BlockFrames)
        {
            int count = Math.Min(frames, BlockFrames);
            Mixer.Mix(new(block, count));
            if (stream is not null) SDL_PutAudioStreamData(stream, (nint)block, count * sizeof(Vector2));
        }
    }
}
