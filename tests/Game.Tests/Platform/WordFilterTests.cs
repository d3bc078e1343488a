using System.Xml.Linq;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil.Tests;

public class WordFilterTests : RunningApp
{
    const string Words = """<table><row><name> ab " abc "" x</name></row><row><name>c1c"dd"xyz</name></row></table>""";

    public WordFilterTests() => Assets.Provide(FilterHelper.FILTER_DATA_PATH, _ => XDocument.Parse(Words));

    [Theory]
    [InlineData("xabc", "***c", "x**c")]
    [InlineData("x1ab", "*1**", "x1**")]
    [InlineData("c1c", "***", "c1c")]
    [InlineData("ddd", "***", "***")]
    [InlineData("aab", "a**", "a**")]
    [InlineData("xyz", "*yz", "***")]
    [InlineData("AB", "AB", "AB")]
    public void ChatLosesEveryWordAndANameOnlyTheLongerOnesWithoutDigits(string text, string inChat, string inName)
    {
        Assert.Equal((inChat, inName), (FilterHelper.FilterWords(text), FilterHelper.FilterWordsForName(text)));
        Assert.Equal(inName != text, FilterHelper.HaveIllegalName(text));
    }

    [Fact]
    public void EditingWorksOnWhatWasTypedAndNotOnTheStars()
    {
        var field = new SceneObject("field").Add<InputField>();
        field.ValueChanged += FilterHelper.CreateLiveMaskListener(field, minMatchLength: 2);
        Assert.Equal(["a", "**", "**c", "**", "a", "qa"], new[] { "a", "ab", "**c", "**", "*", "qa" }.Select(Edit));

        string Edit(string text)
        {
            field.Text = text;
            return field.Text;
        }
    }
}
