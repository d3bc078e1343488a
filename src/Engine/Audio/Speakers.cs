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

    static Task reopening = Task.CompletedTask;

    SDL_AudioStream* stream;
    string? driver;
    long lastLook = Stopwatch.GetTimestamp();

    Speakers() { }

    /// <summary>SDL looks after its devices whenever its events are read, so those must wait meanwhile.</summary>
    internal static bool AreReopening => !reopening.IsCompleted;

    /// <summary>Null, and logged, on a machine without a device.</summary>
    public static Speakers? TryOpen()
    {
        var speakers = new Speakers();
        speakers.Open(driver: null);
        if (speakers.stream is null)
        {
            Log.WarningOnce($"[Speakers] There is no sound: {SDL_GetError()}");
            return null;
        }

        speakers.driver = SDL_GetCurrentAudioDriver();
        return speakers;
    }

    /// <summary>SDL follows a device that is plugged in, but not a restarted sound server. Only Linux has those.</summary>
    public void Advance(int frames)
    {
        if (!OperatingSystem.IsLinux() || AreReopening || Stopwatch.GetElapsedTime(lastLook) < LookInterval) return;
        lastLook = Stopwatch.GetTimestamp();
        if (!IsHeard) Reopen();
    }

    public void Dispose()
    {
        reopening.Wait();
        Close();
    }

    bool IsHeard
    {
        get
        {
            using var devices = SDL_GetAudioPlaybackDevices();
            return devices is { Count: > 0 } && SDL_GetCurrentAudioDriver() == driver;
        }
    }

    /// <summary>
    /// A server that is gone or still starting takes longer to answer than a frame lasts. Until it does, a silent device lets
    /// the voices take their time.
    /// </summary>
    void Reopen() => reopening = Task.Run(() =>
    {
        Close();
        Open(driver);
        if (stream is not null) return;
        Close();
        Open("dummy");
    });

    /// <summary>Closing what has not come up would take the window its events.</summary>
    void Close()
    {
        SDL_DestroyAudioStream(stream);
        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0) SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <param name="driver">Left to itself, SDL would take the card from a server that is only starting.</param>
    void Open(string? driver)
    {
        if (driver is not null) SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, driver, SDL_HintPriority.SDL_HINT_OVERRIDE);
        using var quiet = new AlsaSilence();
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundFile.SampleRate };
        stream = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)
            ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, 0)
            : null;
        if (stream is not null) SDL_ResumeAudioStreamDevice(stream);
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
