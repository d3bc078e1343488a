using System.Globalization;
using Engine.Resources;

namespace Vesk.Utils;

/// <summary>A player's age from the number of their identity card, and the hours in which minors may play.</summary>
public static class TimeStringUtils
{
    const string HolidayList = "Thornveil/Config/Holidays";
    const int MinorsHour = 20;
    const int BirthdayOffset = 6;

    public static int GetAgeOfIdCard(string? identityCard) => GetAgeOfBirthday(GetBirthday(identityCard));

    /// <summary>The earliest date for a number of the wrong length.</summary>
    /// <exception cref="FormatException">The digits are no date.</exception>
    public static DateTime GetBirthday(string? identityCard)
    {
        string? digits = identityCard?.Length switch
        {
            18 => identityCard.Substring(BirthdayOffset, 8),
            15 => "19" + identityCard.Substring(BirthdayOffset, 6),
            _ => null,
        };
        if (digits is not null) return DateTime.ParseExact(digits, "yyyyMMdd", CultureInfo.InvariantCulture);

        Log.Error(string.IsNullOrEmpty(identityCard) ? "身份证号码不能为空" : "身份证号码只能为15位或18位其它不合法");
        return DateTime.MinValue;
    }

    /// <summary>Completed years on the given day, or today.</summary>
    public static int GetAgeOfBirthday(DateTime birthDate, DateTime? day = null)
    {
        var today = day ?? DateTime.Now;
        bool birthdayIsAhead = (today.Month, today.Day).CompareTo((birthDate.Month, birthDate.Day)) < 0;
        return today.Year - birthDate.Year - (birthdayIsAhead ? 1 : 0);
    }

    public static bool InGameFreeTime(DateTime date) =>
        date.Hour == MinorsHour
            && (date.DayOfWeek is DayOfWeek.Friday or DayOfWeek.Saturday or DayOfWeek.Sunday || InHoliday(date));

    public static bool InHoliday(DateTime date) =>
        (Assets.Find<string>(HolidayList) ?? "").Split('\n', StringSplitOptions.TrimEntries).Contains($"{date:yyyy-MM-dd}");
}
