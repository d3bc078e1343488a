namespace Engine.Tests.Maths;

public class MathsTests
{
    // Worlds are made from these numbers: if they change, every seed gives another world.
    [Fact]
    public void RandomDrawsAreExact()
    {
        var stream = new XorShift32(1);

        Assert.Equal(270369u, stream.NextUInt());
        Assert.Equal(132099 / 8388608f, stream.NextFloat());
        Assert.Equal(8, stream.NextInt(-10, 20));
        Assert.Equal(307599695u, stream.State);
        Assert.Equal(3019910588u, XorShift32.FromIndex(5).State);
        Assert.NotEqual(0u, new XorShift32(0).NextUInt());
    }

    [Theory]
    [InlineData(-1, 0), InlineData(1, 0.75), InlineData(2, 1), InlineData(3, 2), InlineData(9, 3)]
    public void ACurveHonoursItsSlopesAndStaysLevelOutside(float time, float value)
    {
        var curve = new Curve(new(0, 0, SlopeOut: 1), new(2, 1, SlopeOut: 1), new(4, 3, SlopeIn: 1));

        Assert.Equal(value, curve.Evaluate(time), 1e-6f);
    }

    [Fact]
    public void EveryEasingLeadsFromZeroToOneWithoutAJump()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.At(0), 1e-6f);
            Assert.Equal(1, ease.At(1), 1e-6f);
            for (float t = 0; t < 0.99f; t += 0.01f) Assert.InRange(ease.At(t + 0.01f) - ease.At(t), -0.05f, 0.05f);
        }
    }
}
