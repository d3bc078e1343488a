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

/// <summary>
/// A table that is searched by any column. What is asked for and not there is null, and logged.
/// The game does not use it: its tables are read by <c>TableFile</c>.
/// </summary>
public class XmlParser<T>(string tablePath, string idName, XmlCacheType cacheType) where T : class, IXmlInfo, new()
{
    List<XElement>? nodeList;
    OrderedDictionary<int, T>? infos;

    bool KeepsInfos => cacheType == XmlCacheType.CacheInfo;

    OrderedDictionary<int, T> Infos =>
        infos ??= new(GetXmlNodeList().Select(node => KeyValuePair.Create(IdOf(node), Parse(node))));

    public T? Get(int id)
    {
        if (!KeepsInfos) return Find((idName, id));
        if (!Infos.TryGetValue(id, out var info)) Logger.LogError($"未找到配置信息,fileName={tablePath} key={id}");
        return info;
    }

    /// <summary>In the order of the file. The list is the caller's own.</summary>
    public List<T> GetWholeList() => GetXmlNodeList().ConvertAll(InfoOf);

    /// <summary>The first record with all these values.</summary>
    public T? Find(params (string Column, object Value)[] wanted) => FindNode(wanted) is { } node ? InfoOf(node) : null;

    public T[] FindList(params (string Column, object Value)[] wanted) => [.. FindNodes(wanted).Select(InfoOf)];

    public virtual XElement? FindNode(params (string Column, object Value)[] wanted)
    {
        if (FindNodes(wanted).FirstOrDefault() is { } node) return node;
        string sought = string.Join(' ', wanted.Select(pair => $"attriName={pair.Column} value={pair.Value}"));
        Logger.LogError($"未找到配置项,path={tablePath} {sought}");
        return null;
    }

    public virtual IEnumerable<XElement> FindNodes(params (string Column, object Value)[] wanted) =>
        GetXmlNodeList().Where(node => wanted.All(pair => node.Element(pair.Column)?.Value == pair.Value.ToString()));

    List<XElement> GetXmlNodeList() => cacheType == XmlCacheType.CacheNo ? LoadXmlNodeList() : nodeList ??= LoadXmlNodeList();

    List<XElement> LoadXmlNodeList()
    {
        var document = ResFacade.LoadByAddress<XDocument>(tablePath);
        Assets.Unload<XDocument>(tablePath);
        if (document is null) Logger.LogError($"Xml文件缺失:{tablePath}");
        return [.. document?.Root?.Elements() ?? []];
    }

    int IdOf(XElement node) => (int)node.Element(idName)!;

    T InfoOf(XElement node) => KeepsInfos ? Infos[IdOf(node)] : Parse(node);

    static T Parse(XElement node)
    {
        var info = new T();
        info.Parse(node);
        return info;
    }
}

/// <summary>A table that is split over several files; an id tells which. It never keeps records.</summary>
public sealed class XmlMultiParser<T> where T : class, IXmlInfo, new()
{
    readonly Dictionary<string, XmlParser<T>> files = [];
    readonly Func<int, string> getPathByKey;
    readonly string idName;
    readonly XmlCacheType cacheType;

    public XmlMultiParser(Func<int, string> getPathByKey, string idName, XmlCacheType cacheType)
    {
        if (cacheType == XmlCacheType.CacheInfo) Logger.LogError("分表不支持CacheInfo");
        this.getPathByKey = getPathByKey;
        this.idName = idName;
        this.cacheType = cacheType == XmlCacheType.CacheInfo ? XmlCacheType.CacheNo : cacheType;
    }

    public T? Get(int id)
    {
        string path = getPathByKey(id);
        if (!files.TryGetValue(path, out var file)) files[path] = file = new(path, idName, cacheType);
        if (file.FindList((idName, id)) is [var info, ..]) return info;
        Logger.LogError($"未找到配置项,TabelName={path} attriName0={idName} value0={id} ");
        return null;
    }
}
