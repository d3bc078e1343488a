using System.Collections.Concurrent;

namespace Engine.Resources;

/// <summary>
/// Resources by type and by path without extension. A path is first redirected, then offered to the providers of its
/// type, then looked for as a file below the content folder. What was found is kept. Main thread only.
/// </summary>
public static class Assets
{
    readonly record struct Source(Type Type, string Pattern, Func<string, object?> Load);

    static readonly List<(string Prefix, string Replacement)> redirects = [];
    static readonly List<Source> providers = [];
    static readonly List<Source> readers = [];
    static readonly Dictionary<(Type, string), object> loaded = [];

    /// <summary>What was let go but may still be in use; if so, it is not loaded a second time.</summary>
    static readonly Dictionary<(Type, string), WeakReference> released = [];

    static readonly ConcurrentDictionary<(Type, string), object> readAhead = [];

    static Assets() => Reset();

    /// <summary>Paths that begin with the prefix get the replacement instead. The longest prefix wins.</summary>
    public static void Redirect(string prefix, string replacement) => redirects.Add((prefix, replacement));

    /// <summary>Builds a family of resources in code. The provider gets the rest of the path and may return null.</summary>
    public static void Provide<T>(string prefix, Func<string, T?> provider) where T : class =>
        providers.Add(new(typeof(T), prefix, provider));

    /// <summary>Says how files with this extension become a <typeparamref name="T"/>; the reader gets a full path.</summary>
    public static void AddReader<T>(string extension, Func<string, T?> reader) where T : class =>
        readers.Add(new(typeof(T), extension, reader));

    /// <summary>Null when there is no such resource, which is logged once.</summary>
    public static T? Load<T>(string path) where T : class
    {
        var found = Find<T>(path);
        if (found is null) Log.WarningOnce($"[Assets] There is no {typeof(T).Name} at \"{path}\".");
        return found;
    }

    /// <summary>Like <see cref="Load"/>, for resources that need not exist.</summary>
    public static T? Find<T>(string path) where T : class
    {
        if (loaded.TryGetValue((typeof(T), path), out var known)) return (T)known;
        released.Remove((typeof(T), path), out var earlier);
        readAhead.TryGetValue((typeof(T), path), out var ready);
        var found = earlier?.Target ?? ready ?? Produce(typeof(T), Resolve(path));
        if (found is not null) loaded[(typeof(T), path)] = found;
        return (T?)found;
    }

    /// <summary>
    /// Reads a folder's files on another thread, so that whoever asks for one later need not wait for the disk. Their reader
    /// must allow that. What is asked for too early, or fails here, is read as usual. The rest is never let go.
    /// </summary>
    public static Task ReadAhead<T>(string folder) where T : class
    {
        var reader = readers.Find(reader => reader.Type == typeof(T));
        string root = ContentFolder.PathOf(Resolve(folder));
        var files = Directory.EnumerateFiles(root, "*" + reader.Pattern, SearchOption.AllDirectories)
            .Select(file => (Path: ResourcePathOf(file), file))
            .Where(found => !readAhead.ContainsKey((typeof(T), found.Path)))
            .ToList();
        loaded.EnsureCapacity(2 * loaded.Count + files.Count);
        return Task.Run(() =>
        {
            foreach (var (path, file) in files)
                if (reader.Load(file) is { } resource) readAhead[(typeof(T), path)] = resource;
        });

        string ResourcePathOf(string file)
        {
            string name = Path.GetRelativePath(root, file)[..^reader.Pattern.Length];
            return folder + name.Replace('\\', '/');
        }
    }

    /// <summary>Forgets a resource; the next request loads it anew.</summary>
    public static void Unload<T>(string path) where T : class
    {
        loaded.Remove((typeof(T), path));
        released.Remove((typeof(T), path));
        readAhead.TryRemove((typeof(T), path), out _);
    }

    /// <summary>
    /// Lets the garbage collector have the texts, documents and sounds that nobody holds. Pictures stay, since their
    /// space in the shared texture cannot be given back, and so do the templates that show them.
    /// </summary>
    public static void UnloadUnused()
    {
        foreach (var (key, resource) in loaded)
            if (resource is (string or byte[] or System.Xml.Linq.XDocument or IUnloadable) && loaded.Remove(key))
                released[key] = new(resource);
    }

    /// <summary>The path below the content folder that a resource path leads to.</summary>
    public static string Resolve(string path)
    {
        path = path.Replace('\\', '/');
        var prefix = "";
        var replacement = "";
        foreach (var rule in redirects)
            if (rule.Prefix.Length > prefix.Length && path.StartsWith(rule.Prefix, StringComparison.Ordinal))
                (prefix, replacement) = rule;
        return replacement + path[prefix.Length..];
    }

    internal static void Reset()
    {
        redirects.Clear();
        providers.Clear();
        readers.Clear();
        loaded.Clear();
        released.Clear();
        readAhead.Clear();
        AddReader(".xml", XmlFile.Load);
        AddReader(".xml", File.ReadAllText);
        AddReader(".txt", File.ReadAllText);
        AddReader(".bytes", File.ReadAllBytes);
    }

    static object? Produce(Type type, string path)
    {
        if (Path.IsPathRooted(path) || path.Split('/').Contains("..")) return null;

        foreach (var provider in providers)
            if (provider.Type == type && path.StartsWith(provider.Pattern, StringComparison.Ordinal)
                && provider.Load(path[provider.Pattern.Length..]) is { } made)
                return made;

        foreach (var reader in readers.Where(reader => reader.Type == type))
        {
            string file = ContentFolder.PathOf(path + reader.Pattern);
            if (File.Exists(file)) return reader.Load(file);
        }

        return null;
    }
}

/// <summary>A resource that holds nothing but memory, so that <see cref="Assets.UnloadUnused"/> may let it go.</summary>
public interface IUnloadable;
