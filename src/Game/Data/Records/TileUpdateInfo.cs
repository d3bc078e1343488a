namespace Thornveil;

public enum TileUpdateType : short
{
    None,

    /// <summary>"1:tile id": becomes that tile.</summary>
    Grow,

    /// <summary>"2:creature id:most alive:number released at once".</summary>
    Nest,

    /// <summary>"3:count:item id".</summary>
    Fruit,

    /// <summary>"4:number": the tile is looked after by a system of its own.</summary>
    External,
}

/// <summary>What a tile does when its interval is over, and the arguments that <see cref="TileUpdateType"/> lists.</summary>
public readonly record struct TileUpdateInfo(TileUpdateType Type, int First = 0, int Second = 0, int Third = 0)
{
    public static TileUpdateInfo Parse(TableCell cell)
    {
        var type = (TileUpdateType)cell[0].Short();
        return type switch
        {
            TileUpdateType.Grow or TileUpdateType.External => new(type, cell[1].Int()),
            TileUpdateType.Fruit => new(type, cell[1].Int(), cell[2].Int()),
            TileUpdateType.Nest => new(type, cell[1].Int(), cell[2].Int(), cell[3].Int()),
            _ => new(type),
        };
    }
}
