using Engine.Animation;
using Engine.Resources;

namespace Engine.Tests.Animation;

public sealed class EffectTests
{
    const float Frame = 1f / 60;

    readonly EffectStage stage = new() { IsSolid = (_, row) => row < 0 };

    static Effect Read(string lines) => new Effects(XmlFile.Parse(
        $"""
        <effects><picture name="dot"/><colors name="plain" base="#808080"/>
        <effect name="Test">{lines}</effect></effects>
        """, "test.xml").Root!.Elements())["Test"];

    PlayingEffect Play(Effect effect, uint seed = 1) => new(effect, stage, seed) { Point = new(0, 100) };

    [Fact]
    public void EveryEffectShowsSomethingEndsAndGivesItsPiecesBack()
    {
        foreach (var effect in Effects.Content.All)
        {
            var playing = Play(effect);
            bool wasSeen = false;
            for (int frame = 0; frame < 120; frame++)
            {
                playing.Point += new Vector2(5, 0);
                playing.Advance(Frame);
                wasSeen |= playing.PieceCount > 0;
            }
            if (effect.IsEndless) playing.Stop();
            playing.Advance(9);
            Assert.True(wasSeen || effect.Lines.All(line => !line.HasPieces), $"{effect.Name} shows nothing");
            Assert.True(playing.IsOver, $"{effect.Name} does not end");
        }
        Assert.Equal(0, stage.PieceCount);
    }

    [Fact]
    public void OneThatBecomesAnotherKeepsNothingOfTheFirst()
    {
        var pooled = Play(Effects.Content.All.First());
        foreach (var effect in Effects.Content.All)
        {
            pooled.Become(effect);
            var fresh = Play(effect);
            Assert.Equal(0, pooled.PieceCount);
            Assert.Equal(fresh.IsOver, pooled.IsOver);
            Assert.All(effect.Values, value => Assert.Equal(fresh.NumberOf(value.Name), pooled.NumberOf(value.Name)));

            pooled.Set(PlayingEffect.SizeValue, 77);
            pooled.Advance(0.1f);
            pooled.Stop();
        }
        Assert.Equal(pooled.PieceCount, stage.PieceCount);
    }

    [Fact]
    public void TheSeedDecidesThePictureAndTheFrameRateDoesNot()
    {
        var effect = Read("""<burst count="5" speed="50~200" angle="0~360" life="2"/>""");
        Vector2[] Picture(uint seed, int frames)
        {
            var playing = Play(effect, seed);
            for (int i = 0; i < frames; i++) playing.Advance(0.5f / frames);
            return [.. playing.PiecesOf(effect.Lines[0]).ToArray().Select(piece => piece.Position)];
        }
        Assert.Equal(Picture(seed: 7, frames: 72), Picture(seed: 7, frames: 10));
        Assert.NotEqual(Picture(seed: 7, frames: 10), Picture(seed: 8, frames: 10));
    }

    [Fact]
    public void ADropSplashesAboveTheGroundAndAChipComesToLieOnIt()
    {
        var effect = Read("""
            <burst count="1" speed="400" angle="-90" life="9" hits="die"><burst when="hit" count="3" life="9"/></burst>
            <burst count="1" gravity="900" life="9" hits="bounce .35"/>
            """);
        var playing = Play(effect);
        playing.Advance(3);
        Assert.Equal([0, 3, 1], effect.Lines.Select(line => playing.PiecesOf(line).Length));
        Assert.InRange(playing.PiecesOf(effect.Lines[1])[0].Position.Y, 0, 8);
        Assert.True(playing.PiecesOf(effect.Lines[2])[0] is { IsStuck: true, Position.Y: >= 0 and < 4 });
    }

    [Theory]
    [InlineData("Strength", 3, 30)]
    [InlineData("Strength", 99, 50)]
    [InlineData("Unknown", 3, 10)]
    public void NamedValuesActWithinTheirRange(string name, float value, int piecesASecond)
    {
        var playing = Play(Read("""<value name="Strength" range="1~5" is="1"/><stream rate="10*Strength" life="9"/>"""));
        playing.Set(name, value);
        playing.Advance(1);
        Assert.Equal(piecesASecond, playing.PieceCount);
    }

    [Fact]
    public void AHitIsSeenInTheWorstStorm()
    {
        var storm = Read("""<stream rate="6000" life="9"/>""");
        for (int i = 0; i < 20; i++) Play(storm).Advance(0.2f);
        var hit = Play(Read("""<burst count="8"/>"""));
        hit.Advance(Frame);
        Assert.Equal((8, 2608), (hit.PieceCount, stage.PieceCount));
    }

    [Theory]
    [InlineData("""<burst sped="3"/>""")]
    [InlineData("""<burst size="2*Nothing"/>""")]
    [InlineData("""<use effect="Test"/>""")]
    public void AMistakeNamesItsLine(string line) =>
        Assert.StartsWith("test.xml(2)", Assert.Throws<ContentException>(() => Read(line)).Message);
}
