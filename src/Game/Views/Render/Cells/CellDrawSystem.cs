using System.Runtime.CompilerServices;
using Engine.Graphics;

namespace ThornveilRenderCameraSystem;

/// <summary>
/// Hands the pieces of all render entities to the cameras, gathered by stratum: a few draw calls for the whole ground.
/// </summary>
[In<PresentationGroup>]
public sealed class CellDrawSystem : EntitySystem
{
    sealed class Gathering(Stratum stratum, int layer) : IDrawable
    {
        public readonly List<CellPiece> Pieces = [];

        public int Layer => layer;
        public DrawStage Stages => Pieces.Count > 0 ? DrawStage.Matter : default;
        public SortKey SortKey => stratum.SortKey;

        public void Draw(Batch batch)
        {
            // The window reaches a few cells beyond the picture; no piece is larger than this.
            const float LargestPiece = 3;
            var seen = batch.View.Grow(LargestPiece);
            batch.Use(stratum.Material);
            foreach (ref readonly var piece in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Pieces))
                if (seen.Contains(piece.Quad.Corner)) batch.Add(piece.Texture, piece.Quad);
        }
    }

    [Gate] readonly Query pictures = new Query().All<CellPictureComponent, CellPiece>();

    /// <summary>For each layer in use, one gathering per stratum.</summary>
    readonly Dictionary<int, Gathering[]> layers = [];

    /// <summary>Compiled fully at once, or the runtime would stop one of the first frames to do that.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void OnUpdate()
    {
        ForgetPieces();
        var plain = GatheringsOf(RenderLayers.Default);
        foreach (var picture in pictures)
        {
            int layer = Entities.Get<CellPictureComponent>(picture).layer;
            var gatherings = layer == RenderLayers.Default ? plain : GatheringsOf(layer);
            foreach (ref var piece in Entities.GetList<CellPiece>(picture)) gatherings[piece.Stratum.Index].Pieces.Add(piece);
        }
    }

    protected override void OnStopRunning()
    {
        foreach (var gathering in layers.Values.SelectMany(all => all)) DrawList.Remove(gathering);
        layers.Clear();
    }

    void ForgetPieces()
    {
        foreach (var gatherings in layers.Values)
            foreach (var gathering in gatherings) gathering.Pieces.Clear();
    }

    Gathering[] GatheringsOf(int layer)
    {
        if (layers.TryGetValue(layer, out var known)) return known;
        var gatherings = layers[layer] = new Gathering[Stratum.All.Count];
        foreach (var stratum in Stratum.All) DrawList.Add(gatherings[stratum.Index] = new Gathering(stratum, layer));
        return gatherings;
    }
}
