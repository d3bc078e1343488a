namespace ThornveilCreatureSystem;

/// <summary>Tags the creatures that are near enough to some player to matter.</summary>
[In<CreatureGroup>, After<CreatureScene>, Before<CreatureAIGroup>]
public sealed class UnitAiPauseViewSyncSystem : CreatureSystem
{
    /// <summary>On either axis.</summary>
    public const float Reach = 129;

    readonly Query players = new Query().All<PlayerUnitComponent, Position>()
        .None<UnitDisappearComponent, UnitDestroyComponent>();
    readonly List<Vector2> watchers = [];

    protected override void OnUpdate()
    {
        watchers.Clear();
        foreach (var player in players) watchers.Add(Entities.Get<Position>(player).XY);
        if (watchers.Count == 0) return;
        foreach (var me in Scene.Acting)
            if (IsWatched(me.Place) != me.IsSeen) Entities.Mark<UnitInAnyPlayerPauseView>(me.Entity, !me.IsSeen);
    }

    bool IsWatched(Vector2 place)
    {
        foreach (var watcher in watchers)
            if (Vector2.Abs(place - watcher) is { X: <= Reach, Y: <= Reach }) return true;
        return false;
    }
}

/// <summary>Every creature lets its threats fade and picks its target.</summary>
[In<CreatureAIGroup>]
public sealed class CreatureThreatSystem : CreatureSystem
{
    protected override void OnUpdate()
    {
        foreach (var me in Scene.Acting)
            if (!me.IsAsleep) me.Species.Threat.Apply(me);
    }
}

/// <summary>Every creature chooses where to go.</summary>
[In<CreatureAIGroup>, After<CreatureThreatSystem>]
public sealed class CreatureAIAnalyseSystem : CreatureSystem
{
    readonly Query changingTiles = new Query().Any<TileTypeChangeComponent, TileStateChangeComponent>();

    /// <summary>A change was on its way in the last pass, so by now it has been made.</summary>
    bool tileChanged;

    protected override void OnUpdate()
    {
        foreach (var me in Scene.Acting)
            if (me.IsAsleep) me.Velocity = default;
            else if (!me.IsOwned || !CreatureSummonFollowUtil.TryHandleFriendlySummonRoam(me))
                me.Species.Mind.Decide(me, tileChanged);
        tileChanged = !changingTiles.IsEmpty;
    }
}
