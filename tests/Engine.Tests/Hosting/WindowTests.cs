using Engine.Hosting;
using Engine.Input;
using SDL;

namespace Engine.Tests.Hosting;

public class WindowTests
{
    [Theory]
    [InlineData(1, 1920, 1040, 1334, 750)]
    [InlineData(2, 3840, 2080, 2668, 1500)]
    [InlineData(1, 1366, 728, 1223, 688)]
    [InlineData(1, 1080, 1880, 1080, 607)]
    public void TheFirstWindowGrowsWithTheDesktopAndStaysOnTheScreen(float scale, int across, int down, int width, int height) =>
        Assert.Equal((width, height), Window.Fit(1334, 750, scale, new(across, down)));

    /// <summary>Until a key comes back from the input method, text counts as being composed, and the chat stays open.</summary>
    [Fact]
    public unsafe void AlsoTheKeyForTheFullScreenComesBackFromTheInputMethod()
    {
        using var app = new RunningApp();
        SDL3.SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_EVENTS);
        TextInput.Begin(new());
        InputFeed.OfferKeyToInputMethod();
        RunningApp.Frames();
        Assert.True(TextInput.IsComposing);

        var press = new SDL_Event
        {
            key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, scancode = SDL_Scancode.SDL_SCANCODE_F11 },
        };
        SDL3.SDL_PushEvent(&press);
        new Window().ReadInput();
        RunningApp.Frames();
        Assert.False(TextInput.IsComposing);
        SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_EVENTS);
    }
}
