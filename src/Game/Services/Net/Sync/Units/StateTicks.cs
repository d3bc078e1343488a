using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>
/// In every tick a guest tells of his player, once he sees the world, and the host of every unit that a player can see.
/// </summary>
public sealed class StateTicks : RoomSubject
{
    public const float EntityViewHalfWidth = 36, EntityViewHalfHeight = 20;

    /// <summary>
    /// Of a larger crowd only the nearest are told. That many take 500 kB/s, half of what a relay takes from a host.
    /// </summary>
    public const int MaxRows = 1024;

    static readonly Comparison<(float Distance, Entity Unit)> NearestFirst =
        (one, other) => one.Distance.CompareTo(other.Distance);

    readonly Query players = Entities.Query().All<PlayerUnitComponent, UnitInitedComponent>();
    readonly Query units = Entities.Query().All<UnitInitedComponent>().None<BulletUnitComponent>();
    readonly List<Vector2> eyes = [];
    readonly List<(float Distance, Entity Unit)> seen = [];
    readonly List<EntityState> rows = [];

    /// <summary>The local player begins an act in a single frame, which may lie between two ticks.</summary>
    PlayerFigure.AnimationType untoldAct;

    /// <summary>On either side: another game has told of its player, and his figure has taken that over.</summary>
    public event Action<Entity, EntityState>? RemotePlayerShown;

    protected internal override void Begin()
    {
        FromGuest<C2H_PlayerState>((guest, told) => ApplyPlayer(guest, told.State));
        FromHost<H2R_EntityUpdate>(update =>
        {
            foreach (var row in update.Rows) ApplyRow(row);
        });
        OnReport<PlayerReport.Consumed>(bite =>
        {
            if (Units.GetLocalPlayer() is { IsNone: false } player)
                Entities.Get<PlayerSpineComponent>(player).netEatPulseForRelay = bite.ItemId;
        });
    }

    protected internal override void OnFrame()
    {
        var act = Entities.GetOrDefault<PlayerSpineComponent>(Units.GetLocalPlayer()).actAnima;
        if (act != PlayerFigure.AnimationType.None) untoldAct = act;
    }

    protected internal override void OnTick()
    {
        var player = Units.GetLocalPlayer();
        if (!player.IsNone) NoteHands(ref Entities.Get<PlayerSpineComponent>(player));

        if (IsHost) HostBroadcastTick();
        else if (!player.IsNone && !WorldEntryWarmupGate.Active) Room.SendToHost(new C2H_PlayerState(RowOf(Entities, player)));
        untoldAct = PlayerFigure.AnimationType.None;
    }

    /// <summary>So that the local player is described like any other.</summary>
    static void NoteHands(ref PlayerSpineComponent figure)
    {
        var view = Units.GetLocalPlayerView();
        figure.netBackHandAnimation = (byte)(view?.BackHandAnimation ?? default);
        figure.netThrowHoldItemId = view?.HoldingItemData.Id ?? 0;

        var dig = World.GetSystem<DigHandleSystem>().Snapshot;
        figure.netDigMode = (byte)dig.Mode;
        figure.netDigTileI = (short)dig.Cell.I;
        figure.netDigTileJ = (short)dig.Cell.J;
        figure.netDigTileType = dig.Mode switch { DigMode.Tile => dig.Cell.Type, DigMode.Wall => dig.Cell.WallType, _ => 0 };
        figure.netDigTileState = dig.Mode == DigMode.Tile ? dig.Cell.State : default;
        figure.netDigProgress01 = dig.Progress01;
    }

    void HostBroadcastTick()
    {
        if (Room.Guests.Count == 0) return;
        var entities = Entities;
        eyes.Clear();
        foreach (var player in players) eyes.Add(entities.Get<Position>(player).XY);

        seen.Clear();
        foreach (var unit in units)
            if (DistanceOfView(entities.Get<Position>(unit).XY) is { } distance) seen.Add((distance, unit));
        if (seen.Count > MaxRows)
        {
            seen.Sort(NearestFirst);
            seen.RemoveRange(MaxRows, seen.Count - MaxRows);
        }

        rows.Clear();
        foreach (var (_, unit) in seen)
        {
            var row = RowOf(entities, unit);
            if (!entities.Has<ItemUnitComponent>(unit) && IsNews(entities, unit, row.Hp)) row.Flags |= StateFlags.HasHp;
            rows.Add(row);
        }
        if (rows.Count > 0) Room.SendToRoom(new H2R_EntityUpdate(rows));
    }

    EntityState RowOf(EntityManager entities, Entity unit)
    {
        var row = EntityStates.Take(entities, unit);
        if (row.UnitId == Room.Manager.LocalUnitId) row.ActAnima = (byte)untoldAct;
        return row;
    }

    /// <summary>From the nearest player who sees that place; null when none does.</summary>
    float? DistanceOfView(Vector2 place)
    {
        float? least = null;
        foreach (var eye in eyes)
        {
            var way = Vector2.Abs(place - eye);
            bool isSeen = way.X <= EntityViewHalfWidth && way.Y <= EntityViewHalfHeight;
            if (isSeen && !(way.Length() >= least)) least = way.Length();
        }
        return least;
    }

    static bool IsNews(EntityManager entities, Entity unit, float hp)
    {
        if (entities.TryGet(unit, out ToldHp told) && Math.Abs(told.Value - hp) <= EntityStates.MinHpChange) return false;
        entities.Add(unit, new ToldHp(hp));
        return true;
    }

    void ApplyPlayer(Guest guest, EntityState state)
    {
        if (!guest.HasWorld || state.UnitId != guest.UnitId || guest.Player is not { IsNone: false } player) return;

        if (!guest.SeesWorld)
        {
            guest.SeesWorld = true;
            Entities.Remove<ReviveGraceComponent>(player);
        }

        // His potions and his rest heal him without the host's knowing. Harm is the host's alone to deal, and so is a revival.
        ref var life = ref Entities.Get<PlayerInfomationComponent>(player);
        float healing = state.Hp - guest.ReportedHp;
        if (healing > 0 && guest.ReportedHp > 0 && life.hp > 0) life.hp = UnitVitals.Shift(life.hp, healing, life.hpMax);
        guest.ReportedHp = state.Hp;
        Show(player, state);
    }

    void ApplyRow(in EntityState row)
    {
        if (!Units.TryGetEntityByUnitId(row.UnitId, out var unit))
        {
            if (row.Is(StateFlags.HasHp)) SetHpOnceBorn(row.UnitId, row.Hp);
        }
        else if (Entities.Has<UnLocalUnitComponent>(unit) && !UnitLives.IsFlyingToBag(unit)) Show(unit, row);
    }

    /// <summary>All else comes again in the next tick.</summary>
    void SetHpOnceBorn(uint unitId, float hp)
    {
        if (!Units.IsUnborn(unitId)) Debug.Log($"[NetCombat] EntityUpdate 未找到实体，HP 无法落地 unitId={unitId} hp={hp}");
        if (unitId != Room.Manager.LocalUnitId) Room.WithUnit(unitId, unit => EntityStates.SetHp(Entities, unit, hp));
    }

    void Show(Entity unit, in EntityState state)
    {
        EntityStates.Show(Entities, unit, state);
        if (Entities.Has<PlayerUnitComponent>(unit)) RemotePlayerShown?.Invoke(unit, state);
    }

    /// <summary>The hit points that the room last heard of a unit.</summary>
    record struct ToldHp(float Value) : IComponent;
}
