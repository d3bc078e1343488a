using ThornveilBuffSystem;
using static Thornveil.PlayerFigure.AnimationType;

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
            if (!IsBedTile(Root)) Debug.LogError("TileBedInteractiveEvent ??????");
            return Beds.ElementAtOrDefault(Root.State);
        }
    }

    public static bool IsBedTile(Cell tile) => tile.Type == TileTypeConst.Bed && tile.State < Beds.Length;

    public static bool HasBedHpRegenBuff(EntityManager entities, Entity player) => entities.HasLocalBuff(player, BuffId.HP_Regen);

    /// <summary>For every frame: the bed heals until he gets up or dies, while nothing else does, such as a meal.</summary>
    public static void MaintainLocalBedHpRegen(EntityManager entities)
    {
        if (!TryResolveLocalInteractPlayer(entities, out var player)) return;
        bool heals = !entities.Has<UnitDieComponent>(player)
            && entities.TryGet(player, out InteractivingComponent use)
            && TileManager.Instance.Grid[use.tileEntity] is var tile
            && IsBedTile(tile) && !tile.Has<TileInteractiveEndComponent>();
        if (heals == HasBedHpRegenBuff(entities, player)) return;
        if (heals) ApplyBedHpRegenBuff(player);
        else RemoveBedHpRegenBuff(entities, player);
    }

    protected override void OnUse(Entity player, bool isInUse)
    {
        if (isInUse) QuestTaskProxy.Report(TaskType.Sleep);
        else RemoveBedHpRegenBuff(Root.Grid.Entities, player);
    }

    static void ApplyBedHpRegenBuff(Entity player) => World.Default?.GetSystem<BuffCreateSystem>()
        .AddBuffToUnit(player, BedHpRegenBuffId, BedHpRegenBuffLevel, BuffCreateSystem.Permanent);

    /// <summary>A meal grants the same buff, but for a time: it goes on healing whoever gets up, or sits down to eat.</summary>
    static void RemoveBedHpRegenBuff(EntityManager entities, Entity player)
    {
        int index = entities.IndexOfBuff<BuffComponent_Local>(player, BedHpRegenBuffId);
        bool isMeal = index >= 0 && entities.GetList<BuffComponent_Local>(player)[index].timer != BuffCreateSystem.Permanent;
        if (!isMeal) World.Default?.GetSystem<BuffDestroySystem>().AddBuffToUnit(player, BedHpRegenBuffId);
    }
}
