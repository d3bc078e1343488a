namespace Engine.Storage;

/// <summary>Where the program keeps what must outlive it: saves, preferences, the log.</summary>
public static class DataFolder
{
    const string ClaimName = ".lock";

    static readonly string probeName = $".probe-{Environment.ProcessId}";

    /// <summary>Saves are written by a worker thread.</summary>
    static readonly Lock checking = new();

    /// <summary>Held for as long as the folder is open. The system lets go of it when the process dies.</summary>
    static FileStream? claim;

    /// <summary>It tells the folder from others, even when its drive was away and what was open on it is dead.</summary>
    static DateTime claimTime;

    /// <summary>Null while it is not open, and on Windows, where nobody can delete the claim.</summary>
    static HeldFolder? held;

    public static string Root
    {
        get => field ?? throw new InvalidOperationException("The data folder is opened when the application starts.");
        private set;
    }

    /// <summary>
    /// A drive that was taken away may leave another folder in its place: an empty one, or one from a day when it was missing.
    /// What is written there lies hidden once the drive is back.
    /// </summary>
    public static bool IsInPlace
    {
        get
        {
            lock (checking) return held is null ? File.Exists(PathOf(ClaimName)) : IsStillTheSame(held);
        }
    }

    public static string PathOf(string relative) => Path.Combine(Root, relative);

    /// <summary>Before a file is written. One outside the folder always passes.</summary>
    /// <exception cref="IOException">The data folder is not in its place.</exception>
    public static void CheckPlaceOf(string path)
    {
        if (claim is not null && Path.GetFullPath(path).StartsWith(Root, StringComparison.Ordinal) && !IsInPlace)
            throw new IOException($"{Root}: the data folder is gone.");
    }

    /// <summary>The place that the operating system has for a program of this name.</summary>
    public static string DefaultFor(string program) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        program);

    /// <summary>Makes the folder if need be and tries it, so that nobody learns of a read-only one at the first save.</summary>
    internal static void Open(string folder)
    {
        if (string.IsNullOrWhiteSpace(folder)) throw new StartException("The data folder needs a name.");
        folder = Path.GetFullPath(folder);
        Close();
        try
        {
            Directory.CreateDirectory(folder);
            Probe(folder).Dispose();
            held = OperatingSystem.IsWindows() ? null : new(folder);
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
        held?.Dispose();
        held = null;
    }

    static FileStream Probe(string folder) => File.Create(Path.Combine(folder, probeName), 1, FileOptions.DeleteOnClose);

    /// <summary>Two programs in one folder would take each other's unfinished work for leftovers.</summary>
    static void Claim(string folder)
    {
        try
        {
            TakeClaim(folder);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            throw new DataFolderInUseException(folder, e);
        }
    }

    static void TakeClaim(string folder)
    {
        string path = Path.Combine(folder, ClaimName);
        var taken = OpenAlone(path);
        claim?.Dispose();
        claim = taken;
        claimTime = File.GetLastWriteTimeUtc(path);
    }

    /// <summary>For writing, or a network drive would not lock it, and .NET would not say so.</summary>
    static FileStream OpenAlone(string path)
    {
        try
        {
            return Open(FileAccess.ReadWrite);
        }
        catch (UnauthorizedAccessException)
        {
            // It came from a read-only medium, or belongs to another user.
            return Open(FileAccess.Read);
        }

        FileStream Open(FileAccess access) => new(path, FileMode.OpenOrCreate, access, FileShare.None);
    }

    static bool IsStillTheSame(HeldFolder folder)
    {
        try
        {
            if (File.GetLastWriteTimeUtc(PathOf(ClaimName)) != claimTime) return TryRenewClaim(folder);
            if (!folder.Holds(ClaimName)) HoldAgain();
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            return false;
        }
    }

    /// <summary>Its drive was mounted again, which has freed the claim.</summary>
    /// <exception cref="IOException">Another copy of the game has taken it since.</exception>
    static void HoldAgain()
    {
        TakeClaim(Root);
        held!.Dispose();
        held = new(Root);
    }

    /// <summary>Cleaners and cloud folders delete empty files. Then the folder is still the one that was opened.</summary>
    /// <exception cref="IOException">Another copy of the game has made a claim since.</exception>
    static bool TryRenewClaim(HeldFolder folder)
    {
        using var probe = Probe(Root);
        if (!folder.Holds(probeName)) return false;
        if (File.GetLastWriteTimeUtc(PathOf(ClaimName)) != File.GetLastWriteTimeUtc(claim!.SafeFileHandle)) TakeClaim(Root);
        return true;
    }
}

public sealed class DataFolderInUseException(string folder, Exception cause)
    : StartException($"Another copy of the game is using {folder}: close it first, or give this one its own with --data.", cause);
