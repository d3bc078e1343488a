using System.Text.RegularExpressions;

namespace Thornveil.Platform;

public static partial class IdentityCard
{
    /// <summary>Null for a number that no card can have; such a one must never pass for an adult's.</summary>
    public static int? AgeOf(string number)
    {
        if (!Shape().IsMatch(number)) return null;
        try
        {
            int age = TimeStringUtils.GetAgeOfIdCard(number);
            return age >= 0 ? age : null;
        }
        catch (FormatException)
        {
            return null;
        }
    }

    /// <summary>Fifteen digits; or a place, a birthday since 1900, three digits and a check character.</summary>
    [GeneratedRegex(@"\A([0-9]{15}|[0-9]{6}(19|20)[0-9]{9}[0-9Xx])\z")]
    private static partial Regex Shape();
}
