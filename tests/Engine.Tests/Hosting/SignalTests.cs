using System.Diagnostics;
using Engine.Hosting;

namespace Engine.Tests.Hosting;

public sealed class SignalTests : RunningApp
{
    const int FramesOfHalfAMinute = 1800;

    /// <summary>Only one that comes while the game does not answer ends the process, and these tests with it.</summary>
    [Fact]
    public void AfterTheGameHasDeclinedToCloseTheNextSignalAsksItAgain()
    {
        if (OperatingSystem.IsWindows()) return;
        int questions = 0;
        App.Closing += () =>
        {
            questions++;
            if (questions < 3) MainThread.Post(Terminate);
            return questions == 3;
        };

        MainThread.Post(Terminate);
        App.Run(FramesOfHalfAMinute);
        Assert.Equal((3, true), (questions, App.WantsToQuit));

        static void Terminate() => Process.Start("sh", ["-c", $"kill -TERM {Environment.ProcessId}"]).Dispose();
    }
}
