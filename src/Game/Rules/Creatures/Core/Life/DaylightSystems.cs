using ThornveilBuffSystem;

namespace ThornveilCreatureSystem;

/// <summary>A wild undead that the sun has caught, or that a player has hit: only then does it leave anything behind.</summary>
public record struct DaylightUndeadBurnComponent(float remainingTime, float damagePerSecond, byte playerAttacked, byte isBurning)
    : IComponent
{
    public readonly bool OnlyTheSunDidIt => isBurning == 1 && playerAttacked == 0;
}

/// <summary>Sets alight the wild undead that are above the ground by day, even under a roof.</summary>
[In<CreatureGroup>, After<CreatureScene>, Before<CreatureAIGroup>]
public sealed class SurfaceUndeadDaylightTrackerSystem : CreatureSystem
{
    public const float BurnDuration = 3;
    const int BurnLevel = 2;

    protected override void OnUpdate()
    {
        bool isDay = Scene.IsDay;
        foreach (var me in Scene.Acting)
        {
            if (!me.Species.ShunsDaylight || !me.Has<NatureCreatureComponent>() || me.Vitals.hp <= 0) continue;
            me.TryGet(out DaylightUndeadBurnComponent burn);
            if (IsHitByPlayer(me)) burn.playerAttacked = 1;
            if (isDay && burn.isBurning == 0 && IsSurfacePosition(me.Place))
            {
                float damagePerSecond = MathF.Max(1, MathF.Max(me.Vitals.hp, me.Vitals.hpMax) / BurnDuration);
                burn = new(BurnDuration, damagePerSecond, burn.playerAttacked, isBurning: 1);
                World.GetSystem<BuffCreateSystem>().AddBuffToUnit(me.Entity, (uint)BuffId.Burn, BurnLevel, BurnDuration);
            }

            if (burn != default) me.Add(burn);
        }
    }

    bool IsHitByPlayer(Creature me)
    {
        foreach (var hit in Entities.GetList<UnitBeAttackBufferData>(me.Entity))
            if (Entities.Has<PlayerUnitComponent>(hit.attackerEntity)) return true;
        return false;
    }

    static bool IsSurfacePosition(Vector2 place)
    {
        int column = Round.Down(place.X);
        return column >= 0 && column < TileManager.groundHeightArray.Length
            && BiomeManager.GetBiomeType(Round.Down(place.Y), column)
                is not (BiomeType.UnderGround or BiomeType.InSideSnowMountain or BiomeType.Hell);
    }
}

/// <summary>What the sun has lit burns to death within three seconds, wherever it goes.</summary>
[In<CreatureGroup>, After<CreatureControlGroup>, Before<CreatureInfomationSystem>]
public sealed class SurfaceUndeadDaylightBurnSystem : EntitySystem
{
    const float LongestFrame = 0.25f;

    [Gate]
    readonly Query marked = new Query().All<DaylightUndeadBurnComponent, CreatureInfomationComponent>()
        .None<UnLocalUnitComponent, UnitDisappearComponent, UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        float seconds = MathF.Min(Time.Delta, LongestFrame);
        foreach (var creature in marked)
        {
            ref var burn = ref Entities.Get<DaylightUndeadBurnComponent>(creature);
            if (burn.isBurning == 0) continue;
            ref var vitals = ref Entities.Get<CreatureInfomationComponent>(creature);
            burn.remainingTime = MathF.Max(0, burn.remainingTime - seconds);
            vitals.hp = burn.remainingTime > 0 ? MathF.Max(0, vitals.hp - seconds * burn.damagePerSecond) : 0;
        }
    }
}
