using Engine.Text;

namespace Engine.Tests.Text;

public class TextLayoutTests
{
    static readonly TextStyle Ten = new(Size: 10, Rich: true);

    static string Lines(TextLayout layout) => string.Join('|', layout.Lines.ToArray().Select(line =>
        string.Concat(layout.Letters[line.First..line.End].ToArray().Select(letter => char.ConvertFromUtf32(letter.Code)))
            .TrimEnd()));

    [Theory]
    [InlineData("一二三四五六七", 30, "一二三|四五六|七")]
    [InlineData("一二三，四五", 30, "一二|三，四|五")]
    [InlineData("一二（三）四", 30, "一二|（三）|四")]
    [InlineData("一二 lamp post", 40, "一二|lamp|post")]
    [InlineData("一二三四五六七八九十。\n一", 100, "一二三四五六七|八九十。|一")]
    [InlineData("一\n\n二\n", 30, "一||二|")]
    [InlineData("一二", 1, "一|二")]
    [InlineData("", 30, "")]
    public void LinesBreakWhereReadersExpectIt(string text, float room, string expected) =>
        Assert.Equal(expected, Lines(new TextLayout().Set(text, Ten, room)));

    [Fact]
    public void AWordLongerThanTheLineIsCut()
    {
        var layout = new TextLayout().Set(new string('m', 40), Ten, 50);
        Assert.InRange(layout.Size.X, 30, 50.5f);
        Assert.Equal(new string('m', 40), Lines(layout).Replace("|", ""));
    }

    [Fact]
    public void TagsNestAndALargeLetterHeightensItsLine()
    {
        var layout = new TextLayout()
            .Set("<color=#FF0000>一<b><size=20>二</size></b>三</color>四\n<quad name=items/apple size=8 width=2/>", Ten);
        var letters = layout.Letters.ToArray();
        Color? red = new Color(1, 0, 0);
        Assert.Equal([(red, false, 0f), (red, true, 10), (red, false, 30), (null, false, 40)],
            letters[..4].Select(l => (l.Color, l.Bold, l.X)));
        Assert.Equal(("items/apple", 16), (letters[^1].Picture, letters[^1].Width));
        Assert.Equal(27, layout.Lines[0].Height);
    }

    [Theory]
    [InlineData("1 < 2 > 0", true)]
    [InlineData("<wave>一</b>", true)]
    [InlineData("<color=nothing>一<size=-4>", true)]
    [InlineData("<b>一</b>", false)]
    public void WhatIsNoTagStaysText(string text, bool rich) =>
        Assert.Equal(text, Lines(new TextLayout().Set(text, Ten with { Rich = rich })));

    [Fact]
    public void GlyphPagesDoNotGrowForEver()
    {
        int generation = Glyphs.Generation;
        for (int code = '一'; code < '一' + 200; code++)
        {
            Assert.NotNull(Glyphs.Get(new(code, Glyphs.LargestSize, Bold: false, Italic: false, Rim: 200)));
            Glyphs.Tidy();
        }
        Assert.True(Glyphs.Generation > generation);
    }

    [Fact]
    public void LettersTakeAByteForEachPixel()
    {
        long before = GC.GetTotalMemory(forceFullCollection: true), pixels = 0;
        for (int code = '一'; code < '一' + 200; code++)
            if (Glyphs.Get(new(code, 100, Bold: false, Italic: false)) is { Place.Size: var size })
                pixels += (long)(size.X * size.Y);
        long taken = GC.GetTotalMemory(forceFullCollection: true) - before;

        Assert.True(taken < pixels * 3 / 2, $"{taken} bytes for {pixels} pixels");
    }
}
