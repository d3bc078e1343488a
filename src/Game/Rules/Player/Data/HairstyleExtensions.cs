namespace Thornveil;

static class HairstyleExtensions
{
    /// <summary>The markers at which a gender's styles begin cannot be worn; they stand for the wearer's first style.</summary>
    public static HairstyleType WearableBy(this HairstyleType style, GenderType gender)
    {
        if (style is not (HairstyleType.MALE_HAIRSTYLE or HairstyleType.FEMALE_HAIRSTYLE)) return style;
        return gender == GenderType.F ? HairstyleType.F_1 : HairstyleType.M_1;
    }
}
