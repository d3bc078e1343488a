namespace ThornveilCreatureSystem;

/// <summary>Finds cells to stand on or to fly to.</summary>
public static class Spots
{
    const int Tries = 5, RowsDown = 5, FloorSearchRows = 20;

    /// <summary>A dry one; null when it finds none.</summary>
    public static Spot? RandomFloor(CreatureScene scene, Spot center, int range)
    {
        for (int attempt = 0; attempt < Tries && Draw(scene, center, range) is (var drawn, var j); attempt++)
            for (int i = drawn; i > drawn - RowsDown; i--)
                if (!scene.IsObstacle(i, j) && scene.IsFloor(i - 1, j) && scene.IsDry(i, j)) return new(i, j);
        return null;
    }

    /// <summary>A free cell; if above the centre, at most the range above the ground. The centre when it finds none.</summary>
    public static Spot RandomOpen(CreatureScene scene, Spot center, int range)
    {
        for (int attempt = 0; attempt < Tries && Draw(scene, center, range) is (var drawn, var j); attempt++)
        {
            int i = drawn;
            while (i > drawn - RowsDown && scene.IsObstacle(i, j)) i--;
            bool isFree = i > drawn - RowsDown;

            int clearance = 0;
            while (clearance < 3 * range && !scene.IsObstacle(i - 1 - clearance, j)) clearance++;

            if (clearance == 0 || i <= center.I)
            {
                if (isFree) return new(clearance == 0 ? i + 1 : i, j);
            }
            else if (clearance < 3 * range) return new(i - Math.Max(0, clearance - range), j);
        }

        return center;
    }

    /// <summary>In the same column, with space for the creature's head; above rather than below.</summary>
    public static Spot NearestFloor(Creature me, Spot start)
    {
        int headroom = (int)me.Box.Height;
        if (CanStandAt(start.I)) return start;
        for (int rows = 0; rows < FloorSearchRows; rows++)
        {
            if (CanStandAt(start.I + rows + 1)) return start with { I = start.I + rows + 1 };
            if (CanStandAt(start.I - rows)) return start with { I = start.I - rows };
        }

        return start;

        bool CanStandAt(int i)
        {
            if (!me.Scene.IsFloor(i - 1, start.J)) return false;
            for (int row = i; row < i + headroom; row++)
                if (me.Scene.IsObstacle(row, start.J)) return false;
            return true;
        }
    }

    /// <summary>Where something dropped from there would land, if it caught the first ledge that it falls past.</summary>
    public static Spot FloorBelow(CreatureScene scene, Spot start)
    {
        var (i, j) = start;
        if (scene.IsObstacle(i, j)) return new(i + 1, j);
        for (; !scene.IsFloor(i - 1, j); i--)
            foreach (int side in (ReadOnlySpan<int>)[j - 1, j + 1])
                if (scene.IsObstacle(i, side) && !scene.IsObstacle(i + 1, side)) return new(i + 1, side);
        return new(i, j);
    }

    /// <summary>Null when all around the centre lies outside the world.</summary>
    static Spot? Draw(CreatureScene scene, Spot center, int range)
    {
        int bottom = Math.Max(center.I - range, 0), top = Math.Min(center.I + range, scene.Grid.Height - 1);
        int left = Math.Max(center.J - range, 0), right = Math.Min(center.J + range, scene.Grid.Width - 1);
        if (bottom > top || left > right) return null;
        return new(scene.Random.NextInt(bottom, top + 1), scene.Random.NextInt(left, right + 1));
    }
}
