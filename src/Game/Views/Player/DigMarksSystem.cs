using System.Diagnostics.CodeAnalysis;
using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace ThornveilPlayerSystem;

/// <summary>Shows and sounds the local player's digging: the cursor, the ring, a plant that shakes, chips that fly.</summary>
[In<PresentationGroup>]
public sealed class DigMarksSystem : EntitySystem
{
    /// <summary>Chips fly this many times in the course of a dig.</summary>
    const int Blows = 4;

    DigHandleNetDigSnapshot shown;
    SceneObject? cursor, ring;
    int digSound;

    internal static void ScatterChips(DigHandleNetDigSnapshot before, DigHandleNetDigSnapshot now)
    {
        bool isStruck = (int)(now.Progress01 * Blows) > (int)(before.Progress01 * Blows);
        if (isStruck && Worked(now) is { } tile) Scatter("Dig", tile);
    }

    protected override void OnCreate() => World.GetSystem<DigHandleSystem>().TileBroken += cell => Scatter("Break", cell);

    protected override void OnUpdate()
    {
        var dig = World.GetSystem<DigHandleSystem>().Snapshot;
        if (dig == shown && !dig.IsRefused) return;

        if (Worked(dig) != Worked(shown))
        {
            if (Worked(shown) is { } left) Stop(left);
            if (Worked(dig) is { } cell) Start(cell);
        }
        ScatterChips(shown, dig);
        if (dig.IsRefused) Complain(dig.Mode);

        shown = dig;
        Put(ref cursor, "UI/digCursor");
        Put(ref ring, "UI/digProgress");
        ring.GetInChildren<Image>()?.FillAmount = dig.Progress01;
    }

    protected override void OnDestroy()
    {
        cursor?.Destroy();
        ring?.Destroy();
    }

    static Cell? Worked(DigHandleNetDigSnapshot dig) => dig is { Mode: DigMode.Tile, IsRefused: false } ? dig.Cell : null;

    void Start(Cell cell)
    {
        TilePlantDigVisualUtil.ApplyDigStart(cell.I, cell.J);
        if (!ConfigSafe.TryGetAudio(cell.Data.DigAudio, out var audio)) return;
        // All takes in turn: one alone, again and again, would sound like a machine.
        string blows = string.Join('^', audio.AudioUrl.Paths);
        digSound = AudioManager.Instance.Play(blows, Sound3DCreateEvent.Of(audio, cell.Corner) with { loops = 0 });
    }

    void Stop(Cell cell)
    {
        TilePlantDigVisualUtil.ApplyDigEnd(cell.I, cell.J);
        AudioManager.Instance.Stop(digSound);
        digSound = 0;
    }

    void Put([NotNull] ref SceneObject? mark, string skin)
    {
        if (!mark.Alive()) mark = ResFacade.Instantiate(skin)!;
        mark.Active = shown.Mode != DigMode.None;
        mark.LocalPosition = new(shown.Cell.Center, GameLayers.PREVIEW_LAYER);
    }

    static void Complain(DigMode mode)
    {
        var player = UnitManager.Instance.GetLocalPlayerSurfaceController();
        if (mode == DigMode.Wall) player?.ShowCantDigWallDialog();
        else player?.ShowCantDigDialog();
    }

    static void Scatter(string effect, Cell cell)
    {
        if (ConfigManager.Instance.MiniMapDataMap.TryGetValue(cell.TileId, out var map))
            EffectRenderer.PlayAt(Effects.Content[effect], new(cell.Center, GameLayers.PREVIEW_LAYER))
                .Playing.Set("Color", map.Color.ToColor());
    }
}
