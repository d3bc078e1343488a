using ThornveilBuffSystem;
using static Thornveil.PlayerSurfaceController.AnimationType;

namespace Thornveil;

/// <summary>Whoever lies in a bed heals.</summary>
public sealed class TileBedInteractiveEvent(Cell root) : TileFurnitureInteractiveEvent(root)
{
    const uint BedHpRegenBuffId = (uint)BuffId.HP_Regen;
    const int BedHpRegenBuffLevel = 1;

    /// <summary>By the state of the bed.</summary>
    static readonly Seat[] Beds =
        [new(Interaction_Bed, new(1.335f, 0.688f, 0.399f)), new(Interaction_Bed, new(1.281f, 0.617f, -0.278f))];

    protected override Seat Seat
    {
        get
        {
            if (!IsBedTile(Root)) Log.Error("TileBedInteractiveEvent ??????");
            return Beds.ElementAtOrDefault(Root.State);
        }
    }

    public static bool IsBedTile(Cell tile) => tile.Type == TileTypeConst.Bed && tile.State < Beds.Length;

    public static bool HasBedHpRegenBuff(EntityManager entities, Entity player) =>
        entities.TryGetList<BuffComponent_Local>(player, out var buffs) && buffs.Exists(buff => buff.id == BedHpRegenBuffId);

    /// <summary>For every frame: the healing comes back if something has cleared it, and ends with the sleeper's life.</summary>
    public static void MaintainLocalBedHpRegen(EntityManager entities)
    {
        if (!TryResolveLocalInteractPlayer(entities, out var player)) return;
        bool isDying = entities.Has<UnitDieComponent>(player);
        if (!entities.TryGet(player, out InteractivingComponent use) && !isDying) return;

        bool heals = !isDying && IsBedTile(TileManager.Instance.Grid[use.tileEntity]);
        if (heals != HasBedHpRegenBuff(entities, player)) Heal(player, heals);
    }

    protected override void OnUse(Entity player, bool isInUse)
    {
        Heal(player, isInUse);
        if (isInUse) QuestTaskProxy.Report(TaskType.Sleep);
    }

    static void Heal(Entity player, bool heals)
    {
        if (World.Default is not { } world) return;
        if (heals)
            world.GetSystem<BuffCreateSystem>()
                .AddBuffToUnit(player, BedHpRegenBuffId, BedHpRegenBuffLevel, BuffCreateSystem.Permanent);
        else world.GetSystem<BuffDestroySystem>().AddBuffToUnit(player, BedHpRegenBuffId);
    }
}
