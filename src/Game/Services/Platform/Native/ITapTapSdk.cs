namespace Thornveil.Platform;

/// <summary>All that the game asks of TapTap. Any call may throw; handlers and tasks answer on the SDK's own threads.</summary>
public interface ITapTapSdk
{
    void Start(TapTapOptions options);

    void RegisterComplianceHandler(Action<int, string?> onResult);
    void StartCompliance(string openId);
    void ExitCompliance();

    void CheckForceUpdate();
    void UpdateGame(Action? onCancel);

    /// <summary>Shows the dialog. The task is cancelled when the player leaves it.</summary>
    Task<TapTapAccount?> Login(IReadOnlyList<string> scopes);

    /// <summary>Also ends a dialog that is waiting.</summary>
    void Logout();

    /// <summary>Takes away what a login has left on the screen.</summary>
    void CloseLoginPanel();
    Task<TapTapAccount?> CurrentAccount();

    void ReportDeviceLogin();
    void SetUserId(string userId);
    void ClearUser();
    void LogEvent(string name, string propertiesJson);

    void RegisterCloudSaveHandler(Action<int> onResult);
    Task<IReadOnlyList<TapTapArchive?>?> ListArchives();
    Task<TapTapArchive?> CreateArchive(TapTapArchiveMetadata metadata, string zipPath, string coverPath);
    Task<TapTapArchive?> UpdateArchive(string uuid, TapTapArchiveMetadata metadata, string zipPath, string coverPath);
    Task<byte[]?> ArchiveData(string uuid, string fileId);

    void UnlockAchievement(string achievementId);
}

/// <summary>The options that the game sets, in the order core, compliance, events, achievements.</summary>
public sealed class TapTapOptions
{
    public const int MainlandChina = 0;

    public required string ClientId { get; init; }
    public required string ClientToken { get; init; }
    public int Region => MainlandChina;
    public bool Logs { get; init; }

    public bool UsesAgeRange => true;
    public bool ShowsSwitchAccount { get; init; }

    public bool ReportsEvents => true;
    public required string EventChannel { get; init; }
    public string CommonProperties => "{}";
    public bool OverridesBuiltInParameters => false;
    public bool ReportsPurchases => false;
    public bool ReportsDeviceLogin => false;
    public bool CollectsAdvertiserId => false;

    public bool ShowsAchievementToasts => true;
}

public sealed class TapTapAccount
{
    /// <summary>The player's id for this game.</summary>
    public required string OpenId { get; init; }

    /// <summary>His id across the publisher's games.</summary>
    public required string UnionId { get; init; }
    public string? Name { get; init; }
    public string? AccessToken { get; init; }
}

/// <param name="ModifiedTime">Unix seconds; 0 when it is not known.</param>
public sealed record TapTapArchive(string Uuid, string FileId, string Name, long ModifiedTime);

public sealed record TapTapArchiveMetadata(string Name, string Summary, string Extra, int Playtime);

public sealed class TapTapException(int code, string message) : Exception(message)
{
    public int Code => code;
}
