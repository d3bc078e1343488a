using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static Engine.Audio.SdlAudio;

namespace Engine.Audio;

/// <summary>The system's audio device. It fetches the mix on its own thread, so a slow frame is not heard.</summary>
public sealed unsafe class Speakers : IAudioOutput
{
    const int BlockFrames = 512;
    static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(0.5), LookInterval = TimeSpan.FromSeconds(5);
    static readonly TimeSpan TimeToClose = TimeSpan.FromSeconds(1);

    static long lastFetch;

    SDL_AudioStream* stream;

    /// <summary>Null until there is sound.</summary>
    string? driver;

    Task work = Task.CompletedTask;
    long idleSince;

    public Speakers()
    {
        NoteFetching();
        Do(Open);
    }

    static TimeSpan Pause => Stopwatch.GetElapsedTime(Volatile.Read(ref lastFetch));

    public bool Advance(int frames)
    {
        if (work.IsCompleted && Stopwatch.GetElapsedTime(idleSince) > LookInterval) Do(LookAgain);
        return Pause < LongestPause;
    }

    /// <summary>Nobody waits long for a server that does not answer, not even at the end.</summary>
    public void Dispose()
    {
        Do(Close);
        work.Wait(TimeToClose);
    }

    static void NoteFetching() => Volatile.Write(ref lastFetch, Stopwatch.GetTimestamp());

    /// <summary>One step at a time, and on Linux off the main thread: each takes as long as the sound server likes.</summary>
    void Do(Action step)
    {
        if (OperatingSystem.IsLinux()) work = work.ContinueWith(_ => Take(), TaskScheduler.Default);
        else Take();

        void Take()
        {
            try
            {
                step();
            }
            catch (DllNotFoundException e)
            {
                Log.WarningOnce($"[Speakers] There is no sound: {e.Message.Trim()}");
            }
            idleSince = Stopwatch.GetTimestamp();
        }
    }

    /// <summary>
    /// Once SDL has had a device it follows whatever is plugged in, but not a restarted sound server, which only Linux has. A
    /// lost server may leave its devices in the list, but they fetch nothing more.
    /// </summary>
    void LookAgain()
    {
        bool isHeard = OperatingSystem.IsLinux() ? Pause < LookInterval && HasDevice : stream is not null;
        if (isHeard) return;

        // Starting over takes longer than a frame.
        if (OperatingSystem.IsLinux()) Close();
        Open();
    }

    void Open()
    {
        if (TryOpen()) driver ??= Driver;
        else if (driver is null) Log.WarningOnce($"[Speakers] There is no sound: {Error}");
    }

    /// <summary>Left to itself, SDL would later take the card from a server that is only starting.</summary>
    bool TryOpen()
    {
        if (driver is not null) Set(SDL3.SDL_HINT_AUDIO_DRIVER, driver);
        Set(SDL3.SDL_HINT_APP_NAME, AppDomain.CurrentDomain.FriendlyName);
        using var quiet = new AlsaSilence();
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundFile.SampleRate };
        stream = SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0 || SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)
            ? SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, 0)
            : null;
        return stream is not null && SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>Closing sound that never came up would stop the events of a window that shares the library.</summary>
    void Close()
    {
        SDL_DestroyAudioStream(stream);
        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0) SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint unused, SDL_AudioStream* stream, int bytesWanted, int bytesInAll)
    {
        NoteFetching();
        var block = stackalloc Vector2[BlockFrames];
        for (int frames = bytesWanted / sizeof(Vector2); frames > 0; frames -= BlockFrames)
        {
            int count = Math.Min(frames, BlockFrames);
            Mixer.Mix(new(block, count));
            SDL_PutAudioStreamData(stream, block, count * sizeof(Vector2));
        }
    }
}
