namespace Thornveil;

// The entries of the list columns that several tables share.

/// <summary>"item:count".</summary>
public readonly record struct ItemAmount(int ItemId, int Count)
{
    public static ItemAmount Parse(TableCell entry) => new(entry[0].Int(), entry[1].Int());
}

/// <summary>"item:min:max": always drops, from <paramref name="Min"/> to <paramref name="Max"/> items inclusive.</summary>
public readonly record struct ItemDrop(int ItemId, int Min, int Max)
{
    public static ItemDrop Parse(TableCell entry) => new(entry[0].Int(), entry[1].Int(), entry[2].Int());
}

/// <summary>"item:count:threshold": drops when a draw from [0, 1) exceeds the threshold, so 0 is always and 1 never.</summary>
public readonly record struct RandomItemDrop(int ItemId, int Count, float Threshold)
{
    public static RandomItemDrop Parse(TableCell entry) => new(entry[0].Int(), entry[1].Int(), entry[2].Float());
}

/// <summary>"buff:level:seconds".</summary>
public readonly record struct BuffGrant(int BuffId, int Level, float Seconds)
{
    public static BuffGrant Parse(TableCell entry) => new(entry[0].Int(), entry[1].Int(), entry[2].Float());
}

/// <summary>A colour of the minimap, from the columns "colorR", "colorG" and "colorB".</summary>
public readonly record struct MapColor(byte R, byte G, byte B)
{
    public Color ToColor() => Color.FromBytes(R, G, B);

    public static MapColor Parse(TableRow row) => new(Channel(row["colorR"]), Channel(row["colorG"]), Channel(row["colorB"]));

    static byte Channel(TableCell cell) => (byte)Round.TowardZero(cell.Float());
}
