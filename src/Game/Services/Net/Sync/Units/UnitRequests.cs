namespace Thornveil.Network;

/// <summary>What a guest throws, summons or sets up, the host makes for him. It is announced like the host's own.</summary>
public sealed class UnitRequests : RoomSubject
{
    const float FastestThrow = 30;

    /// <summary>Of one guest. They live until they are slain, and his spells at their best call 40 undead and 10 hawks.</summary>
    const int MaxSummons = 50;

    readonly Query summons = Entities.Query().All<SuitSummonOwner, UnitIDComponent>()
        .None<UnitDestroyComponent, PetrifiedStatueComponent>();

    readonly List<uint> his = [];

    protected internal override void Begin()
    {
        // The id comes from the counter that numbers his bullets too, or the two would collide.
        OnReport<UnitReport.SpawnWanted>(wanted =>
            Room.SendToHost(C2H_EntitySpawn.Of(wanted.Record) with { UnitId = Units.NextUnitId() }));
        FromGuest<C2H_EntitySpawn>((guest, request) =>
        {
            switch (UnitManager.GetUnitType(request.UnitType))
            {
                case UnitType.ITEM: MakePile(guest, request); break;
                case UnitType.CREATURE: MakeCreature(guest, request); break;
                default:
                    Log.WarningOnce($"[NetGameManager] C2H_EntitySpawn：不支持的 unitType={request.UnitType}，已忽略", topic: "unit type");
                    break;
            }
        });
    }

    protected internal override void OnTick()
    {
        foreach (var guest in Room.Guests.Values) DismissSurplus(guest);
    }

    /// <summary>One of the host's own if his is no good: the item has left his bag, and must not be lost over a number.</summary>
    static uint ResolveAuxUnitIdForSpawn(Guest guest, uint wanted) =>
        guest.Owns(wanted) && wanted != guest.UnitId && !Units.Units.ContainsKey(wanted) && !Units.IsUnborn(wanted)
            ? wanted
            : Units.NextUnitId();

    /// <summary>Another version may know more than this one. He gets it back as if he had picked it up.</summary>
    void GiveBack(Guest guest, ItemUnitComponent pile) => Room.Subject<PileClaims>().Hand(guest, Units.NextUnitId(), pile);

    /// <summary>When a new one is too many, the oldest goes. The companions of his suit are the host's affair.</summary>
    void DismissSurplus(Guest guest)
    {
        his.Clear();
        foreach (var summon in summons)
            if (Entities.Get<SuitSummonOwner>(summon) is { buffId: 0 } owner && owner.ownerUnitId == guest.UnitId)
                his.Add(Entities.Get<UnitIDComponent>(summon).id);
        if (his.Count <= MaxSummons) return;

        his.Sort();
        foreach (uint first in his[..^MaxSummons]) UnitLives.End(first);
    }

    void MakePile(Guest guest, C2H_EntitySpawn request)
    {
        // Only death lays a pile down without throwing it, and that one must wait for him.
        bool isPermanent = request.Velocity == 0;
        if (!Sanitizer.TryReadPile(request.Info, out var pile) || isPermanent && !Room.Accounts.TryCountPermanent())
        {
            GiveBack(guest, pile);
            return;
        }

        uint id = Units.Enqueue(new()
        {
            unitId = ResolveAuxUnitIdForSpawn(guest, request.UnitId),
            unitType = UnitType.ITEM,
            unitPos = Sanitizer.NearTheWorld(request.Place),
            info = ItemBlob.Write(pile),
            angle = request.Angle,
            velocity = Math.Clamp(request.Velocity, 0, FastestThrow),
            local = true,
        });
        if (isPermanent) Units.MarkMapEntityPersistent(id);
    }

    void MakeCreature(Guest guest, C2H_EntitySpawn request)
    {
        if (UnitType.CREATURE + request.UnitKind == CreatureIDConst.FORTRESS_GUARDIAN)
        {
            Log.WarningOnce($"[NetGameManager] C2H_EntitySpawn：拒绝越权 Creature creator={request.CreatorUnitId} uid={guest.Uid}",
                topic: $"creature of {guest.Uid}");
            return;
        }

        var stated = CreatureBlob.Read(request.Info);
        bool isKnownKind = ConfigManager.Instance.CreatureDataMap.ContainsKey(UnitType.CREATURE + request.UnitKind);
        if (stated.Statue is var (loopAnima, looksLeft) && !(isKnownKind && Room.Accounts.TryCountPermanent()))
        {
            GiveBack(guest, new(
                ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, 1, request.UnitKind, loopAnima, looksLeft));
            return;
        }

        // Health, nests, stables and saddles are not his to state.
        var info = stated switch
        {
            { Statue: var (pose, faceLeft) } => UnitManager.GetCreatureStatueCreateInfo(pose, faceLeft),
            { IsRising: true } => UnitManager.GetSummonRiseCreatureInfo(),
            _ => default,
        };
        Units.CreateLocalCreatureWithExplicitUnitId(
            ResolveAuxUnitIdForSpawn(guest, request.UnitId), Sanitizer.NearTheWorld(request.Place), info, request.UnitKind,
            guest.Player, CreateType.None, guest.UnitId);
    }
}
