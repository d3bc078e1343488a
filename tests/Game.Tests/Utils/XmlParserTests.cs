using System.Xml.Linq;
using Engine.Resources;

namespace Thornveil.Tests;

public class XmlParserTests : GameFixture
{
    sealed class Fuel : IXmlInfo
    {
        public int BurnTime { get; private set; }

        public void Parse(XElement xmlNode) => BurnTime = (int)xmlNode.Element("burnTime")!;
    }

    [Theory]
    [InlineData(XmlCacheType.CacheInfo)]
    [InlineData(XmlCacheType.CacheNodeList)]
    [InlineData(XmlCacheType.CacheNo)]
    public void AParserSearchesByAnyColumns(XmlCacheType cache)
    {
        var fuels = new XmlParser<Fuel>(TableFile.Folder + "FuelData", "id", cache);
        Assert.Equal([60, 120, 180], fuels.FindList(("temperature", 3)).Select(fuel => fuel.BurnTime));
        Assert.Equal(cache == XmlCacheType.CacheInfo, fuels.Get(110010) == fuels.Find(("temperature", 1), ("burnTime", 30)));
        Assert.Null(fuels.Get(1));
        Assert.Contains("未找到配置", Assert.Single(Complaints));
    }

    [Theory]
    [InlineData(XmlCacheType.CacheNodeList, "1 2")]
    [InlineData(XmlCacheType.CacheNo, "1 2 1")]
    public void ASplitTableReadsOnlyTheFileOfTheId(XmlCacheType cache, string filesRead)
    {
        var read = new List<string>();
        Assets.Provide("split/", file =>
        {
            read.Add(file);
            return XDocument.Parse($"<rows><row><id>{file}05</id><burnTime>{file}</burnTime></row></rows>");
        });
        var fuels = new XmlMultiParser<Fuel>(id => $"split/{id / 100}", "id", cache);

        Assert.Equal([1, 2, null], new[] { 105, 205, 106 }.Select(id => fuels.Get(id)?.BurnTime));
        Assert.Equal(filesRead, string.Join(' ', read));
    }
}
