/*
 * Checks when a minor is let into the game and when he is sent out, using the time that a server
 * reports. The main test plays that server with a local listener, answers one request with a
 * chosen Date header and looks at which panel appears. AskToPlayAt sets the age after signing in,
 * so that it replaces whatever the sign-in left.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine.Storage;

namespace Thornveil.Tests;

public class AgeGateTests : TitleFixture
{
    // The 19th is a Saturday, the 16th a Wednesday.
    [Theory]
    [InlineData(8, "2026-12-19 20:30:00", "8周岁以上未满16周岁.*剩余30分钟.*50元.*200元", true)]
    [InlineData(16, "2026-12-19 20:59:30", "16周岁以上未满18周岁.*剩余0分钟.*100元.*400元", true)]
    [InlineData(15, "2026-12-19 21:00:00", "8周岁以上未满16周岁.*其他时间无法登录", false)]
    [InlineData(17, "2026-12-16 20:30:00", "16周岁以上未满18周岁.*其他时间无法登录", false)]
    public void AMinorComesInByTheNetworksClock(int age, string localTime, string notice, bool comesIn)
    {
        // Port 0 lets the system pick a free one, so the address can be read only after Start.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Preferences.SetString(Main.TimeAddressKey, $"http://{server.LocalEndpoint}/");
        AskToPlayAt(age);

        using var visitor = server.AcceptTcpClient();
        // Blocks until the request line has arrived, so the answer never precedes the question.
        new StreamReader(visitor.GetStream()).ReadLine();
        // The "R" format writes GMT without converting, so the local time has to be turned into
        // UTC first.
        var date = DateTime.Parse(localTime).ToUniversalTime();
        visitor.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nDate: {date:R}\r\nContent-Length: 0\r\n\r\n"));
        Await(() => IsShown<PanelFcmTip>() || IsShown<PanelFcmQuitTip>());

        Assert.Equal(comesIn, IsShown<PanelRoleListMain>());
        Assert.Matches(notice, comesIn ? TextOf<PanelFcmTip>("descT") : TextOf<PanelFcmQuitTip>("descT"));
        Seconds(31);
        // At 20:30 the eight-year-old has half an hour left and plays on. The one let in at
        // 20:59:30 has 30 seconds, so 31 are enough to end his game; the other two saw this panel
        // from the start.
        Assert.Equal(age != 8, IsShown<PanelFcmQuitTip>());
    }

    [Fact]
    public void WithoutThatClockHeIsToldAndStaysOutside()
    {
        AskToPlayAt(12);
        Assert.Equal(("无法获取网络时间，请稍后重试", false), (LastTip, IsShown<PanelRoleListMain>()));
    }

    [Fact]
    public void HisHourDoesNotRunOutForAnAdultWhoSignsInAfterHim()
    {
        SignIn();
        AppData.age = 12;
        Main.Instance!.StartFCMCountDown(10);
        Click<PanelGamePortal>("[CLK]logout");
        SignIn();
        // As long as the countdown begun before the logout, so it would run out here if it were
        // still going.
        Seconds(10);
        Assert.False(IsShown<PanelFcmQuitTip>());
    }

    static void AskToPlayAt(int age)
    {
        SignIn();
        AppData.age = age;
        Click<PanelGamePortal>("[CLK]singlePlayer");
    }
}
