using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;

namespace ThornveilPlayerSystem;

/// <summary>Shows where the other players of a room dig. The marks go when one stops or vanishes, and with the room.</summary>
[In<PresentationGroup>]
public sealed class RemoteDigMarksSystem : EntitySystem
{
    [Gate] readonly Query others = new Query().All<PlayerSpineComponent, UnLocalUnitComponent>().None<UnitDestroyComponent>();

    readonly Dictionary<Entity, (DigHandleNetDigSnapshot Dig, SceneObject Ring)> marks = [];

    public int RingCount => marks.Count;

    protected override void OnUpdate()
    {
        foreach (var (player, (shown, _)) in marks)
            if (DigOf(player) is not { } dig || dig.Cell != shown.Cell || dig.Mode != shown.Mode) Clear(player);

        foreach (var player in others)
            if (DigOf(player) is { } dig) Show(player, dig);
    }

    protected override void OnStopRunning()
    {
        foreach (var player in marks.Keys) Clear(player);
    }

    DigHandleNetDigSnapshot? DigOf(Entity player)
    {
        if (!others.Matches(player) || !NetGameManager.IsInOnlineRoom()) return null;
        var figure = Entities.Get<PlayerSpineComponent>(player);
        if (figure is not { netDigMode: > 0, netDigProgress01: > 0 }) return null;
        var cell = TileManager.Instance.Grid[figure.netDigTileI, figure.netDigTileJ];
        return cell.Exists ? new((DigMode)figure.netDigMode, cell, figure.netDigProgress01) : null;
    }

    void Show(Entity player, DigHandleNetDigSnapshot dig)
    {
        if (!marks.TryGetValue(player, out var mark))
        {
            mark.Ring = ResFacade.Instantiate("UI/digProgress")!;
            mark.Ring.Name = $"NetRemoteDigProgress_{Entities.Get<UnitIDComponent>(player).id}";
            mark.Ring.LocalPosition = new(dig.Cell.Center, GameLayers.PREVIEW_LAYER);
            mark.Ring.Active = true;
            if (dig.Mode == DigMode.Tile) TilePlantDigVisualUtil.ApplyDigStart(dig.Cell.I, dig.Cell.J);
        }

        DigMarksSystem.ScatterChips(mark.Dig, dig);
        mark.Ring.GetInChildren<Image>()?.FillAmount = dig.Progress01;
        marks[player] = (dig, mark.Ring);
    }

    void Clear(Entity player)
    {
        marks.Remove(player, out var mark);
        if (mark.Ring.Alive()) mark.Ring.Destroy();
        if (mark.Dig.Mode == DigMode.Tile && TileManager.Current?.Grid == mark.Dig.Cell.Grid)
            TilePlantDigVisualUtil.ApplyDigEnd(mark.Dig.Cell.I, mark.Dig.Cell.J);
    }
}
