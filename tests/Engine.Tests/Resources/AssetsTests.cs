using System.Xml.Linq;
using Engine.Resources;

namespace Engine.Tests.Resources;

public class AssetsTests : RunningApp
{
    [Fact]
    public void TheLongestRedirectWinsAndOnePathServesSeveralTypes()
    {
        Assets.Redirect("Look/", "nowhere/");
        Assets.Redirect("Look/Of/", "interface/");

        Assert.Same(Assets.Load<XDocument>(@"Look\Of\styles"), Assets.Load<XDocument>(@"Look\Of\styles"));
        Assert.Contains("<style", Assets.Load<string>("Look/Of/styles"));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AProviderBuildsItsFamilyAndWhatIsMissingIsSaidOnce()
    {
        Assets.Provide("greeting/", name => name == "nobody" ? null : $"hello {name}");

        Assert.Equal("hello you", Assets.Load<string>("greeting/you"));
        Assert.Null(Assets.Load<string>("greeting/nobody"));
        Assert.Null(Assets.Load<string>("greeting/nobody"));
        Assert.Contains("greeting/nobody", Assert.Single(Complaints));
    }

    [Fact]
    public void NoPathLeadsOutOfTheContent()
    {
        Assert.Null(Assets.Find<string>("../content/interface/styles"));
        Assert.Null(Assets.Find<string>(ContentFolder.PathOf("interface/styles")));
    }
}
