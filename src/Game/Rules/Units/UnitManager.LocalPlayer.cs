using Engine.Physics;
using ThornveilPlayerSystem;

namespace Thornveil;

// The player who sits at this machine.
public sealed partial class UnitManager
{
    const float ThrowSpeed = 5, ThrowAngle = 45;
    static readonly Vector2 ThrowingHand = new(0.8f, 1.5f);

    Entity localPlayer;

    public void InitLocalPlayer()
    {
        ClearLocalPlayerCache();
        if (ShouldDeferLocalPlayerSpawnForOnlineClient())
        {
            Debug.Log("[UnitManager] 联机非房主：延迟创建本地玩家，等待 H2P_ClientID（避免 unitId 与房主冲突）");
            return;
        }

        var spawn = PlayerReviveApplyUtil.ResolveSpawnWorldPosition(CurrentWorld.Instance.GetLocalPlayerSpawnPointWorldPos());
        CreateLocalPlayer(spawn, BuildLocalPlayerModelSpawnInfo());

        var luggage = ItemProxy.Instance.Luggage;
        foreach (var pile in luggage) PlayerDeathTombstoneUtil.LayDown(pile, spawn);
        luggage.Clear();
    }

    /// <summary>Where no character has been chosen, as in the editor's preview, he is a nameless new one.</summary>
    public InfoBlob BuildLocalPlayerModelSpawnInfo()
    {
        if (ecsWorld.FindSystem<PlayerDataSystem>()?.PlayerModel is not { } model)
            return new PlayerBlob(0, ConfigManager.Instance.PlayerData.Hp, ConfigManager.Instance.PlayerData.Mp, default).Write();

        var look = new PlayerAppearanceComponent(model.GenderType, model.HairColorType, model.HairstyleType, model.EyeColorType);
        return new PlayerBlob(model.id, model.HP, model.MP, look)
        {
            Weapon = Worn(model.Weapon),
            Hat = Worn(model.Hat),
            Cloth = Worn(model.Cloth),
            Shoes = Worn(model.Shoes),
            Accessory = Worn(model.Accessory),
        }.Write();

        static PlayerBlob.Worn Worn(ItemModel? piece) => new(piece?.ItemId ?? 0, piece?.ItemCount ?? 0);
    }

    public void ResetForMapEditorPreview(Vector2 spawnPos)
    {
        ClearRegisteredUnits();
        CreateLocalPlayer(spawnPos, BuildLocalPlayerModelSpawnInfo());
    }

    public void ResetForMapEditorEditing() => ClearRegisteredUnits();

    public void ClearLocalPlayerCache() => localPlayer = Entity.None;

    /// <summary>Zero until he is born.</summary>
    public Vector2 LocalPlayerPosition => entityMgr.GetOrDefault<Position>(GetLocalPlayer()).XY;

    public bool IsLocalPlayerDead => entityMgr.Has<UnitDieComponent>(GetLocalPlayer());

    /// <summary>None until he is born.</summary>
    public Entity GetLocalPlayer()
    {
        if (!IsLocalPlayer(localPlayer)) TryGetLocalPlayerEntity(out localPlayer);
        return localPlayer;
    }

    public bool TryGetLocalPlayerEntity(out Entity entity)
    {
        entity = AssignedPlayerId > 0 ? GetEntity(AssignedPlayerId) : FindLocalPlayer();
        if (!IsLocalPlayer(entity)) entity = Entity.None;
        return !entity.IsNone;
    }

    public void LocalPlayerThrowItem(int itemId, int itemCount) => LocalPlayerThrowItem(ItemProxy.CreateItem(itemId, itemCount));

    /// <summary>Tosses a pile forwards out of the local player's hand.</summary>
    public void LocalPlayerThrowItem(ItemModel item)
    {
        var player = GetLocalPlayer();
        if (player.IsNone || item.IsEmpty) return;

        var facing = new Vector2(entityMgr.Get<PlayerSpineComponent>(player).faceLeft ? -1 : 1, 1);
        var hand = entityMgr.Get<Position>(player).XY + ThrowingHand * facing;
        CreateLocalItemWithVelocity(hand, GetDropItemInfo(item), Velocity.Along(ThrowAngle, ThrowSpeed).Linear * facing);
    }

    Entity FindLocalPlayer()
    {
        foreach (var unit in unitEntityDic.Values)
            if (IsLocalPlayer(unit)) return unit;
        return Entity.None;
    }

    bool IsLocalPlayer(Entity entity) =>
        entityMgr.Has<PlayerUnitComponent>(entity) && !entityMgr.Has<UnLocalUnitComponent>(entity);
}
