using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>Saves, maps and other peers hold these bytes.</summary>
public class BlobTests
{
    [Fact]
    public void ItemsStatuesAndRisersHaveTheirBytes()
    {
        Assert.Equal("000000050000000300000000", Hex(UnitManager.GetDropItemInfo(5, 3)));
        Assert.Equal("0000000500000001000D0401", Hex(UnitManager.GetDropItemInfo(5, 1, 13, 4, true)));
        Assert.Equal("00000005000000010000000000000007", Hex(UnitManager.GetBoundMagicDropInfo(5, 1, 7)));
        Assert.Equal("53040100", Hex(UnitManager.GetCreatureStatueCreateInfo(4, true)));
        Assert.Equal("5201", Hex(UnitManager.GetSummonRiseCreatureInfo()));
    }

    [Fact]
    public void APlayerHas69BytesAndNeverAMarkerForAHairstyle()
    {
        var player = new PlayerBlob(
            9, 1, 2, new(GenderType.F, HairColorType.Red, HairstyleType.MALE_HAIRSTYLE, EyeColorType.Green))
        {
            Hat = new(4, 5),
        };
        var info = player.Write();

        Assert.Equal(69, info.Length);
        Assert.StartsWith("0000000000000009" + "3FC00000" + "40400000" + "01" + "00000006" + "00000065" + "00000003", Hex(info));
        Assert.Equal(4, info.Read(37).ReadInt());
        Assert.Equal(player with { Look = player.Look with { hairstyleType = HairstyleType.F_1 } }, PlayerBlob.Read(info));
    }

    [Fact]
    public void ABulletHas45BytesWithItsSpeedAt36()
    {
        var row = new BulletData
        {
            Hp = 1,
            AttackForce = new(2, 3),
            StunTime = 4,
            AttackRectSize = new(5, 6),
            Velocity = 7,
            AttackCD = 8,
        };
        var bullet = BulletBlob.Of(row with { CollideDestroy = true }, 9, DamageType.Magic, TargetType.WithOutPlayer);
        var info = bullet.Write();

        Assert.Equal((45, 7f, (byte)1), (info.Length, info.Read(36).ReadFloat(), info[40]));
        Assert.Equal(bullet, BulletBlob.Read(info));
        Assert.Equal(0, UnitManager.TryReadMagicStyleBulletVelocityFromInfo(new(info.Span[..39])));
    }

    [Theory]
    [InlineData(63, false, false, false), InlineData(64, true, false, false), InlineData(364, true, false, false)]
    [InlineData(368, true, true, false), InlineData(369, true, true, true)]
    public void ACreatureHasTheFieldsThatItsBlobIsLongEnoughFor(int length, bool hasHp, bool hasStable, bool hasSaddle)
    {
        var read = CreatureBlob.Read(new(CreatureBlob.Write(12, stable: (3, 4), saddleId: 55000001).Span[..length]));
        Assert.Equal((hasHp, hasStable, hasSaddle), (read.Hp == 12, read.Stable == (3, 4), read.SaddleId != 0));
    }

    static string Hex(InfoBlob info) => Convert.ToHexString(info.Span);
}
