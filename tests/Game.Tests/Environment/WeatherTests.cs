using Engine.Scene;
using static ThornveilWeather.WeatherSimulationCore;

namespace Thornveil.Tests;

/// <summary>The storm as numbers and bytes, without a world.</summary>
public sealed class WeatherCoreTests
{
    static WeatherProfile Profile => WeatherProfileProvider.GetThunderstorm();

    [Fact]
    public void AStormThatIsSavedAndLoadedMidwayThundersLikeOneLeftAlone()
    {
        var leftAlone = Thunders(saveAt: -1);
        Assert.InRange(leftAlone.Count, 12, 40);
        Assert.Contains(leftAlone, thunder => thunder.kind == ThunderKind.Near);
        Assert.Contains(leftAlone, thunder => thunder.scheduledAuthorityWorldTime > 200);
        Assert.Equal(leftAlone, Thunders(saveAt: 200 * 60));

        static List<WeatherPendingThunder> Thunders(int saveAt)
        {
            var state = CreateDefaultClear();
            TryStart(ref state, WeatherProfileId.Thunderstorm, WeatherSource.Natural, 600, forcedSeed: 77);
            List<WeatherPendingThunder> thunders = [];
            for (int frame = 0; state.IsActive; frame++)
            {
                TickActive(ref state, 1 / 60f, Profile, frame / 60f, thunders);
                if (frame != saveAt) continue;
                Assert.True(WeatherSaveCodec.TryDecode(WeatherSaveCodec.Encode(state), out var loaded, out _));
                state = ApplyLoadedState(loaded);
            }
            return [.. thunders.Select(thunder => thunder with { weatherRevision = 0 })];
        }
    }

    [Fact]
    public void EveryTenthChanceBringsAStorm()
    {
        var state = CreateDefaultClear();
        int storms = 0;
        for (int chance = 0; chance < 5000; chance++)
        {
            if (TickNatural(ref state, NaturalCheckInterval, Profile)) storms++;
            TryStop(ref state);
        }
        Assert.InRange(storms, 430, 570);
    }

    [Fact]
    public void TheStormsColoursBlendByTheHourAndHoldUpToMidnight()
    {
        var evening = WeatherEnvironmentOverrideSystem.StormAt(progress: 0.5f, hour: 19);
        Assert.Equal(1, evening.weatherWeight, 0.02);
        Assert.Equal(0, evening.planetOpacity, 0.02);
        Assert.Equal([0.475f, 4, 6], [evening.sky.Intensity, evening.glow.Intensity, evening.ambientFog.Intensity]);
        Assert.Equal(0.2f, WeatherEnvironmentOverrideSystem.StormAt(0.5f, hour: 22).backgroundLight.Intensity);
    }

    const string StateBytes = "5E0102000000010302004D00000000002041000016440000614404000000";
    const string ThunderBytes = "5F010300000005000000010000509A4402010000";

    [Fact]
    public void TheMessagesAreTheseBytes()
    {
        Assert.True(WeatherNetworkCodec.TryDecodeState(Convert.FromHexString(StateBytes), out var state, out float time, out _));
        Assert.Equal(
            (2u, WeatherSource.FortressBoss, 77u, 10f, 600f, 900f, 4u),
            (state.revision, state.source, state.seed, state.elapsedSeconds, state.durationSeconds, time, state.thunderSequence));
        Assert.Equal(StateBytes, Convert.ToHexString(WeatherNetworkCodec.EncodeState(state, time)));

        Assert.True(WeatherNetworkCodec.TryDecodeThunder(Convert.FromHexString(ThunderBytes), out var thunder, out _));
        Assert.Equal(new(3, 5, ThunderKind.Near, 1234.5f, 258), thunder);
        Assert.Equal(ThunderBytes, Convert.ToHexString(WeatherNetworkCodec.EncodeThunder(thunder)));
    }

    [Theory]
    [InlineData(StateBytes, 30, "00", "bad length")]
    [InlineData(StateBytes, 0, "5F", "bad msg type")]
    [InlineData(StateBytes, 1, "02", "bad schema")]
    [InlineData(StateBytes, 8, "05", "bad enum")]
    [InlineData(StateBytes, 18, "000080BF", "time out of range")]
    [InlineData(StateBytes, 22, "0000807F", "non-finite float")]
    [InlineData(ThunderBytes, 10, "03", "bad kind")]
    [InlineData(ThunderBytes, 16, "0000", "bad fields")]
    public void ASpoiledMessageIsRefused(string message, int offset, string written, string reason)
    {
        string tail = message[Math.Min(message.Length, 2 * offset + written.Length)..];
        byte[] bytes = Convert.FromHexString(message[..(2 * offset)] + written + tail);
        string? error;
        Assert.False(message == StateBytes
            ? WeatherNetworkCodec.TryDecodeState(bytes, out _, out _, out error)
            : WeatherNetworkCodec.TryDecodeThunder(bytes, out _, out error));
        Assert.Equal(reason, error);
    }
}

public sealed class StormTests : WorldFixture
{
    static WeatherSingleton Weather => WeatherApi.Weather;

    int ThundersPlayed => World.GetSystem<WeatherPresentationSystem>().ThundersPlayed;
    float Now => World.GetSystem<ThornveilWorldSystem.WorldTimeSystem>().PlayWorldTime;

    [Fact]
    public void ThundersOfOneFrameAllSoundAndASecondStormThundersFromItsFirstStroke()
    {
        for (int storm = 1; storm <= 2; storm++)
        {
            Assert.Equal(WeatherStartResult.Started, WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug));
            WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(1, Now));
            WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(2, Now));
            WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(2, Now));
            WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(3, Now - 0.6f));
            Seconds(1);
            WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(2, Now));
            Seconds(1);
            Assert.Equal(2 * storm, ThundersPlayed);
            Assert.Empty(Weather.Thunder);
            Assert.True(WeatherApi.TryStop());
        }
    }

    [Fact]
    public void AGuestFollowsTheHostsStormAndIgnoresOldNews()
    {
        var told = new WeatherWorldState { active = 1, elapsedSeconds = 10, durationSeconds = 600, thunderSequence = 7 };
        float ElapsedAfter(float elapsed, float hostTime, uint revision = 5)
        {
            WeatherReplicaSystem.ApplyRemoteState(told with { elapsedSeconds = elapsed, revision = revision }, hostTime);
            return Weather.State.elapsedSeconds;
        }

        Assert.Equal(10, ElapsedAfter(10, hostTime: 900));
        Assert.Equal(10.3, ElapsedAfter(10.6f, hostTime: 901), 0.001);
        Assert.Equal(12, ElapsedAfter(12, hostTime: 902), 0.001);
        Assert.Equal(12, ElapsedAfter(50, hostTime: 901), 0.001);
        Assert.Equal(12, ElapsedAfter(50, hostTime: 903, revision: 4), 0.001);

        WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(7, Now));
        Assert.Empty(Weather.Thunder);
    }

    /// <summary>He is back at his last save, from before the storm's second thunderclap.</summary>
    [Fact]
    public void AGuestBelievesAHostWhoWasRestarted()
    {
        var told = new WeatherWorldState { active = 1, revision = 5, elapsedSeconds = 50, durationSeconds = 600, thunderSequence = 7 };
        WeatherReplicaSystem.ApplyRemoteState(told, authorityWorldTime: 900);
        WeatherReplicaSystem.ForgetCounts();
        WeatherReplicaSystem.ApplyRemoteState(told with { elapsedSeconds = 10, thunderSequence = 1 }, authorityWorldTime: 860);
        Assert.Equal(10, Weather.State.elapsedSeconds);

        WeatherReplicaSystem.EnqueueRemoteThunder(ThunderNumber(2, Now));
        Assert.Single(Weather.Thunder);
    }

    [Fact]
    public void AnotherProfileRulesTheStormsUntilItIsCleared()
    {
        WeatherProfileProvider.SetOverride(new() { durationSeconds = 1 });
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        Seconds(2);
        Assert.False(Weather.State.IsActive);

        WeatherProfileProvider.ClearCache();
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        Seconds(2);
        Assert.True(Weather.State.IsActive);
    }

    [Fact]
    public void LeavingAWorldEndsItsStormAtOnce()
    {
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        Weather.State.elapsedSeconds = 130;
        Seconds(1);
        var rain = World.GetSystem<WeatherPresentationSystem>().Vfx!.Root;
        Main.Instance!.ResetGame();
        Frames(2);

        Assert.False(rain.Alive());
        Assert.False(WeatherEnvironmentOverrideSystem.TryGetOverride(out _));
        Assert.DoesNotContain(SoundFacade.Instance.Object.AllInChildren<SoundVO>(), sound => sound.SoundName.Contains("Weather"));
    }

    [Fact]
    public void WhoWakesAtHomeHasNoneOfTheSnowThatHeLeft()
    {
        WeatherProfileProvider.SetOverride(new() { snowTemperatureThreshold = -10 });
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        Weather.State.elapsedSeconds = 130;
        var flakes = () => World.GetSystem<WeatherPresentationSystem>().Vfx!.Flakes;

        var (skyIsland, home) = (new Vector2(300, 420), new Vector2(250, 340));
        for (int frame = 0; frame < 120; frame++) FrameAt(skyIsland);
        Assert.Equal(WeatherLocalMode.Snow, Weather.Local.localMode);
        Assert.NotEmpty(flakes());

        FrameAt(home);
        FrameAt(home);
        Assert.Equal(WeatherLocalMode.Rain, Weather.Local.localMode);
        Assert.Empty(flakes());

        void FrameAt(Vector2 place)
        {
            Entities.PlaceUnit(Player, place);
            Frames(1);
        }
    }

    static WeatherPendingThunder ThunderNumber(uint sequence, float time) =>
        new(Weather.State.revision, sequence, ThunderKind.Near, time, visualSeed: 1);
}
