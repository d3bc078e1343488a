using Thornveil.Network;
using static Thornveil.Tests.ScriptedRelay;

namespace Thornveil.Tests;

public class EnvelopeTests
{
    /// <summary>256 times the byte 7, packed by hand: one literal, a match of 250, five literals.</summary>
    const string Header = "FE 01 01 07 00000100 D19B8EC3", Block = "1F 07 0100 E7 50 0707070707";

    readonly RelayPayloadTransport transport = new();

    [Fact]
    public void AnEnvelopeIsLaidOutAsOtherGamesExpect()
    {
        byte[] sevens = [.. Enumerable.Repeat<byte>(7, 256)];
        Assert.Equal(Hex(Header), transport.WrapForSend(sevens)[..12]);
        Assert.True(transport.TryUnwrapFromReceive(Hex(Header + Block), out var payload, out _));
        Assert.Equal(sevens, payload.ToArray());
    }

    [Theory]
    [InlineData(255, 0, false)]
    [InlineData(1000, 800, true)]
    [InlineData(1000, 900, false)]
    [InlineData(4 << 20, 0, true)]
    [InlineData((4 << 20) + 1, 0, false)]
    public void APayloadIsPackedOnlyWhereThatPays(int length, int noise, bool isPacked)
    {
        var payload = new byte[length];
        new Random(1).NextBytes(payload.AsSpan(1, noise));
        byte[] wire = transport.WrapForSend(payload).ToArray();

        Assert.Equal(isPacked, wire[0] == 254);
        Assert.True(transport.TryUnwrapFromReceive(wire, out var arrived, out _) && arrived.AsSpan().SequenceEqual(payload));
    }

    [Theory]
    [InlineData("", "为空")]
    [InlineData(Header, "长度不足")]
    [InlineData("FE 02 01 07 00000100 00000000" + Block, "版本 2")]
    [InlineData("FE 01 09 07 00000100 00000000" + Block, "codec 9")]
    [InlineData("FE 01 01 07 00000000 00000000" + Block, "非法解压长度 0")]
    [InlineData("FE 01 01 07 00400001 00000000" + Block, "非法解压长度 4194305")]
    [InlineData("FE 01 01 FE 00000100 00000000" + Block, "禁止嵌套")]
    [InlineData("FE 01 01 07 000000FF 00000000" + Block, "长度不匹配")]
    [InlineData(Header + "1F 07 FFFF E7 50 0707070707", "长度不匹配")]
    [InlineData("FE 01 01 08 00000100 00000000" + Block, "类型不匹配")]
    [InlineData(Header + "1F 07 0100 E7 50 0707070708", "CRC32")]
    public void ADamagedEnvelopeIsRefused(string wire, string reason)
    {
        Assert.False(transport.TryUnwrapFromReceive(Hex(wire), out _, out string error));
        Assert.Contains(reason, error);
    }
}
