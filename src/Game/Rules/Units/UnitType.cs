namespace Thornveil;

/// <summary>The four families of moving things. A type code plus a kind is the unit index that keys the content tables.</summary>
public static class UnitType
{
    public const int PLAYER = 0;
    public const int ITEM = 100000;
    public const int CREATURE = 200000;
    public const int BULLET = 300000;
}
