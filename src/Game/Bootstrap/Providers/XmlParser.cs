using System.Xml.Linq;
using Engine.Resources;

namespace Vesk.Utils;

/// <summary>A record that fills itself from an element.</summary>
public interface IXmlInfo
{
    void Parse(XElement xmlNode);
}

/// <summary>What a parser keeps between two requests: the records, the elements, or nothing.</summary>
public enum XmlCacheType { CacheInfo, CacheNodeList, CacheNo }

/// <summary>A table that is searched by any column, for a provider that needs more than a look-up by id.</summary>
public sealed class XmlParser<T>(string tablePath, string idName, XmlCacheType cacheType) where T : class, IXmlInfo, new()
{
    readonly Dictionary<XElement, T> infos = [];
    List<XElement>? nodeList;

    List<XElement> Nodes => cacheType == XmlCacheType.CacheNo ? Load() : nodeList ??= Load();

    public T? Get(int id) => Find((idName, id));

    public List<T> GetWholeList() => Nodes.ConvertAll(InfoOf);

    /// <summary>The first record with all these values; null, and logged, when there is none.</summary>
    public T? Find(params (string Column, object Value)[] wanted)
    {
        if (Matching(wanted).FirstOrDefault() is { } node) return InfoOf(node);
        string sought = string.Join(' ', wanted.Select(pair => $"attriName={pair.Column} value={pair.Value}"));
        Logger.LogError($"未找到配置项,path={tablePath} {sought}");
        return null;
    }

    public T[] FindList(params (string Column, object Value)[] wanted) => [.. Matching(wanted).Select(InfoOf)];

    IEnumerable<XElement> Matching((string Column, object Value)[] wanted) =>
        Nodes.Where(node => wanted.All(pair => node.Element(pair.Column)?.Value == pair.Value.ToString()));

    T InfoOf(XElement node)
    {
        if (infos.TryGetValue(node, out var info)) return info;
        (info = new T()).Parse(node);
        if (cacheType == XmlCacheType.CacheInfo) infos[node] = info;
        return info;
    }

    List<XElement> Load()
    {
        var document = ResFacade.LoadByAddress<XDocument>(tablePath);
        Assets.Unload<XDocument>(tablePath);
        if (document is null) Logger.LogError($"Xml文件缺失:{tablePath}");
        return [.. document?.Root?.Elements() ?? []];
    }
}

/// <summary>A table that is split over several files; an id tells which.</summary>
public sealed class XmlMultiParser<T>(Func<int, string> getPathByKey, string idName, XmlCacheType cacheType)
    where T : class, IXmlInfo, new()
{
    readonly Dictionary<string, XmlParser<T>> files = [];

    public T? Get(int id)
    {
        string path = getPathByKey(id);
        if (!files.TryGetValue(path, out var file)) files[path] = file = new(path, idName, cacheType);
        return file.Get(id);
    }
}
