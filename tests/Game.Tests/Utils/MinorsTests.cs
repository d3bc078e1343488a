using System.Globalization;

namespace Thornveil.Tests;

public class MinorsTests
{
    [Theory]
    [InlineData("110101200801150000", "2026-01-14", 17)]
    [InlineData("110101200801150000", "2026-01-15", 18)]
    [InlineData("110101080115000", "2026-02-01", 118)]
    public void AgeCountsCompletedYears(string card, string day, int age) =>
        Assert.Equal(age, TimeStringUtils.GetAgeOfBirthday(TimeStringUtils.GetBirthday(card), DateTime.Parse(day)));

    [Theory]
    [InlineData("2026-03-06 20:30", true)]
    [InlineData("2026-03-06 21:00", false)]
    [InlineData("2026-03-07 19:59", false)]
    [InlineData("2026-03-04 20:15", false)]
    [InlineData("2026-10-07 20:15", true)]
    public void MinorsPlayOneHourOnWeekendsAndHolidays(string time, bool allowed) =>
        Assert.Equal(allowed, TimeStringUtils.InGameFreeTime(DateTime.Parse(time)));

    [Fact]
    public void TheListHoldsEveryHolidayThatTheLawFixes()
    {
        var moon = new ChineseLunisolarCalendar();
        for (int year = 2026; year <= 2030; year++)
        {
            // The calendar counts a leap month like any other, which moves those after it on by one.
            int leap = moon.GetLeapMonth(year);
            DateTime Lunar(int month, int day) =>
                moon.ToDateTime(year, leap > 0 && leap <= month ? month + 1 : month, day, 0, 0, 0, 0);
            var qingming = new DateTime(year, 4, (int)(year % 100 * 0.2422 + 4.81) - year % 100 / 4);
            (DateTime First, int Days)[] holidays =
            [
                (new(year, 1, 1), 1), (Lunar(1, 1).AddDays(-1), 4), (qingming, 1), (new(year, 5, 1), 2),
                (Lunar(5, 5), 1), (Lunar(8, 15), 1), (new(year, 10, 1), 3),
            ];
            var days = holidays.SelectMany(each => Enumerable.Range(0, each.Days).Select(day => each.First.AddDays(day)));
            Assert.Empty(days.Where(day => !TimeStringUtils.InHoliday(day)).Select(day => $"{day:yyyy-MM-dd}").ToList());
        }
    }
}
