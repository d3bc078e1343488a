namespace Engine.Resources;

/// <summary>Where the program finds the files that it loads.</summary>
public static class ContentFolder
{
    const string Name = "content";

    /// <summary>The nearest "content" beside the program or above it, unless set.</summary>
    public static string Root { get => field ??= Locate(); set; }

    /// <summary>The full path of a file or folder given relative to <see cref="Root"/>.</summary>
    public static string PathOf(string relative) => Path.Combine(Root, relative);

    static string Locate()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            string candidate = Path.Combine(folder.FullName, Name);
            if (Directory.Exists(candidate)) return candidate;
        }
        throw new StartException($"There is no folder \"{Name}\" in or above {AppContext.BaseDirectory}.");
    }
}
