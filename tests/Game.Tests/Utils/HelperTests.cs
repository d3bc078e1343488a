using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil.Tests;

public class HelperTests : GameFixture
{
    [Fact]
    public void TheOpenListInsertsRemovesAndSortsStably()
    {
        var list = new BetterList<string> { "bb", "a", "cc" };
        list.Insert(5, "d");
        list.Insert(0, "eee");
        list.Remove("a");
        list.Sort((left, right) => left.Length - right.Length);
        Assert.Equal("eee", list.Pop());
        Assert.Equal(["d", "bb", "cc"], list.ToArray()!);
    }

    [Fact]
    public void TheSignatureIsThatOfTheTextsUtf8() => Assert.Equal("aed1dfbc31703955e64806b799b67645", EncryptUtils.GetMD5("中"));

    [Fact]
    public void ABlurFadeThatIsInterruptedCallsBackFirst()
    {
        var blur = new SceneObject("eye").Add<RapidBlurEffect>();
        var ended = new List<float>();
        blur.FadeOut(1, () => ended.Add(blur.blurSpreadSize));
        Frames(5);
        blur.FadeIn(3, 0.5f, () => ended.Add(blur.blurSpreadSize));
        Seconds(2);
        blur.ClearFade();
        Assert.Equal([-20, 3], ended);
    }

    [Fact]
    public async Task APictureComesFromTheWebAndAFailureChangesNothing()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var image = new SceneObject("portrait").Add<Image>();
        image.LoadImageByWWW("no address");
        image.SetSpriteWithRes("items/apple");
        image.SetSpriteWithRes("items/nothing");
        var before = image.Sprite;
        Assert.NotNull(before);

        image.LoadImageByWWW($"http://{server.LocalEndpoint}/");
        using var visitor = await server.AcceptTcpClientAsync();
        byte[] picture = File.ReadAllBytes(ContentFolder.PathOf("items/apple.png"));
        await new StreamReader(visitor.GetStream()).ReadLineAsync();
        visitor.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {picture.Length}\r\n\r\n"));
        visitor.Client.Send(picture);
        FramesUntil(() => SpinWait.SpinUntil(() => image.Sprite != before, millisecondsTimeout: 10));
        Assert.NotNull(image.Sprite);
    }
}
