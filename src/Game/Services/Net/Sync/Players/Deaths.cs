using ThornveilCreatureSystem;
using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>The host announces each death once, buries what a guest has lost, and says when and where he lives again.</summary>
public sealed class Deaths : RoomSubject
{
    /// <summary>A full bag and all that he wears.</summary>
    const int MaxDrops = 40;

    /// <summary>All hear of it, and read it in their chat.</summary>
    const int WeightOfADeath = 15;

    /// <summary>From where the host sees him. The search for a tombstone's cell reaches ten cells.</summary>
    const float FarthestGrave = 16;

    readonly HashSet<uint> announced = [];

    /// <summary>Until they are seen alive: one death has one grave, however often it is told.</summary>
    readonly HashSet<uint> buried = [];

    /// <summary>On a guest, whose last save still holds what he has lost.</summary>
    bool isLossUnsaved;

    // On a guest, for every player.
    public event Action<H2R_PlayerDeath>? OnPlayerDeath;
    public event Action<H2R_PlayerRevive>? OnPlayerRevive;

    /// <summary>On the host. It may be told of one death several times.</summary>
    public void BroadcastDeathAnnouncement(uint playerId, Vector2 place, PlayerLastDamageSourceComponent blow)
    {
        SetHp(playerId, 0);
        Room.SendToRoom(new H2R_PlayerDeath(playerId, place));
        if (!announced.Add(playerId)) return;

        var chat = Room.Subject<RoomChat>();
        string? rival = chat.NameOfPlayer(blow.attackerUnitId);
        string killer = blow.attackerUnitId == 0 ? "" : rival ?? ConsoleMessageText.ResolveCreatureName(KindOfKiller(blow));
        string story = ConsoleMessageText.FormatDeath(chat.NameOfPlayer(playerId), killer, rival is not null, blow.deathCause);
        chat.BroadcastConsoleMessage(RoomChat.ChatTypeKill, playerId, story);
    }

    protected internal override void Begin()
    {
        OnReport<PlayerReport.Death>(death => BroadcastDeathAnnouncement(death.UnitId, death.Place, death.Blow));
        OnReport<PlayerReport.GuestDeath>(TellOwnDeath);
        OnReport<PlayerReport.Revive>(revival =>
        {
            Debug.Log($"[NetSync] RequestLocalPlayerRevive unitId={revival.UnitId} IsHost={IsHost} "
                + $"spawn=({revival.Place.X:F3},{revival.Place.Y:F3}) tile=({(int)revival.Place.Y},{(int)revival.Place.X})");
            if (IsHost) Publish(new(revival.UnitId, revival.Place, revival.Hp, revival.Mp));
            else Room.SendToHost(new C2H_PlayerRevive(revival.UnitId, revival.Place, revival.Hp, revival.Mp));
        });

        FromGuest<C2H_PlayerDeath>(Bury);
        FromGuest<C2H_PlayerRevive>(Grant);
        FromHost<H2R_PlayerDeath>(death =>
        {
            Debug.Log($"[NetSync] H2R_PlayerDeath unitId={death.UnitId} pos=({death.Place.X:F3},{death.Place.Y:F3}) "
                + $"localResolved={Room.Manager.LocalUnitId}");
            SetHp(death.UnitId, 0);
            OnPlayerDeath?.Invoke(death);
        });
        FromHost<H2R_PlayerRevive>(revival =>
        {
            Debug.Log($"[NetSync] H2R_PlayerRevive unitId={revival.UnitId} pos=({revival.Place.X:F3},{revival.Place.Y:F3}) "
                + $"hp={revival.Hp:F1} localResolved={Room.Manager.LocalUnitId}");
            Room.WithUnit(revival.UnitId, player => Revive(player, revival));
            OnPlayerRevive?.Invoke(revival);
        });
        Room.Subject<StateTicks>().RemotePlayerShown += (_, told) =>
        {
            if (told.Hp > 0 && told.LoopAnima != (byte)PlayerFigure.AnimationType.Die) buried.Remove(told.UnitId);
        };
    }

    /// <summary>Not before the host has it all: a guest whose game ended in between would find it in neither save.</summary>
    protected internal override void OnFrame()
    {
        if (!isLossUnsaved || Room.Subject<Dealings>().WithHost is not { IsSettled: true }) return;
        isLossUnsaved = false;
        World.GetSystem<GameAutomaticSaveSystem>().SaveSoon();
    }

    /// <summary>One who comes back alive has missed the blow that killed him, or was restarted.</summary>
    protected internal override void OnGuestReady(Guest guest)
    {
        if (guest.ReportedHp <= 0 || guest.Player.IsNone) return;
        announced.Remove(guest.UnitId);
        if (Entities.Get<PlayerInfomationComponent>(guest.Player) is { hp: <= 0 } life)
            SetHp(guest.UnitId, Math.Min(guest.ReportedHp, life.hpMax));
    }

    protected internal override void OnGuestLeft(Guest guest)
    {
        announced.Remove(guest.UnitId);
        buried.Remove(guest.UnitId);
    }

    static short KindOfKiller(PlayerLastDamageSourceComponent blow) =>
        Entities.TryGet(Units.GetEntity(blow.attackerUnitId), out UnitKindComponent killer) ? killer.kind : blow.attackerKind;

    /// <summary>The others follow by their own ticks: he rises, and moves, as soon as he has heard of it himself.</summary>
    static void Revive(Entity player, H2R_PlayerRevive revival)
    {
        if (!Entities.TryGet(player, out PlayerInfomationComponent life)) return;
        if (Entities.Has<UnLocalUnitComponent>(player))
        {
            Entities.Add(player, life with { hp = revival.Hp, mp = revival.Mp });
            PlayerReviveGraceUtil.Apply(Entities, player);
            PlayerReviveApplyUtil.EndBuffs(Entities, player);
            OnionHook.LetGo(Entities, player);
        }
        else if (Entities.Has<UnitDieComponent>(player))
            PlayerReviveApplyUtil.Apply(Entities, player, revival.Place, revival.Hp, revival.Mp);
    }

    /// <summary>Of another game's player.</summary>
    void SetHp(uint playerId, float hp)
    {
        if (playerId != Room.Manager.LocalUnitId) Room.WithUnit(playerId, player => EntityStates.SetHp(Entities, player, hp));
    }

    void TellOwnDeath(PlayerReport.GuestDeath death)
    {
        var (unitId, place, blow) = death.Fall;
        Room.SendToHost(new C2H_PlayerDeath(
            unitId, place, blow.attackerUnitId, (byte)blow.deathCause, blow.attackerKind, death.TombI, death.TombJ,
            [.. death.Drops.Select(drop => new StackRow(drop.ItemId, drop.Count))]));
        isLossUnsaved = true;
    }

    /// <summary>A place that cannot be his is not believed, but costs him nothing: the grave is dug where he lies.</summary>
    void Bury(Guest guest, C2H_PlayerDeath death)
    {
        if (!Entities.TryGet(guest.Player, out Position seen))
        {
            Room.Subject<BagSync>().GiveBack(guest, death.DropItems);
            return;
        }

        // He may have died far from where he was last seen, while either line was down or the host's game was not running.
        bool isUnseen = !guest.SeesWorld && Tiles.Grid.At(death.Place).Exists;
        var body = isUnseen || Vector2.Distance(death.Place, seen.XY) <= FarthestGrave ? death.Place : seen.XY;
        if (!buried.Add(guest.UnitId)) return;
        guest.ReportedHp = 0;
        Room.Accounts.CountBirths(WeightOfADeath);
        var blow = new PlayerLastDamageSourceComponent(
            death.AttackerUnitId, death.AttackerKind, (PlayerDeathCause)death.DeathCause);
        BroadcastDeathAnnouncement(guest.UnitId, body, blow);

        bool isTombNear = Vector2.Distance(new(death.TombJ, death.TombI), body) <= FarthestGrave;
        short tombI = isTombNear ? death.TombI : (short)-1;
        var drops = death.DropItems.ToLookup(stack => Sanitizer.IsStack(stack.ItemId, stack.Count));
        (int, int)[] lost = [.. drops[true].Take(MaxDrops).Select(stack => (stack.ItemId, stack.Count))];
        bool hasGrave = Room.Accounts.TryCountPermanent(1 + lost.Length);
        if (hasGrave) PlayerDeathTombstoneUtil.HostApplyReportedDeathTombstone(tombI, death.TombJ, body, lost);
        Room.Subject<BagSync>().GiveBack(guest, hasGrave ? drops[false] : death.DropItems);
    }

    /// <summary>One whose answer was lost has his health here, but says that he has none, and may ask again.</summary>
    void Grant(Guest guest, C2H_PlayerRevive wish)
    {
        if (wish.UnitId != guest.UnitId || !Entities.TryGet(guest.Player, out PlayerInfomationComponent life)) return;
        if (life.hp > 0 && guest.ReportedHp > 0) return;

        var revival = new H2R_PlayerRevive(
            guest.UnitId, PlayerReviveApplyUtil.ResolveSpawnWorldPosition(guest.SpawnPlace),
            Math.Clamp(wish.Hp, 1, life.hpMax), Math.Clamp(wish.Mp, 0, life.mpMax));

        // The channel lets no death be told twice, so the next one is a new one even if his ticks are lost.
        if (Room.Subject<Dealings>().With(guest).IsShared) buried.Remove(guest.UnitId);
        Revive(guest.Player, revival);
        Publish(revival);
        Debug.Log($"[NetSync] Host C2H_PlayerRevive uid={guest.Uid} unitId={guest.UnitId} spawn=({guest.SpawnI},{guest.SpawnJ})");
    }

    void Publish(H2R_PlayerRevive revival)
    {
        announced.Remove(revival.UnitId);
        Room.SendToRoom(revival);
    }
}
