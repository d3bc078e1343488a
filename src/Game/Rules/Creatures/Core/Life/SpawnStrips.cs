namespace ThornveilCreatureSystem;

/// <summary>The three columns on either side of a view, in which places for new creatures are looked for.</summary>
readonly struct SpawnStrips(CreatureScene scene, int bottom, int top, int left, int right)
{
    const int StripWidth = ConfigManager.NATURECREATURE_CREATE_DIST_OFFSET;

    /// <summary>Each strip has one chance in so many of being tried at all.</summary>
    const int Odds = 8;

    const int Tries = 5, RowsDown = 5, RowsToTheGround = 20;
    const int OnTheGround = 1, InWater = 2, InLava = 3;

    /// <summary>A free cell, or most often none.</summary>
    public Spot? Draw()
    {
        int side = scene.Random.NextInt(Odds);
        if (side > 1) return null;
        int first = side == 0 ? left - StripWidth : right;
        for (int attempt = 0; attempt < Tries; attempt++)
        {
            int drawn = scene.Random.NextInt(bottom, top), j = scene.Random.NextInt(first, first + StripWidth);
            if (!scene.Grid[drawn, j].Exists) continue;
            for (int i = drawn; i > drawn - RowsDown; i--)
                if (!scene.IsObstacle(i, j)) return new(i, j);
        }

        return null;
    }

    /// <summary>Where the row's creature fits, starting from the drawn cell; null when it does not.</summary>
    public Spot? Place(Spot drawn, NatureCreateData row) => row.SpecialType switch
    {
        InWater => FindLiquid(drawn, row.UnitSpaceSize, LiquidKind.Water),
        InLava => FindLiquid(drawn, row.UnitSpaceSize, LiquidKind.Lava),
        OnTheGround => IfRoomy(GroundBelow(drawn), row.UnitSpaceSize),
        _ => IfRoomy(drawn, row.UnitSpaceSize),
    };

    Spot GroundBelow(Spot drawn)
    {
        for (int i = drawn.I; i > drawn.I - RowsToTheGround; i--)
        {
            bool isOnTheGround = !scene.IsObstacle(i, drawn.J) && scene.IsObstacle(i - 1, drawn.J);
            if (isOnTheGround) return drawn with { I = i };
        }
        return drawn with { I = drawn.I - RowsToTheGround };
    }

    /// <summary>And dry: a pond lies as deep as the caves, whose dwellers would appear in its water.</summary>
    Spot? IfRoomy(Spot anchor, Vector2 size) =>
        size.X > 0 && scene.IsDry(anchor.I, anchor.J) && Room(anchor, -1, size) + Room(anchor, 1, size) >= size.X ? anchor : null;

    /// <summary>How many columns, up to half the width, it can spread to one side without a wall or a low ceiling.</summary>
    int Room(Spot anchor, int side, Vector2 size)
    {
        int columns = 0;
        for (int j = anchor.J; columns < size.X / 2 && !scene.IsObstacle(anchor.I, j + side); j += side, columns++)
            for (int rise = 0; rise < size.Y + 1; rise++)
                if (scene.IsObstacle(anchor.I + rise, j)) return columns;
        return columns;
    }

    /// <summary>From the bottom up. Only bodies one cell wide ever fit.</summary>
    Spot? FindLiquid(Spot drawn, Vector2 size, LiquidKind liquid)
    {
        if (size.X is <= 0 or > 1) return null;
        int first = drawn.J > left ? right : left - StripWidth, i = bottom;
        for (int looked = 0; looked < StripWidth * (top - bottom); looked++)
        {
            int column = looked % (StripWidth + 1);
            var cell = scene.Grid[i, first + column];
            if (cell.Held(liquid) > 0)
            {
                if (cell.Right.Held(liquid) > 0 && IsDeep(cell, size.Y, liquid)) return new(i, cell.J + 1);
                i++;
            }

            if (column == StripWidth) i++;
        }

        return null;
    }

    static bool IsDeep(Cell cell, float height, LiquidKind liquid)
    {
        for (int rise = 1; rise < height + 1; rise++)
            if (cell.Offset(rise, 0).Held(liquid) == 0) return false;
        return true;
    }
}
