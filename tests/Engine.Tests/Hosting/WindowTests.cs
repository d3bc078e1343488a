using Engine.Hosting;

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
}
