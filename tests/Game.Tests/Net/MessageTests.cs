using Thornveil.Network;
using static Thornveil.Tests.ScriptedRelay;

namespace Thornveil.Tests;

/// <summary>The bytes are what other versions of the game speak.</summary>
public class MessageTests
{
    /// <summary>Id and length, with texts and bytes of 3, an info of 12 and one row in each list.</summary>
    const string Lengths = """
        1:61 2:73 3:17 4:12 7:40 8:23 9:5 10:10 11:10 12:35 13:5 14:5 15:14 16:33 17:5 18:5
        19.1:6 19.2:2 19.3:10 19.9:16 19.11:6 19.15:8 20:9 21:1 22:1 23:17 24:9 25:6 26:18 27:5 28:7 29:7 30:11
        31:8 32:8 33:8
        34:25 35:9 36:5 37:45 38:21 39:7 54:14 55:10 56:75 57:45 58:7 59:44 60:23 61:7 62:39 63:14 64.0:31 64.1:24 64.2:28
        64.3:12 65:9 66:20 67:13 68:21 69:7 71:9 72:13 73:10 74:8 75:8 76:1 77:6 78:22 79:1 80:11 81:1 82:1 83:17 84:25 85:9
        86:5 87:20 88:5 89:2 90:2 91:2 92:1 94:40 95:40 96:1 101:18 102.0:18 102.1:17 102.2:14 102.3:12 102.4:40 102.5:10
        102.6:2 102.7:21 102.8:14 104:13 105:11 106:10 107:23 108:9 109:9 110:11 111:5 112:9 113:5 114:5
        24.0.0.0.0.16:22 110.0.1.0.0.0.0.16:24
        """;

    readonly MessageCodec codec = new();
    readonly SampleMessages samples = new(new(20, 30), unitId: 10001, otherUnitId: 5);

    [Fact]
    public void EveryMessageHasItsLengthAndIsReadAsItWasWritten()
    {
        Assert.Distinct(Catalogue.All.Select(HeadOf));
        var found = Catalogue.All.Select(message => $"{HeadOf(message)}:{samples.Of(message).Length}");
        Assert.Equal(Lengths.Split().Where(entry => entry != "").Order(), found.Order());
        Assert.All(Catalogue.All, message =>
            Assert.Equal(samples.Of(message), SampleMessages.Rewritten(message, samples.Of(message))));

        static string HeadOf(Type message) => string.Join('.', SampleMessages.MarkOf(message).Head);
    }

    [Fact]
    public void ACutMessageIsRefusedUnlessOlderGamesWroteItSo()
    {
        var shortest = new Dictionary<Type, int>
        {
            [typeof(C2H_PlayerState)] = 29,
            [typeof(C2H_BulletUpdate)] = 21,
            [typeof(H2R_EntityUpdate)] = 30,
            [typeof(H2R_HurtResult)] = 31,
            [typeof(SpecialEvent_CloseCreatureCon)] = 6,
            [typeof(MountEvent_Mount)] = 22,
            [typeof(MountEvent_Dismount)] = 6,
            [typeof(H2R_WeatherState)] = 1,
            [typeof(H2R_WeatherThunder)] = 1,
        };
        foreach (var message in Catalogue.All)
        {
            byte[] whole = samples.Of(message);
            int accepted = Enumerable.Range(0, whole.Length + 1)
                .First(length => SampleMessages.Rewritten(message, whole[..length]) != null);
            Assert.Equal((message, shortest.GetValueOrDefault(message, whole.Length)), (message, accepted));
        }
    }

    [Fact]
    public void FieldsStandInTheirOrder()
    {
        var state = new EntityState(7, new(1.5f, 0), default, LoopAnima: 2, ActAnima: 3)
        {
            ArmAction = 4,
            TouchWorld = default,
            Flags = StateFlags.Injured | StateFlags.Riding,
            Hp = 0.5f,
            MountCreatureKind = 8,
            MountSaddleId = 9,
        };
        const string Motion = "00000007 3FE00000 00000000 0000000000000000 02 03 04", Aim = "0000000000000000";
        Assert.Equal(Hex($"02 {Motion} 06 3F400000 {Aim} 0008 00000009"), codec.Write(new C2H_PlayerState(state))[..43]);
        Assert.Equal(Hex($"38 0001 {Motion} {Aim} 06 3F400000 0008 00000009"), codec.Write(new H2R_EntityUpdate([state]))[..45]);
        Assert.Equal(Hex("6C 00000003 3F400000"), codec.Write(new H2P_WorldInfoAck(3, 0.5f)));
        Assert.Equal(Hex("68 00 0001 0002"), codec.Write(H2P_ContainerData.Refusal(1, 2)));
        Assert.Equal(Hex("03 00 0001 0002 0003 04"), codec.Write(new C2H_TileChanged(IsPlace: false, 1, 2, 3, 4)));
        Assert.Equal(
            Hex("6607 0001 0002 0020 0020 0001 0400 1234 05 0102 07 03"),
            codec.Write(new WorldInitSeg_TileSectionRle(new(1, 2), 32, 32, [new(1024, new(0x1234, 5, 0x0102, 7, 3))])));
    }

    [Fact]
    public void AChannelNoteIsAnOrdinaryMessageAboutNoUnit()
    {
        Assert.True(codec.TryRead(samples.Of(typeof(C2H_ChannelNote)), out C2H_EntityMessage toHost));
        Assert.True(codec.TryRead(samples.Of(typeof(H2P_ChannelNote)), out H2P_EntityMessage toGuest));
        Assert.All([toHost, Assert.Single(toGuest.Rows)], row => Assert.Equal((0u, 16), (row.TargetUnitId, row.Bytes.Length)));
    }

    [Fact]
    public void ShorterFormsGetTheirDefaults()
    {
        var state = new EntityState(7, default, default, 0, 0) { MountSaddleId = 9, BodyTemperature = 3 };
        state.Hands = state.Hands with { ThrowHoldItemId = 5 };
        byte[] row = codec.Write(new H2R_EntityUpdate([state]))[3..].ToArray();
        byte[] older = [.. row[..38], .. row[42..64]];
        Assert.True(codec.TryRead((byte[])[56, 0, 2, .. older, .. older], out H2R_EntityUpdate update));
        Assert.Equal([state with { MountSaddleId = 0, BodyTemperature = 0 }], update.Rows.Distinct());

        Assert.True(codec.TryRead((byte[])[64, 0, .. new byte[22]], out MountEvent_Mount mount));
        Assert.Equal(100, mount.FlyEnergy);
        Assert.True(codec.TryRead((byte[])[62, .. new byte[29], 1], out H2R_HurtResult hurt));
        Assert.True(hurt.IsDead);
    }

    [Theory]
    [InlineData("6600 00000000 00000000 0020 001F 00000001", "WorldBasic 世界尺寸非法 31x32")]
    [InlineData("6600 00000000 00000000 0020 0020 00000001 00", "WorldBasic 长度非法 expected=18 actual=19")]
    [InlineData("6601 0000 0000 0001 00", "TileSection payload 长度不足")]
    [InlineData("6601 8000 0000 0001 0001 00000000000000", "TileSection 分片坐标非法 (-32768,0)")]
    [InlineData("6601 0000 0000 FFFF FFFF 00000000000000", "TileSection 尺寸非法 -1x-1")]
    [InlineData("6601 0000 0000 0001 0002 00000000000000", "TileSection RAW 长度不匹配 expected=24 actual=17")]
    [InlineData("6607 0000 0000 0001 0002 0001 0001 00000000000000", "TileSection RLE 展开数量不匹配 1/2")]
    [InlineData("6607 0000 0000 0001 0002 0001 0003 00000000000000", "TileSection RLE repeat 越界 repeat=3 emitted=0/2")]
    [InlineData("6602 0000 0000 0002 000001AA", "TileExtra 条目头截断 index=1")]
    [InlineData("6602 0000 0000 0001 200001AA", "TileExtra 条目非法 index=0 local=(32,0) dataLen=1")]
    [InlineData("6602 0000 0000 FFFF", "TileExtra 头非法 section=(0,0) count=65535")]
    [InlineData("6603 0000 0000 0001 00000301", "LiquidSection 条目非法 index=0 local=(0,0) type=3 volume=1")]
    [InlineData("6603 0000 0000 0000", null)]
    [InlineData("6604 0001 00000000 00000000 0000 0000000000000000 00 00000000 02 AA", "EntitySnapshot info 截断 index=0 len=2")]
    [InlineData("6605 0000 0000 0000", null)]
    [InlineData("6605 0001 0000 0000", "BiomeGround 保留字段非法 biomeCount=1 reserved=0")]
    [InlineData("6608 0000 0000 0000 0001 0001 0001", "BiomeGround 空列不应包含 run=1")]
    [InlineData("6606 00", "Done 长度非法 3")]
    public void ABrokenSegmentIsRefusedForItsFirstFault(string hex, string? fault)
    {
        var (message, _) = Catalogue.Identify(Hex(hex), atHost: false)!.Value;
        Assert.Equal(fault is null, SampleMessages.Rewritten(message, Hex(hex), codec) is not null);
        Assert.EndsWith(fault ?? "", codec.Fault ?? "");
    }

    [Fact]
    public void NoCountIsBelieved()
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.False(codec.TryRead(Hex("14 00 7FFFFFFF 41"), out C2H_Chat _));
        Assert.False(codec.TryRead(Hex("6601 0000 0000 7FFF 7FFF 00"), out WorldInitSeg_TileSection _));
        Assert.False(codec.TryRead(Hex("6607 0000 0000 0020 0020 0001 03FF 00000000000000"), out WorldInitSeg_TileSectionRle _));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000);
    }
}
