using System.Runtime.InteropServices;
using Engine.Audio;
using Engine.Hosting;
using Engine.Resources;
using Engine.Storage;
using SDL;

namespace Engine.Tests.Audio;

public class MixerTests : RunningApp
{
    const string Knock = "Thornveil/Audio/barn_door_close_1", Music = "Thornveil/Audio/music_guardian";

    static Voice VoiceOf(string path) => new(Assets.Load<SoundFile>(path)!);

    static Vector2[] Listen(int frames)
    {
        var heard = new Vector2[frames];
        for (int at = 0; at < frames; at += 500) Mixer.Mix(heard.AsSpan(at, Math.Min(500, frames - at)));
        return heard;
    }

    static float LargestStep(Vector2[] frames) => frames.Zip(frames.Skip(1), Vector2.Distance).Max();

    static Vector2 Loudness(Vector2[] frames) => frames.Aggregate(Vector2.Zero, (sum, frame) => sum + Vector2.Abs(frame));

    [Fact]
    public void MusicGoesRoundWithoutAStep()
    {
        var voice = VoiceOf(Music);
        voice.Plays = 0;
        voice.Play();
        var opening = Listen(2_000);
        voice.Skip(voice.Clip.Frames - 2_000 - 6_000);

        var seam = Listen(8_000);

        // Where a loop starts, its wave is faded in over one block.
        Assert.Equal(opening[500..], seam[6_500..]);
        float[] steps = [.. seam.Zip(seam.Skip(1), Vector2.Distance)];
        Assert.True(steps[6_000] < steps[100..5_990].Max(), "the seam is the largest step");
    }

    [Theory]
    [InlineData(1, 0, 1), InlineData(1, 0, 2), InlineData(3, 0.25, 1), InlineData(2, 0.5, 0.5)]
    public void AVoiceLastsAsLongHeardAsUnheard(int plays, float interval, float pitch)
    {
        foreach (bool isRecorded in (bool[])[false, true])
        {
            Mixer.PlayThrough(isRecorded ? new WavRecorder(DataFolder.PathOf("heard.wav")) : null);
            var voice = VoiceOf(Knock);
            voice.Plays = plays;
            voice.Interval = interval;
            voice.Pitch = pitch;
            voice.Play();

            int frames = 0;
            for (; voice.IsPlaying && frames < 1_000; frames++) Frames();

            Assert.Equal(plays * voice.Clip.Seconds / pitch + (plays - 1) * interval, frames / 60f, 0.02f);
        }
    }

    /// <summary>On Windows that is how a machine wakes, and then the device fetches the mix again.</summary>
    [Fact]
    public void MusicPlaysOnAfterAFrameOfManyHours()
    {
        var voice = VoiceOf(Music);
        voice.Plays = 0;
        voice.Play();
        Seconds(1);

        App.Step(14 * 60 * 60);

        Assert.True(Loudness(Listen(96_000)).X > 0);
    }

    [Theory]
    [InlineData("stop"), InlineData("pause"), InlineData("pause and go on"), InlineData("begin again")]
    public void NothingTicksWhereAWaveIsBrokenOff(string how)
    {
        var voice = VoiceOf(Music);
        voice.Plays = 0;
        voice.Play();
        float largestStep = LargestStep(Listen(96_000));
        for (int round = 0; round < 20; round++)
        {
            var before = Listen(3_500);
            if (how == "stop") voice.Stop();
            if (how == "begin again") voice.Play();
            voice.Paused = how.StartsWith("pause");
            var after = Listen(1_000);
            voice.Paused = false;
            if (how == "stop") voice.Play();

            Assert.True(LargestStep([.. before, .. after, .. Listen(500)]) < 1.5f * largestStep, $"round {round}");
        }
    }

    [Theory]
    [InlineData(0, 5, 1, 1), InlineData(0, -15, 0.5, 0.5), InlineData(0, 25, 0, 0), InlineData(15, 0, 0.29, 0.5)]
    public void DistanceAndSideAndGroupSetTheLevel(float x, float y, float left, float right)
    {
        VoiceOf(Knock).Play();
        var full = Loudness(Listen(96_000));
        Mixer.Listener = new(100, 100);
        var voice = VoiceOf(Knock);
        voice.Position = Mixer.Listener + new Vector2(x, y);
        voice.Group = new(new() { Volume = 0.5f }) { Volume = 0.5f };
        voice.Play();

        var share = Loudness(Listen(96_000)) / full / 0.25f;

        Assert.Equal(left, share.X, 0.01f);
        Assert.Equal(right, share.Y, 0.01f);
    }

    [Fact]
    public void AFadeOutEndsTheVoiceAndTheRecordingHoldsIt()
    {
        string file = DataFolder.PathOf("heard.wav");
        Mixer.PlayThrough(new WavRecorder(file));
        var voice = VoiceOf(Music);
        voice.Play();
        voice.FadeTo(0, 0.5f, thenStop: true);

        Seconds(1);
        Mixer.PlayThrough(null);

        byte[] wav = File.ReadAllBytes(file);
        Assert.False(voice.IsActive);
        Assert.Equal(48_000 * 4, BitConverter.ToInt32(wav, 40));
        Assert.Equal(0.5, (Array.FindLastIndex(wav, value => value != 0) - 44) / 4 / 48_000.0, 0.02);
    }

    [Fact]
    public void ADamagedFileIsSaidAndNotPlayed()
    {
        string file = DataFolder.PathOf("cut.opus");
        File.WriteAllBytes(file, File.ReadAllBytes(ContentFolder.PathOf(Knock + ".opus"))[..^10]);

        Assert.Null(SoundFile.Read(file));
        Assert.Contains("cut.opus", Assert.Single(Complaints));
    }

    [Fact]
    public void NoDamageInsideAFileBreaksTheMix()
    {
        string file = DataFolder.PathOf("damaged.opus");
        byte[] sound = File.ReadAllBytes(ContentFolder.PathOf(Knock + ".opus"));
        var chance = new XorShift32(1);
        for (int round = 0; round < 50; round++)
        {
            byte[] damaged = [.. sound];
            for (int hit = 0; hit < 20; hit++) damaged[chance.NextInt(100, damaged.Length)] = (byte)chance.NextInt(256);
            File.WriteAllBytes(file, damaged);
            if (SoundFile.Read(file) is { } clip) new Voice(clip).Play();

            Assert.All(Listen(24_000), frame => Assert.True(frame.Length() < 2));
        }
    }

    [Fact]
    public void TheDeviceFetchesTheMixByItself()
    {
        string file = DataFolder.PathOf("device.raw");
        SdlAudio.Set(SDL3.SDL_HINT_AUDIO_DRIVER, "disk");
        SdlAudio.Set(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);
        var voice = VoiceOf(Knock);
        voice.Play();

        Mixer.PlayThrough(new Speakers());
        Assert.True(SpinWait.SpinUntil(() => !voice.IsActive, TimeSpan.FromSeconds(20)), "no frame ran, yet it must end");
        Mixer.PlayThrough(null);

        var heard = MemoryMarshal.Cast<byte, Vector2>(File.ReadAllBytes(file)).ToArray();
        Assert.Equal(1, Loudness(heard).X / Loudness(voice.Clip.Decode()).X, 0.02f);
    }

    /// <summary>As when the sound server comes up after the game.</summary>
    [Fact]
    public void ADeviceThatComesLaterIsHeard()
    {
        string place = DataFolder.PathOf("later");
        SdlAudio.Set(SDL3.SDL_HINT_AUDIO_DRIVER, "disk");
        SdlAudio.Set(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, Path.Combine(place, "device.raw"));
        Mixer.PlayThrough(new Speakers());
        Assert.True(SpinWait.SpinUntil(() => Complaints.Count > 0, TimeSpan.FromSeconds(20)));

        Directory.CreateDirectory(place);
        Assert.True(SpinWait.SpinUntil(IsHeard, TimeSpan.FromSeconds(60)));

        bool IsHeard()
        {
            Frames();
            return Directory.EnumerateFiles(place).Any();
        }
    }

    [Fact]
    public void AfterASilenceASoundGoesOnAsIfAllHadBeenHeard()
    {
        const int Begin = 480_000, Length = 9_600;
        var clip = Assets.Load<SoundFile>(Music)!;
        var decoder = new SoundDecoder(clip);
        Assert.Equal(clip.Decode()[0], decoder[0]);

        var heard = Enumerable.Range(Begin, Length).Select(frame => decoder[frame]);

        Assert.All(heard.Zip(clip.Decode().Skip(Begin), Vector2.Distance), distance => Assert.InRange(distance, 0, 0.002f));
    }
}
