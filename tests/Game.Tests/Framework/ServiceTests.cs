/*
 * Checks the services around the hub: timers, object pools, sounds, bundle and atlas loading, and
 * the logger. Each test calls a service through its singleton, moves the simulated time on with
 * Frames or Seconds, and then compares what callbacks collected or what the service reports.
 * Checks made without such a step expect the effect within the call itself.
 */
using Engine.Hosting;
using Engine.Scene;
using Engine.Storage;
using Engine.Time;

namespace Thornveil.Tests;

public class ServiceTests : GameFixture
{
    const string Click = "Thornveil/Audio/UI/UI_Click_1", Opening = "Thornveil/Audio/UI/UI_Panel_Open_1";

    static TimerFacade Timers => TimerFacade.Instance;
    static SoundFacade Sounds => SoundFacade.Instance;

    [Fact]
    public void ATimerStartedInTheMiddleTicksTheRestAndIsThenReused()
    {
        var ticks = new List<double>();
        var timer = Timers.GetTimer(interval: 1, repeatCount: 5, _ => ticks.Add(Math.Round(Clock.Elapsed, 1)));
        // Starting 2.5 seconds in counts two of the five ticks as done, so the third comes at 0.5.
        // Stopping at 1.0 keeps the half second already run, and after resuming at 3.0 the last
        // two come at 3.5 and 4.5.
        timer.Play(2.5f);
        Seconds(1);
        timer.Stop();
        Seconds(2);
        timer.Play();
        Seconds(5);

        Assert.Equal([0.5, 3.5, 4.5], ticks);
        // A finished timer goes back to be handed out again, so a reference kept past the last
        // tick may later drive someone else's callback.
        Assert.Same(timer, Timers.GetTimer(1, 1));
    }

    [Fact]
    public void OnlyRealTimersRunInAPauseAndANewOneCoversTheOld()
    {
        var fired = new List<object?>();
        Vesk.Framework.Timer.D note = timer => fired.Add(timer.followData);
        Timers.Once(0.1f, note, "covered");
        // Uses the same delegate as the line above and so replaces that timer, which is why
        // "covered" is never recorded. The realtime timer has its own delegate and stays separate.
        Timers.Once(0.1f, note, "game time");
        Timers.GetTimer(0.1f, 1, _ => fired.Add("real time"), realtime: true).Play();

        Clock.Scale = 0;
        Seconds(1);
        Assert.Equal(["real time"], fired);
        Clock.Scale = 1;
        Seconds(1);
        Assert.Equal(["real time", "game time"], fired);
    }

    [Fact]
    public void APoolKeepsCopiesUpToItsCapacityAndGivesItsTemplateBack()
    {
        var home = new SceneObject("home");
        var template = new SceneObject("tip", home);
        // The capacity limits the prefilling too: five copies are asked for, three are made.
        var pool = OriginalPoolFacade.Instance.CreatePool("tips", template, maxSize: 3, initSize: 5);
        Assert.Equal(3, pool.Count);

        // The fourth Get finds the pool empty and still returns a copy. ToList makes all four Gets
        // run before the first Push.
        var taken = Enumerable.Range(0, 4).Select(_ => pool.Get(home)!).ToList();
        Assert.All(taken, copy => Assert.True(copy.ActiveInHierarchy));
        taken.ForEach(pool.Push);
        // The fourth push exceeds the capacity of three and its copy is destroyed, which shows
        // once a frame has passed.
        Frames();
        Assert.Equal([true, true, true, false], taken.Select(copy => copy.Alive()));

        pool.Release();
        Frames();
        Assert.Equal([template], home.Children);
    }

    [Fact]
    public void AKeyedPoolWithTooManyKeysTakesOnlyNewOnes()
    {
        var pool = GameObjectPoolFacade.Instance.CreatePool("few", maxSize: 1);
        // With a maxSize of 1 the second key is still accepted, but the second object for key "a"
        // is destroyed.
        SceneObject[] pushed = [new("a"), new("b"), new("a")];
        foreach (var go in pushed) pool.Push(go, go.Name);
        Frames();

        Assert.False(pushed[2].Alive());
        // Unlike the template pool, a keyed pool has nothing to copy from, so Get returns null
        // once the key's objects are used up.
        Assert.Equal([pushed[0], null, pushed[1]], [pool.Get("a"), pool.Get("a"), pool.Get("b")]);
    }

    [Fact]
    public void MusicAskedForWhileMutedStartsWithTheVolumeAndIsNotRestarted()
    {
        Sounds.StopMusic();
        Sounds.SetMute();
        Assert.Null(Sounds.PlayMusic(Click));
        // A request made while muted returns null but is remembered, and a later one replaces it:
        // raising the volume starts Opening, not Click.
        Assert.Null(Sounds.PlayMusic(Opening));

        Sounds.SetAudioVolume(0.5f, SoundType.music);
        var music = Sounds.GetSoundVO(SoundType.music)!;
        Seconds(5);
        Assert.Equal((Opening, true, 0.5f), (music.SoundName, music.IsPlaying(), music.Voice!.Volume));
        Assert.Same(music, Sounds.PlayMusic(Opening));
    }

    [Fact]
    public void ASoundPlaysItsClipsInTurnAndThenLeavesTheList()
    {
        // The caret separates clip names. Loops counts clips played, not rounds through the list,
        // so 3 gives Click, Opening, Click.
        var sound = Sounds.PlaySound(new SoundRequest(SoundType.sound, $"{Click}^{Opening}") { Loops = 3 })!;
        var voices = new List<Engine.Audio.Voice>();
        // The condition is also the recorder: it notes each new voice as it appears, until no
        // sound of this type is left.
        FramesUntil(() =>
        {
            if (!voices.Contains(sound.Voice!)) voices.Add(sound.Voice!);
            return !Sounds.Exsit(SoundType.sound);
        });

        Assert.Equal([true, false, true], voices.Select(voice => voice.Clip == voices[0].Clip));
    }

    [Fact]
    public void ASoundThatNobodyHoldsIsStillFoundAndPausedByItsName()
    {
        Sounds.PlayAndForget(new(SoundType.sound, Click));
        Sounds.PlayAndForget(new(SoundType.sound, Opening));
        Sounds.Pause(Click);
        // A paused sound still exists but does not count as playing, and pausing by name leaves
        // the other sound alone.
        Assert.Equal((true, false, true), (Sounds.Exsit(Click), Sounds.IsPlaying(Click), Sounds.IsPlaying(Opening)));

        Sounds.UnPause(Click);
        Assert.True(Sounds.IsPlaying(Click));
    }

    [Fact]
    public void TheSameSoundTwiceInAMomentIsOneSound()
    {
        Assert.NotNull(Sounds.PlaySound(Click));
        Assert.Null(Sounds.PlaySound(Click));
        Assert.NotNull(Sounds.PlaySound(Opening));
        // Giving a position exempts the request from the check for repeats, although the same clip
        // has just been started.
        Assert.NotNull(Sounds.PlaySound(new SoundRequest(SoundType.sound, Click) { Position = Vector2.One }));

        Frames(4);
        Assert.NotNull(Sounds.PlaySound(Click));
    }

    [Fact]
    public void AMissingSoundIsLoggedOnceHoweverOftenItIsAskedFor()
    {
        for (int step = 0; step < 3; step++) Sounds.PlaySound("Thornveil/Audio/nowhere");
        // Frames pass before counting, so complaints that come later than the call are included.
        Frames(2);

        Assert.Single(Complaints, complaint => complaint.Contains("nowhere"));
    }

    [Fact]
    public void AFadeTakesHalfTheClipAtMostAndAMissingClipEndsAtOnce()
    {
        var sound = Sounds.PlaySound(new SoundRequest(SoundType.sound, Opening) { FadeTime = 100 })!;
        float seconds = sound.Voice!.Clip.Seconds;
        // A fade of 100 seconds is cut to half the clip. A quarter of the clip is then half the
        // fade, so the volume should be near 0.5 of its full value, with a tolerance for frame
        // steps.
        Seconds(seconds / 4);
        Assert.InRange(sound.Voice.Volume / sound.VolumeReal, 0.35f, 0.65f);

        Sounds.PlaySound("nothing");
        Assert.False(Sounds.Exsit("nothing"));
    }

    [Fact]
    public void AnAddressInABundleEndsAsMissing()
    {
        var events = new List<object?>();
        Facade.Instance.AddObserver(ABFacade.NOTI_AB_MISSING, args => events.Add(args[0]));

        Assert.Null(OriginalPoolFacade.Instance.Get("Tips|bubble"));
        // Both requests name one bundle, so its absence is announced once, yet each callback is
        // still called. The third argument arrives as the requested name, as the expected list
        // shows.
        ABFacade.Instance.LoadAssetAsync<SceneObject>("Late", "first", (_, _, asset) => events.Add(asset));
        ABFacade.Instance.LoadAssetAsync<SceneObject>("Late", "second", (_, _, asset) => events.Add(asset));
        Frames(2);
        Assert.Equal(["tips.bundle", "late.bundle", "first", "second"], events);
    }

    [Fact]
    public void AnAtlasGivesItsSpritesOnceItIsCached()
    {
        const string Items = "Thornveil/Image/Atlas/ItemAtlas";
        Assert.Null(AtlasFacade.Instance.LoadAtlasWithResByAtlasName("Thornveil/Image/Atlas/Nothing"));
        // The second argument is the key under which GetSprite finds the atlas afterwards.
        AtlasFacade.Instance.LoadAtlasWithRes(Items, "goods");
        Assert.NotNull(AtlasFacade.Instance.GetSprite("goods", "apple"));
    }

    [Fact]
    public void TheLogFileGainsTheFirstErrorOfARunAndAtItsEndTheLast()
    {
        string file = DataFolder.PathOf(LogMono.FileName);
        File.WriteAllLines(file, Enumerable.Range(1, 49).Select(line => $"old {line}"));
        Debug.LogWarning("a warning");
        Log.Error("the first", new IOException("no space"));
        Debug.LogError("the second");
        Frames(2);

        string[] lines = File.ReadAllLines(file);
        // The file is held to 50 lines. An error adds three with its message in the middle, so 49
        // old lines lose two and start at "old 3". The warning and the second error are not
        // written at this point.
        Assert.Equal((50, "old 3", "the first: no space"), (lines.Length, lines[0], lines[^2]));

        Log.Error("the end", new IOException("no light"));
        App.Stop();
        lines = File.ReadAllLines(file);
        // Stopping appends the run's last error as another three lines, which moves the first
        // message from second to fifth from the end.
        Assert.Equal(("the first: no space", "the end: no light"), (lines[^5], lines[^2]));
    }

    [Fact]
    public void TheLoggerStampsLinesAndDumpsObjects()
    {
        // The frame number is shortened to its remainder by 999: 12345 less 12 times 999 is 357.
        // Milliseconds are not padded, so 42 stays two digits.
        Assert.Equal("09:05:03.42-357: ", Logger.Stamp(new(2026, 1, 1, 9, 5, 3, 42), frame: 12345));
        Assert.Equal("解析=null  ,  解析=[{k:a,v:[1,true]}]  ,  ",
            Logger.ObjectToString(null, new Dictionary<string, object[]> { ["a"] = [1, true] }));
    }
}
