using ThornveilBuffSystem;
using ThornveilPlayerSystem;
using static Thornveil.PlayerFigure;

namespace Thornveil.Network;

/// <summary>The player has swung since the last tick. His arm shows that for one frame, which a tick would mostly miss.</summary>
public struct UntoldSwing : IComponent;

/// <summary>What the copy of a player needs besides his row in a tick: gear, swings, meals, seats and death.</summary>
public sealed class RemotePlayers : RoomSubject
{
    /// <summary>The figures as the rows of this frame have left them, which no view has seen yet.</summary>
    readonly Dictionary<Entity, PlayerSpineComponent> earlier = [];

    /// <summary>On a guest, by slot: the gear that the host has not passed on yet. A line that dies may have lost it.</summary>
    readonly Dictionary<byte, C2H_EquipmentChanged> unconfirmed = [];

    /// <summary>On a guest.</summary>
    public event Action<H2R_EquipmentChanged>? OnRemoteEquipmentChanged;

    protected internal override void Begin()
    {
        Room.Subject<StateTicks>().RemotePlayerShown += Show;
        OnReport<PlayerReport.Equipment>(TellOfGear);
        FromGuest<C2H_EquipmentChanged>((guest, piece) =>
        {
            var change = new H2R_EquipmentChanged(guest.UnitId, piece.Slot, piece.ItemId, piece.Count);
            if (TryDress(change)) Room.SendToRoom(change);
        });
        FromHost<H2R_EquipmentChanged>(change =>
        {
            bool isOwn = change.UnitId == Room.Manager.LocalUnitId;
            if (isOwn && unconfirmed.GetValueOrDefault(change.Slot).ItemId == change.ItemId) unconfirmed.Remove(change.Slot);
            if (TryDress(change)) OnRemoteEquipmentChanged?.Invoke(change);
        });
    }

    protected internal override void OnFrame()
    {
        earlier.Clear();
        var player = Units.GetLocalPlayer();
        if (Entities.GetOrDefault<PlayerSpineComponent>(player).curArmAction == ArmAction.attack)
            Entities.Add<UntoldSwing>(player);
    }

    /// <summary>He has not heard of the gear that was changed while his world was on its way.</summary>
    protected internal override void OnGuestReady(Guest guest)
    {
        foreach (var player in Entities.Query().All<PlayerUnitComponent, UnitIDComponent>())
            foreach (var slot in Enum.GetValues<EquipmentIndex>())
            {
                int itemId = EquipmentSlot.Of(slot.ToItemTag())!.Shown(Entities, player);
                uint playerId = Entities.Get<UnitIDComponent>(player).id;
                Room.SendTo(guest, new H2R_EquipmentChanged(playerId, (byte)slot, itemId, Count: 1));
            }
    }

    protected internal override void OnResync()
    {
        foreach (var piece in unconfirmed.Values) Room.SendToHost(piece);
    }

    protected internal override void OnGuestAway(Guest guest)
    {
        if (!guest.Player.IsNone) Entities.Get<PlayerSpineComponent>(guest.Player).netDigMode = (byte)DigMode.None;
    }

    /// <summary>One who sits or lies does so among the furniture.</summary>
    static float GetInteractionDepthZ(AnimationType pose) => pose switch
    {
        AnimationType.Interaction_Chair => 1,
        AnimationType.Interaction_Sofa => 0.638f,
        AnimationType.Interaction_SingleSofa => 1.5f,
        AnimationType.Interaction_Toilet => 0.914f,
        AnimationType.Interaction_Bed => 1.399f,
        _ => GameLayers.PLAYER_LAYER,
    };

    /// <summary>Other buffs stay in his own game, but the host believes no more health than the copy can hold.</summary>
    static void RaiseMaxima(Entity player, int meal)
    {
        foreach (var (buffId, level, seconds) in ConfigManager.Instance.GetConsumableDataByConsumableId(meal).Buffs)
            if ((BuffId)buffId is BuffId.HPMax or BuffId.MPMax)
                World.GetSystem<BuffCreateSystem>().AddBuffToUnit(player, (uint)buffId, level, seconds);
    }

    /// <summary>A view starts a clip when it sees it begin, and on an uneven line two rows often come in one frame.</summary>
    static void KeepBeginnings(in PlayerSpineComponent unseen, ref PlayerSpineComponent figure)
    {
        figure.preArmAction = unseen.preArmAction;
        if (unseen.curArmAction == ArmAction.attack) figure.curArmAction = ArmAction.attack;
        if (figure.actAnima == AnimationType.None) figure.actAnima = unseen.actAnima;
        if (figure.consumeItemId == 0) figure.consumeItemId = unseen.consumeItemId;
    }

    void Show(Entity player, EntityState state)
    {
        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        int meal = state.Hands.EatPulseItemId;
        figure.consumeItemId = ConfigManager.Instance.ItemDataMap[meal].IsConsumable ? meal : 0;
        if (IsHost && figure.consumeItemId != 0) RaiseMaxima(player, meal);

        if (earlier.TryGetValue(player, out var unseen)) KeepBeginnings(unseen, ref figure);
        if (figure.curArmAction == ArmAction.attack)
        {
            figure.preArmAction = ArmAction.none;
            if (IsHost) Entities.Add<UntoldSwing>(player);
        }
        if (Entities.Get<PlayerInfomationComponent>(player).hp <= 0)
        {
            figure.loopAnima = AnimationType.Die;
            figure.actAnima = AnimationType.None;
            figure.injured = false;
        }
        earlier[player] = figure;

        Entities.Get<Position>(player).Value.Z = GetInteractionDepthZ(figure.loopAnima);
        Entities.Mark<UnitDieComponent>(player, figure.loopAnima == AnimationType.Die);
    }

    void TellOfGear(PlayerReport.Equipment worn)
    {
        if (worn.Slot.ToEquipmentIndex() is not { } slot) return;
        if (IsHost) Room.SendToRoom(new H2R_EquipmentChanged(Room.Manager.LocalUnitId, (byte)slot, worn.ItemId, Count: 1));
        else Room.SendToHost(unconfirmed[(byte)slot] = new((byte)slot, worn.ItemId, Count: 1));
    }

    /// <summary>False for what cannot be worn. A piece goes to its own slot, whichever is named.</summary>
    bool TryDress(H2R_EquipmentChanged change)
    {
        var slot = change.ItemId == 0
            ? (EquipmentIndex)change.Slot
            : ConfigManager.Instance.ItemDataMap[change.ItemId].Tag.ToEquipmentIndex();
        if (slot is not { } place || place > EquipmentIndex.Accessory || (change.ItemId != 0 && change.Count < 1)) return false;

        if (!Units.Units.ContainsKey(change.UnitId))
            Debug.Log($"[NetSync] ApplyRemotePlayerEquipment 未找到 unitId={change.UnitId} slot={change.Slot}");
        Room.WithUnit(change.UnitId, player =>
        {
            if (Entities.Has<PlayerUnitComponent>(player) && Entities.Has<UnLocalUnitComponent>(player))
                World.GetSystem<EquipEventSystem>().Equipment(player, change.ItemId, place.ToItemTag());
        });
        return true;
    }
}
