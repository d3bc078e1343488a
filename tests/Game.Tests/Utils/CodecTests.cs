namespace Thornveil.Tests;

public class CodecTests
{
    [Theory]
    [InlineData(1f, 0x3FC00000, 1f)]
    [InlineData(1.5f, 0x3FE00000, 1.5f)]
    [InlineData(0.5f, 0x3F400000, 0.5f)]
    [InlineData(0.25f, 0x3EA00000, 0.25f)]
    [InlineData(2f, 0x40400000, 2f)]
    [InlineData(-2.25f, 0xC0480000, -2.25f)]
    [InlineData(-0.75f, 0xBF600000, -0.75f)]
    [InlineData(12.375f, 0x41630000, 12.375f)]
    [InlineData(300f, 0x43CB0000, 300f)]
    [InlineData(2560f, 0x45500000, 2560f)]
    [InlineData(0.1f, 0x3D8CCCCC, 838860f / (1 << 23))]
    [InlineData(0.0000001f, 0x33800000, 0f)]
    [InlineData(8388607.5f, 0x4AFFFFFF, 8388607f)]
    [InlineData(-0f, 0, 0f)]
    public void FloatsHaveTheirStoredForm(float value, uint word, float readBack)
    {
        Assert.Equal(BitUtil.GetBytes(word), BitUtil.GetBytes(value));
        Assert.Equal(readBack, new BytePackage(BitUtil.GetBytes(word)).ReadFloat());
    }

    [Theory]
    [InlineData(0x00400000, 0.5f)]
    [InlineData(0x3F800000, 0f)]
    public void BelowOneOnlyTheMantissaCounts(uint word, float value) => Assert.Equal(value, PackedFloat.Unpack(word));

    [Fact]
    public void PackingEqualsWritingDigitByDigit()
    {
        var random = new Random(1);
        for (int n = 0; n < 200_000; n++)
        {
            float value = (random.NextSingle() * 2 - 1) * MathF.ScaleB(1, random.Next(-36, 31));
            Assert.Equal(DigitByDigit(value), PackedFloat.Pack(value));
        }
    }

    [Fact]
    public void ValuesFollowEachOtherWithoutTags()
    {
        byte[] bytes = BytePackage.Encode(package =>
        {
            package.WriteInt(1);
            package.WriteFloat(1.5f);
            package.WriteString("ab");
            package.WriteBool(true);
            package.WriteString(null);
            package.WriteString("中");
            package.WriteShort(-2);
            package.WriteLong(long.MinValue + 1);
        });
        Assert.Equal("00000001 3FE00000 000000026162 01 00000000 00000003E4B8AD FFFE 8000000000000001".Replace(" ", ""),
            Convert.ToHexString(bytes));

        var read = new BytePackage(bytes);
        Assert.Equal((1, 1.5f, "ab", true), (read.ReadInt(), read.ReadFloat(), read.ReadString(), read.ReadBool()));
        Assert.Equal(("", "中", -2, long.MinValue + 1), (read.ReadString(), read.ReadString(), read.ReadShort(), read.ReadLong()));
        Assert.Equal((false, 0), (read.Failed, read.Remaining));
    }

    [Theory]
    [InlineData("0000")]
    [InlineData("FFFFFFFF6162")]
    [InlineData("7FFFFFFF6162")]
    [InlineData("000000036162")]
    public void BrokenBytesReadAsDefaultsAndSaySo(string hex)
    {
        var package = new BytePackage(Convert.FromHexString(hex));
        Assert.Equal(("", 0, true), (package.ReadString(), package.ReadByte(), package.Failed));
    }

    [Fact]
    public void APackageThatHasReadPartOfAnArrayReadsAllThatItWritesNext()
    {
        var package = new BytePackage();
        package.BeginRead(new ArraySegment<byte>(new byte[8], 0, 4), 0);
        package.BeginWrite();
        package.WriteInt(7);
        package.EndWrite();

        Assert.Equal((7, false), (package.ReadInt(), package.Failed));
    }

    [Fact]
    public void TheGrowingBufferUsesStandardFloatsAndMakesRoomBeforeItGrows()
    {
        var buffer = ByteBuffer.Allocate(8, autoDiscardReadBytesWhenExpansion: true).WriteInt(7).WriteFloat(1);
        Assert.Equal(7, BitConverter.ToInt32(buffer.Read(sizeof(int))));
        Assert.Equal("3F80000000000009", Convert.ToHexString(buffer.WriteInt(9).GetWholeBytes()));

        Assert.Equal(16, buffer.WriteBool(true).GetWholeBytes().Length);
        Assert.Equal("AA8000000000000901", Convert.ToHexString(buffer.ModifyBytes(0, [0xAA]).ReadBytes(-1)));
        Assert.Throws<ArgumentOutOfRangeException>(() => buffer.ReadByte());
    }

    /// <summary>The float format as a person would write it on paper.</summary>
    static uint DigitByDigit(float value)
    {
        if (value == 0) return 0;
        int whole = (int)MathF.Abs(value);
        string before = whole == 0 ? "" : Convert.ToString(whole, 2), after = "";
        for (float rest = MathF.Abs(value) - whole; rest != 0 && after.Length < 31; rest = rest * 2 % 1)
            after += rest >= 0.5f ? '1' : '0';

        int exponent = whole > 0 ? before.Length + 126 : 127 - (after.IndexOf('1') + 1);
        uint sign = value < 0 ? 1u : 0;
        uint fraction = Convert.ToUInt32((before + after).PadRight(23, '0')[..23], 2);
        return sign << 31 | (uint)exponent << 23 | fraction;
    }
}
