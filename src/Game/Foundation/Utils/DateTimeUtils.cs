namespace Vesk.Utils;

/// <summary>Timestamps are seconds since 1970-01-01 00:00:00 UTC.</summary>
public static class DateTimeUtils
{
    public static double DateTimeToTimestamp(DateTime dateTime)
    {
        if (dateTime.Kind == DateTimeKind.Unspecified)
            Logger.LogWarning("DateTimeToUnixTimestamp,DateTime.kind未指定，已当做LocalTime使用。");
        return (dateTime.ToUniversalTime() - DateTime.UnixEpoch).TotalSeconds;
    }

    public static int DateTimeToTimestampReturnInt(DateTime dateTime) => (int)DateTimeToTimestamp(dateTime);

    public static DateTime TimestampToUtcDateTime(double timestamp) => DateTime.UnixEpoch.AddSeconds(timestamp);

    public static DateTime TimestampToLocalDateTime(double second) => TimestampToUtcDateTime(second).ToLocalTime();

    public static string DateTimeToString(DateTime dt, string format) => dt.ToString(format);
}
