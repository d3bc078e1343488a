namespace ThornveilPlayerSystem;

/// <summary>Finds room for a statue: it never moves again, so it must not stand in a wall or with its head in the hill.</summary>
static class StatueSpot
{
    /// <summary>A creature's picture is wider than its body, and the ears rise a little above it, however tall it is.</summary>
    const float PictureWidth = 1.2f, Ears = 0.12f;

    /// <summary>The place itself, or else the nearest ground from there towards the player; null when there is no room.</summary>
    public static Vector2? Near(Vector2 place, Vector2 feet, short creatureKind)
    {
        var size = SizeOf(creatureKind);
        if (HasRoom(place, size)) return place;

        int towardsPlayer = feet.X < place.X ? -1 : 1;
        var around = from aside in Enumerable.Range(0, ItemAim.Reach + 1)
                     from up in Enumerable.Range(-ItemAim.Reach, 2 * ItemAim.Reach + 1)
                     orderby aside + Math.Abs(up)
                     select place + new Vector2(aside * towardsPlayer, up);
        foreach (var spot in around)
            if (TileManager.Instance.Grid.At(spot - Vector2.UnitY).IsFloor && HasRoom(spot, size)) return spot;
        return null;
    }

    static Vector2 SizeOf(short creatureKind)
    {
        string template = UnitManager.TemplateName(UnitManager.GetUnitIndex(UnitType.CREATURE, creatureKind));
        var body = UnitManager.Instance.BodyOf(template)?.Size ?? Vector2.One;
        return new(body.X * PictureWidth, body.Y + Ears);
    }

    static bool HasRoom(Vector2 feet, Vector2 size)
    {
        int bottom = Round.Down(feet.Y), top = Round.Down(feet.Y + size.Y);
        int left = Round.Down(feet.X - size.X / 2), right = Round.Down(feet.X + size.X / 2);
        var room = TileManager.Instance.Grid.Box(bottom, left, top - bottom + 1, right - left + 1);
        return !room.Any(cell => cell.IsFullBlock);
    }
}
