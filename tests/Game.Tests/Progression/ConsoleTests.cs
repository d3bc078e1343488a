using static Thornveil.ConsoleCtrl;

namespace Thornveil.Tests;

public sealed class ConsoleTests : GameFixture
{
    [Fact]
    public void NobodyCanWriteMarkupOrLinesOfHisOwnAndOldLinesGo()
    {
        for (int line = 1; line <= MaxMessageCount; line++) ConsoleMessagePublisher.AddSystem($"{line}");
        ConsoleMessagePublisher.AddSystem(" \n ");
        Facade.Instance.SendCommand(nameof(ConsoleCtrl), CMDID_ADD, MessageType.Chat, "<b>", "a\r\n</color>", 7u);

        string[] lines = Instance.Content.Split('\n');
        Assert.Equal((MaxMessageCount, "<color=#869562>[2]</color>"), (lines.Length, lines[0]));
        Assert.Equal("<color=#6B97AB>[＜b＞]</color> <color=#B4B4B4>a  ＜/color＞</color>", lines[^1]);
    }
}
