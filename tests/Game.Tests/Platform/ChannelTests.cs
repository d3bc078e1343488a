/*
 * Checks the platform layer directly, without the title's panels: who hears of a start and in
 * which order, what a channel says when something is missing, and how work gets from another
 * thread to the game's. SlowChannel holds its start back until Answer is called, which leaves room
 * to add listeners or shut down while it is pending.
 */
using Thornveil.Platform;
using Thornveil.Platform.Channels;

namespace Thornveil.Tests;

/// <summary>What a publisher's own code may rely on, though the title never needs it.</summary>
public class ChannelTests : TitleFixture
{
    /// <summary>Its start is answered by hand.</summary>
    sealed class SlowChannel() : BasePlatformChannel(PlatformChannelId.Local, "slow"), IPlatformChannel
    {
        /// <summary>
        /// Holds one callback; a second Initialize before Answer would replace the first.
        /// </summary>
        ResultCallback? waiting;

        /// <summary>
        /// The plain name means the base class's Initialize, because the explicit one below can be
        /// reached only through the interface. The real start therefore runs here.
        /// </summary>
        public void Answer() => Initialize(waiting);

        void IPlatformChannel.Initialize(ResultCallback? callback) => waiting = callback;

        protected override PlatformResult Start() => PlatformResult.Ok();
    }

    [Theory]
    [InlineData(false, "event first second"), InlineData(true, "")]
    public void AllWhoWaitForTheStartHearOfItInTurnUnlessItWasShutDown(bool isShutDown, string expected)
    {
        List<string> heard = [];
        var channel = new SlowChannel();
        PlatformEvents.OnInitialized += _ => heard.Add("event");
        PlatformSDKFacade.Host.Bootstrap(channel, _ => heard.Add("first"));
        SDKManager.Init(_ => heard.Add("second"));
        // Comes while the start is pending, so the later answer must reach nobody and must not
        // mark the SDK as initialised.
        if (isShutDown) PlatformSDKFacade.Shutdown();

        channel.Answer();
        Assert.Equal(expected, string.Join(' ', heard));
        Assert.Equal(!isShutDown, SDKManager.IsInitialized);
    }

    [Theory]
    [InlineData("", "填写 Hykb_Android_GameId"), InlineData("12345", "需在 Android 真机运行")]
    public void TheGameBoxsChannelSaysWhatItLacks(string gameId, string complaint)
    {
        ShipCredentials(("Hykb_Android_GameId", gameId));
        var result = AnswerTo(answer => PlatformSDKFacade.Host.Bootstrap(new HykbPlatformChannel(), answer));
        Assert.EndsWith(complaint, result.Message);
        Assert.False(PlatformSDKFacade.IsReady);
    }

    [Fact]
    public void WorkFromAnotherThreadRunsOnTheGamesAndItsFaultGoesBack()
    {
        Thread? ranOn = null;
        // Task.Run unwraps the inner task, so work ends only when the callback has run, and it
        // carries the callback's exception.
        var work = Task.Run(() => PlatformServiceHost.RunOnMainThreadAsync(() =>
        {
            ranOn = Thread.CurrentThread;
            throw new InvalidOperationException();
        }));
        Await(() => work.IsCompleted);
        Assert.Same(Thread.CurrentThread, ranOn);
        Assert.IsType<InvalidOperationException>(work.Exception?.InnerException);
    }
}
