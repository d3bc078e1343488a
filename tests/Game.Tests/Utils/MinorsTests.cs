namespace Game.Tests.Utils;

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
}
