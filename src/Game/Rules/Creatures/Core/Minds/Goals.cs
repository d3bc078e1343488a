namespace ThornveilCreatureSystem;

/// <summary>What a <see cref="Mind"/> can choose from. Each sets a goal and asks for a path to it.</summary>
public static class Goals
{
    public const int WanderRange = 10;

    /// <summary>Beyond the range of a hunter: a way between two places outside it may cut through its edge.</summary>
    const float Berth = 3;

    /// <summary>On to a nearby item that it fancies, or to some floor nearby, whenever the last path is walked.</summary>
    public static void Stroll(Creature me)
    {
        if (me.Path.Count > 0) return;
        if ((FanciedItem(me) ?? Spots.RandomFloor(me.Scene, LastStop(me), WanderRange)) is { } goal) me.HeadFor(goal);
    }

    /// <summary>
    /// Its last goal, if it has got there. It may have stopped on the left edge of that cell, and if all went on from the cell
    /// beside it, they would drift to the left.
    /// </summary>
    static Spot LastStop(Creature me)
    {
        const float NearEnough = 2;
        return me.Goal.I == me.Cell.I && MathF.Abs(me.Goal.J - me.Place.X) < NearEnough ? me.Goal : me.Cell;
    }

    /// <summary>The same through the air or the water. Far from all players it forgets its threats.</summary>
    public static void Roam(Creature me)
    {
        if (!me.IsSeen) me.Threats.Clear();
        if (me.Path.Count > 0) return;
        if (RandomOpenAtHome(me) is { } goal) me.HeadFor(goal);
    }

    /// <summary>Attacks prey that is near, and otherwise roams. It comes upon animals, but a player must come to it.</summary>
    public static void HuntOrRoam(Creature me, Entity prey)
    {
        if (!me.IsSeen) Roam(me);
        else if (me.Hunt(prey)) return;
        else if (me.Entities.Has<PlayerUnitComponent>(prey)) RoamOutOfHisWay(me);
        else Roam(me);
    }

    /// <summary>
    /// Only to where it would notice no player, and in a straight line, for a detour might lead it past one. So a player who
    /// stands still sees it about, and is left alone.
    /// </summary>
    static void RoamOutOfHisWay(Creature me)
    {
        if (me.Path.Count > 0 || RandomOpenAtHome(me) is not { } goal) return;
        var place = new Vector2(goal.J + 0.5f, goal.I + 0.5f);
        foreach (var player in me.Scene.Players)
            if (me.PlaceOf(player) is { } his && Vector2.Distance(his, place) <= me.Row.AlarmRange + Berth) return;
        if (CreatureTileRayUtil.HasClearLineOfSight(me.Box.Center, place)) me.HeadFor(goal);
    }

    /// <summary>
    /// A wild one keeps to its land, or the bats of a cave would soon fly about in the sun; and no flyer dives, or one over a
    /// pond would hardly get out of it. Only one that has strayed too far to find the way back may go anywhere.
    /// </summary>
    static Spot? RandomOpenAtHome(Creature me)
    {
        const int Tries = 4;
        var wildlife = me.Has<NatureCreatureComponent>() ? ConfigManager.Instance.NatureCreateDataMap[me.Row.Id] : null;
        bool swims = me.Has<CreatureMoveTypeSwimComponent>();
        Spot goal = default;
        for (int tries = 0; tries < Tries; tries++)
        {
            goal = Spots.RandomOpen(me.Scene, me.Cell, WanderRange);
            if (IsHome(goal)) return goal;
        }

        return IsHome(me.Cell) ? null : goal;

        bool IsHome(Spot cell) => (swims || me.Scene.IsDry(cell.I, cell.J))
            && wildlife?.CanSpawnInBiome((int)me.Scene.HabitatAt(cell.I, cell.J) + 1) != false;
    }

    /// <summary>To the floor nearest to the target's near side.</summary>
    public static void Chase(Creature me) => me.HeadFor(Spots.NearestFloor(me, NearSideOf(me, me.Target)));

    /// <summary>Through the air or the water, to the target itself.</summary>
    public static void Pounce(Creature me) => me.HeadFor(NearSideOf(me, me.Target));

    /// <summary>To the floor or the ledge below the target's near side.</summary>
    public static void ChaseBelow(Creature me) => me.HeadFor(Spots.FloorBelow(me.Scene, NearSideOf(me, me.Target)));

    /// <summary>As far away as it can notice anything, on its own level.</summary>
    public static void Flee(Creature me)
    {
        if (me.TargetPlace is not { } threat) return;
        float away = threat.X < me.Place.X ? me.Row.AlarmRange : -me.Row.AlarmRange;
        me.HeadFor(Spots.NearestFloor(me, new(Round.HalfToEven(me.Place.Y), (int)(me.Place.X + away))));
    }

    /// <summary>The old goal when the unit is gone.</summary>
    public static Spot NearSideOf(Creature me, Entity unit)
    {
        if (me.PlaceOf(unit) is not { } place || me.BoxOf(unit) is not { } box) return me.Goal;
        int row = Round.HalfToEven(place.Y), first = (int)box.Left, last = (int)MathF.Ceiling(box.Right) - 1;
        var (near, far) = place.X < me.Place.X ? (last, first) : (first, last);

        // One who stands on an edge can only be reached from where he stands, not from below his other foot.
        bool overhangs = !me.Scene.IsFloor(row - 1, near) && me.Scene.IsFloor(row - 1, far);
        return new(row, overhangs ? far : near);
    }

    /// <summary>Never twice running: an item that it cannot reach must not keep it from wandering.</summary>
    static Spot? FanciedItem(Creature me)
    {
        if (!me.TryGet(out CreaturePickUpItemComponent wish) || me.DistanceTo(wish.entity) > me.Row.AlarmRange) return null;
        var place = me.PlaceOf(wish.entity)!.Value;
        var spot = new Spot((int)place.Y, Round.HalfToEven(place.X));
        return spot == me.Goal ? null : spot;
    }
}
