namespace Engine.Storage;

/// <summary>Where the program keeps what must outlive it: saves, preferences, the log.</summary>
public static class DataFolder
{
    const string ClaimName = ".lock";

    /// <summary>Held for as long as the folder is open. The system lets go of it when the process dies.</summary>
    static FileStream? claim;

    public static string Root
    {
        get => field ?? throw new InvalidOperationException("The data folder is opened when the application starts.");
        private set;
    }

    /// <summary>
    /// A drive that was taken away may leave an empty folder in its place. What is written there lies hidden once it is back.
    /// </summary>
    public static bool IsInPlace => File.Exists(PathOf(ClaimName));

    public static string PathOf(string relative) => Path.Combine(Root, relative);

    /// <summary>The place that the operating system has for a program of this name.</summary>
    public static string DefaultFor(string program) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        program);

    /// <summary>Makes the folder if need be and tries it, so that nobody learns of a read-only one at the first save.</summary>
    internal static void Open(string folder)
    {
        if (string.IsNullOrWhiteSpace(folder)) throw new StartException("The data folder needs a name.");
        folder = Path.GetFullPath(folder);
        try
        {
            Directory.CreateDirectory(folder);
            File.Create(Path.Combine(folder, $".probe-{Environment.ProcessId}"), 1, FileOptions.DeleteOnClose).Dispose();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            throw new StartException($"The data folder {folder} cannot be created or written to: {e.Message}", e);
        }
        Claim(folder);
        Root = folder;
    }

    internal static void Close()
    {
        claim?.Dispose();
        claim = null;
    }

    /// <summary>Two programs in one folder would take each other's unfinished work for leftovers.</summary>
    static void Claim(string folder)
    {
        Close();
        try
        {
            claim = new(Path.Combine(folder, ClaimName), FileMode.OpenOrCreate, FileAccess.Read, FileShare.None);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            throw new DataFolderInUseException(folder, e);
        }
    }
}

public sealed class DataFolderInUseException(string folder, Exception cause)
    : StartException($"Another copy of the game is using {folder}: close it first, or give this one its own with --data.", cause);
