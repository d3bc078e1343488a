using System.Runtime.InteropServices;
using Engine.Audio;
using Engine.Entities;
using Engine.Storage;
using Thornveil.Network;
using ThornveilAudioSystem;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

/// <summary>What comes out of the speakers in a world with a coast and the beginning of a savanna.</summary>
public sealed class WorldSoundTests : WorldFixture
{
    const int Whoosh = 166, Stone = 20001;

    static readonly Vector2 Coast = new(100, 340), Savanna = new(290, 340), Cave = new(290, 200);

    static IEnumerable<SoundVO> Playing => SoundFacade.Instance.Object.AllInChildren<SoundVO>();

    [Fact]
    public void ADigIsHeardNearbyFaintlyFurtherOffAndNotFromAfar()
    {
        BeInSilence();
        float Dig(int columnsAway)
        {
            var cell = Grid[(int)Mixer.Listener.Y, (int)Mixer.Listener.X + columnsAway];
            int crack = ConfigManager.Instance.TileDataMap[Stone].DestroyAudio;
            Sound3DCreateEvent.PostUnvaried(World.GetSystem<NextFrameCommands>().CreateBuffer(), crack, cell.Corner);
            return Loudness(seconds: 2);
        }

        float near = Dig(2);
        Assert.True(near > 0.005, $"{near}");
        Assert.InRange(Dig(-15) / near, 0.3, 0.55);
        Assert.Equal(0, Dig(26));
    }

    [Fact]
    public void AStepSoundsOfTheGroundUnderItAndSwingsOfOneFrameSoundOnce()
    {
        BeInSilence();
        var feet = Entities.Get<Position>(Player).XY;
        StepAudioSystem.CreateStepAudio(feet);
        StepAudioSystem.CreateStepAudio(feet + new Vector2(0, 2));
        StepAudioSystem.CreateStepAudio(new(-5, 9000));
        for (int swing = 0; swing < 3; swing++) Entities.Create(new WeaponWhooseAudioCreateCpt(feet));
        Frames(3);

        Assert.Equal(["step_stone", "swing_pickaxe"],
            SoundFacade.Instance.ShortSounds.Playing.Select(name => name[SoundList.Folder.Length..^2]).Order());
    }

    [Fact]
    public void BlocksThatAreSetAtOnceSoundAsOneUnlessTheyAreFarApart()
    {
        BeInSilence();
        foreach (int column in (int[])[-2, -1, 0, 1, 2, 12])
            TileManager.Instance.On3DSoundPlay(
                ConfigManager.Instance.TileDataMap[Stone].PlaceAudio, Mixer.Listener + new Vector2(column, 0));
        Frames(1);
        Assert.Equal(2, SoundFacade.Instance.ShortSounds.Playing.Count());
    }

    [Fact]
    public void AVoiceThatIsUsedAgainSoundsAsANewOneDoesAndFallsSilentWithTheRest()
    {
        BeInSilence();
        var crack = ConfigManager.Instance.AudioDataMap[ConfigManager.Instance.TileDataMap[Stone].DestroyAudio];
        void Play(AudioData audio) =>
            Entities.Create(Sound3DCreateEvent.Of(audio, Mixer.Listener) with { audioUrl = new([audio.AudioUrl.Clips[0]]) });

        Play(crack);
        float fresh = Loudness(seconds: 2);
        Play(ConfigManager.Instance.AudioDataMap[Whoosh]);
        Assert.NotEqual(fresh, Loudness(seconds: 2));
        Play(crack);
        Assert.Equal(1, Loudness(seconds: 2) / fresh, 0.001);

        Play(crack);
        Frames(1);
        SoundFacade.Instance.StopAllAudio();
        Assert.Equal(0, Loudness(seconds: 1));
    }

    [Fact]
    public void MusicCrossFadesAndASecondChangeWaitsForTheFirst()
    {
        Be(Savanna, hour: 12);
        Seconds(5);
        Be(Cave, hour: 22);
        Seconds(1.25f);
        Assert.Equal([0.5, 0.5], Volumes("music").Select(volume => Math.Round(volume, 1)));

        Be(Savanna, hour: 22);
        Seconds(1);
        Assert.Equal(BGMUpdateSystem.UndergroundMusic, World.GetSystem<BGMUpdateSystem>().LiveAudioId);
        Seconds(3);
        Assert.Equal(BGMUpdateSystem.NightMusic, World.GetSystem<BGMUpdateSystem>().LiveAudioId);
        Assert.Equal([1], Volumes("music"));
    }

    [Fact]
    public void APauseInTheMiddleOfACrossFadeLeavesOnePieceOfMusic()
    {
        Be(Savanna, hour: 12);
        Seconds(5);
        Be(Cave, hour: 12);
        Seconds(1.25f);
        NetGameBootstrap.NotifyWorldPlayReady();
        GameplayPause.PauseForSoloMenu();
        Seconds(2);
        Assert.Equal([1], Volumes("music"));
    }

    [Fact]
    public void APieceMakesWayForAnotherBeforeItBeginsAgain()
    {
        Be(Savanna, hour: 12);
        Seconds(3);
        var first = Music();
        first.Voice!.Pitch = 4;
        Seconds(first.Voice.SecondsLeft + 0.1f);
        Assert.NotEqual(first.SoundName, Music().SoundName);

        static SoundVO Music() => Playing.Single(sound => ClipOf(sound).StartsWith("music"));
    }

    [Fact]
    public void AmbienceFollowsLandHourDepthAndTheVolumeSetting()
    {
        Be(Coast, hour: 12);
        Seconds(3);
        Assert.Equal(["env_coast"], Playing.Select(ClipOf).Where(clip => clip.StartsWith("env")));

        Be(Savanna, hour: 5 - 2 / WorldTimeSystem.SecondsAnHour);
        Seconds(2);
        Assert.Equal(0.556, Volumes("env_savanna_dawn").Single(), 0.01);
        Assert.Equal(0.545, Volumes("env_savanna_night").Single(), 0.01);
        Assert.Equal(2, Volumes("env").Length);

        Be(Savanna with { Y = 286 }, hour: 12);
        SoundFacade.Instance.SetAudioVolume(0.5f, SoundType.sound);
        Frames(2);
        Assert.Equal(0.25, Volumes("env_savanna_day").Single(), 0.01);
    }

    [Fact]
    public void ThePausedWorldFollowsTheVolumeSlidersAndItsSilentLayersStaySilent()
    {
        Be(Savanna, hour: 12);
        Seconds(3);
        Be(Cave, hour: 12);
        Seconds(6);

        NetGameBootstrap.NotifyWorldPlayReady();
        GameplayPause.PauseForSoloMenu();
        Assert.True(GameplayPause.IsActive);
        SoundFacade.Instance.SetAudioVolume(0.8f, SoundType.sound);
        SoundFacade.Instance.SetAudioVolume(0.25f, SoundType.music);
        Frames(2);
        Assert.Equal(0, Volumes("env").Max());
        Assert.Equal(0.25, Volumes("music").Single(), 0.001);
    }

    [Fact]
    public void ASoundGoesWithItsUnitAndIsForgottenWhenItEnds()
    {
        BeInSilence();
        var bee = Entities.Create(new Position(Vector3.Zero));
        var once = Sound3DCreateEvent.Of(ConfigManager.Instance.AudioDataMap[Whoosh], default) with { followEntity = bee };
        Entities.Create(once);
        Entities.Create(once with { loops = 0 });
        Assert.Equal(0, Loudness(seconds: 2));
        Assert.Equal(1, World.GetSystem<SoundVoFollowEntitySystem>().Count);

        Entities.Get<Position>(bee).XY = Mixer.Listener;
        Assert.True(Loudness(seconds: 1) > 0.005);

        NetGameBootstrap.NotifyWorldPlayReady();
        GameplayPause.PauseForSoloMenu();
        Loudness(seconds: 0.1f);
        Assert.Equal(0, Loudness(seconds: 1));
        GameplayPause.ResumeFromSoloMenu();
        Assert.True(Loudness(seconds: 1) > 0.005);

        Entities.Destroy(bee);
        Frames(1);
        Assert.Empty(Playing);
    }

    [Theory, InlineData(0), InlineData(1)]
    public void TwoWallsOfFireAreHeardWhereTheNearerBurnsAndUntilBothAreOut(int firstToEnd)
    {
        const int Burning = 1513;
        BeInSilence();
        var fire = Sound3DCreateEvent.Of(ConfigManager.Instance.AudioDataMap[Burning], default);
        var walls = new Entity[2];
        foreach (int near in (int[])[0, 1])
        {
            for (int wall = 0; wall < 2; wall++)
            {
                if (near == 0) Entities.Create(fire with { followEntity = walls[wall] = Entities.Create(new Position()) });
                Entities.Get<Position>(walls[wall]).XY = Mixer.Listener + new Vector2(wall == near ? 2 : 40, 0);
            }
            Assert.True(Loudness(seconds: 1) > 0.005, $"wall {near} burns nearby");
        }

        Entities.Destroy(walls[firstToEnd]);
        Entities.Get<Position>(walls[1 - firstToEnd]).XY = Mixer.Listener;
        Assert.True(Loudness(seconds: 1) > 0.005);
        Entities.Destroy(walls[1 - firstToEnd]);
        Frames(1);
        Assert.Empty(Playing);
    }

    [Fact]
    public void AHostPassesOnTheCriesOfCreaturesNearAPlayerAndNoOtherSound()
    {
        Be(Savanna, hour: 12);
        uint boarId = UnitManager.Instance.CreateLocalCreature(Savanna, default, CreatureIDConst.BOAR - UnitType.CREATURE);
        Frames(3);
        var boar = World.GetSystem<CreatureScene>().Find(UnitManager.Instance.GetEntity(boarId))!.Value;
        List<SoundReport> passedOn = [];
        NetGameManager.Role = NetRole.Hosting;
        NetGameManager.Instance = new();
        NetGameManager.Instance.On<SoundReport>(passedOn.Add);

        boar.Sound(Whoosh);
        Sound3DCreateEvent.Post(Entities, Whoosh, Savanna);
        Entities.PlaceUnit(boar.Entity, Savanna + new Vector2(-45, 0));
        boar.Sound(Whoosh);
        Frames(2);

        Assert.Equal(Savanna.X, Assert.Single(passedOn, sound => sound.AudioId == Whoosh).Place.X, 1f);
    }

    [Fact]
    public void TheWorldsSoundsGiveWayToTheTitlesMusicAndComeBack()
    {
        Assert.True(Loudness(seconds: 4) > 0.005);
        Main.Instance!.ResetGame();
        Seconds(2);
        Assert.Equal("music_title", ClipOf(Assert.Single(Playing)));

        QuickStart.EnterWorld(WorldName);
        UntilPlaying();
        Seconds(3);
        Assert.Equal([1], Volumes("music"));
    }

    static string ClipOf(SoundVO sound) => sound.SoundName[SoundList.Folder.Length..];

    static float[] Volumes(string clipBeginning) =>
        [.. Playing.Where(sound => ClipOf(sound).StartsWith(clipBeginning))
            .Select(sound => sound.Voice!.Volume / sound.Request.VolumeFactor)];

    /// <summary>The root mean square of the recording; full scale is 1.</summary>
    static float Loudness(float seconds) => Loudness(Record(() => Seconds(seconds)));

    internal static float Loudness(short[] samples) =>
        MathF.Sqrt(samples.Average(sample => (float)sample * sample)) / short.MaxValue;

    /// <summary>Left and right in turn.</summary>
    internal static short[] Record(Action play)
    {
        const int Header = 44;
        string file = DataFolder.PathOf("heard.wav");
        Mixer.PlayThrough(new WavRecorder(file));
        play();
        Mixer.PlayThrough(null);
        return [.. MemoryMarshal.Cast<byte, short>(File.ReadAllBytes(file).AsSpan(Header))];
    }

    /// <summary>Stands the player on a stone, with air above him.</summary>
    void Be(Vector2 place, float hour)
    {
        for (int above = -1; above < 4; above++)
            Grid[(int)place.Y + above, (int)place.X].Write(above < 0 ? TileTypeConst.Stone : TileTypeConst.Empty, 1);
        Entities.PlaceUnit(Player, place + new Vector2(0.5f, 0));
        World.GetSystem<WorldTimeSystem>().WorldTime = hour * WorldTimeSystem.SecondsAnHour;
    }

    void BeInSilence()
    {
        Be(Savanna, hour: 12);
        Seconds(1);
        World.GetSystem<BGMUpdateSystem>().Enabled = World.GetSystem<EnvAudioUpdateSystem>().Enabled = false;
        SoundFacade.Instance.StopAllAudio();
    }
}

public sealed class LongWalkSoundTests() : WorldFixture(width: 1024)
{
    const int SamplesASecond = 2 * SoundFile.SampleRate, SecondsAStation = 6;

    [Fact]
    public void AWalkThroughAllLandsAndAStormHasNoClippingNoGapAndNoJump()
    {
        (Vector2 Place, float Hour)[] stations =
            [(new(100, 340), 12), (new(400, 340), 12), (new(700, 340), 22), (new(700, 200), 22), (new(1000, 450), 12)];
        World.GetSystem<ThornveilRenderCameraSystem.RenderCameraMoveSystem>().Enabled = false;
        Seconds(3);
        short[] calm = WorldSoundTests.Record(Walk);
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        WeatherApi.Weather.State.elapsedSeconds = 90;
        short[] stormy = WorldSoundTests.Record(Walk);

        Assert.True(WorldSoundTests.Loudness(stormy) > WorldSoundTests.Loudness(calm));
        Assert.InRange(calm.Concat(stormy).Max(sample => Math.Abs((int)sample)), 1000, short.MaxValue - 1000);
        Assert.InRange(Decibels([.. calm, .. stormy], seconds: 0.25f).Min(), -55, 0);

        // The music has its own rests and accents, so the whole of each change is compared with an equal time before it.
        float[] halves = Decibels(calm, seconds: SecondsAStation / 2);
        for (int station = 1; station < stations.Length; station++)
            Assert.InRange(halves[2 * station] - halves[2 * station - 1], -6, 6);

        void Walk()
        {
            foreach (var (place, hour) in stations)
            {
                World.GetSystem<WorldTimeSystem>().WorldTime = hour * WorldTimeSystem.SecondsAnHour;
                RenderManager.Instance.CameraPlace = place;
                Seconds(SecondsAStation);
            }
        }
    }

    static float[] Decibels(short[] samples, float seconds) =>
        [.. samples.Chunk((int)(seconds * SamplesASecond)).SkipLast(1)
            .Select(part => 20 * MathF.Log10(WorldSoundTests.Loudness(part)))];
}
