using Engine.Physics;
using ThornveilBuffSystem;
using ThornveilCreatureSystem;
using static Thornveil.PlayerFigure;

namespace Thornveil;

/// <summary>Where every way of coming back to life ends, alone or in a room; and the teleport that belongs to it.</summary>
public static class PlayerReviveApplyUtil
{
    public static void Apply(EntityManager entities, Entity player, Vector2 spawnPos, float hp, float mp)
    {
        if (!entities.Exists(player)) return;
        ApplyTeleportToSpawn(entities, player, spawnPos, resetTemperature: true);

        entities.GetList<UnitBeAttackBufferData>(player).Clear();
        entities.Remove<UnitDieComponent>(player);
        entities.Remove<ReviveCountdownComponent>(player);
        entities.Remove<UnitDeathTombstoneDone>(player);
        entities.Add<PlayerLastDamageSourceComponent>(player);
        entities.Add(player, entities.Get<PlayerInfomationComponent>(player) with { hp = hp, mp = mp });
        PlayerReviveGraceUtil.Apply(entities, player);
        EndBuffs(entities, player);
    }

    /// <summary>With those of his suit, which the check of his equipment grants again.</summary>
    public static void EndBuffs(EntityManager entities, Entity player)
    {
        World.Default!.GetSystem<BuffClearSystem>().AddBuffClearToUnit(player);
        entities.Add<EquipmentChange>(player);
    }

    /// <summary>The nearest place where a player can stand; the point itself when there is none nearby.</summary>
    public static Vector2 ResolveSpawnWorldPosition(Vector2 spawnPos) =>
        ResurrectionSpot.FixLocalPlayerResurrectionPos(spawnPos);

    public static void ApplyTeleportToSpawn(EntityManager entities, Entity player, Vector2 spawnPos, bool resetTemperature)
    {
        if (!entities.Exists(player)) return;
        ApplyTeleportToResolvedPosition(entities, player, ResolveSpawnWorldPosition(spawnPos), resetTemperature);
    }

    /// <summary>He arrives at rest, dry and on his feet.</summary>
    public static void ApplyTeleportToResolvedPosition(
        EntityManager entities, Entity player, Vector2 position, bool resetTemperature)
    {
        if (entities.TryGet(player, out InteractivingComponent seat) && !entities.Has<UnLocalUnitComponent>(player))
            TileFurnitureInteractiveEvent.Leave(TileManager.Instance.Grid[seat.tileEntity]);

        OnionHook.LetGo(entities, player);
        entities.PlaceUnit(player, position);
        entities.Add<Damping>(player);
        entities.Add<UnitColliderStatusComponent>(player);
        entities.Remove<UnitIgnorePlatform>(player);
        ClearEnvironmentFluidComponents(entities, player);
        if (resetTemperature) ResetTemperatureAtSpawn(entities, player, position);

        ref var figure = ref entities.Get<PlayerSpineComponent>(player);
        figure.loopAnima = AnimationType.Idle;
        figure.actAnima = AnimationType.None;
        figure.injured = false;
    }

    static void ClearEnvironmentFluidComponents(EntityManager entities, Entity player)
    {
        entities.Remove<CanFloatCpt>(player);
        entities.Remove<UnitOnWaterComponent>(player);
        entities.Remove<UnitInWaterComponent>(player);
        entities.Remove<UnitUnderWaterComponent>(player);
        entities.Remove<UnitExitUnderWaterComponent>(player);
        entities.Remove<UnitOnLavaComponent>(player);
        entities.Remove<UnitInLavaComponent>(player);
        entities.Remove<UnitUnderLavaComponent>(player);
        entities.Remove<UnitExitUnderLavaComponent>(player);
    }

    static void ResetTemperatureAtSpawn(EntityManager entities, Entity player, Vector2 position)
    {
        float ambient = TemperatureSystem.GetAmbientTemperatureAt(position) ?? 0;
        entities.Add(player, new TemperatureComponent { temperature = ambient });
        entities.Remove<BuffBurnCpt>(player);
        entities.Remove<BuffFrostCpt>(player);

        // With the record gone, nothing else would ever end them.
        var endings = World.Default!.GetSystem<BuffDestroySystem>();
        endings.AddBuffToUnit(player, (uint)BuffId.Burn);
        endings.AddBuffToUnit(player, (uint)BuffId.Cold);
    }
}
