namespace Engine.Physics;

/// <summary>Which of the 32 layers notice each other. At first none do.</summary>
public sealed class LayerTable
{
    public const int Count = 32;

    readonly uint[] partners = new uint[Count];

    public void Allow(int layer, params ReadOnlySpan<int> others)
    {
        foreach (int other in others)
        {
            partners[layer] |= 1u << other;
            partners[other] |= 1u << layer;
        }
    }

    /// <summary>A bit for each layer that it meets.</summary>
    public uint PartnersOf(int layer) => partners[layer];

    public bool MeetsAny(int layer) => partners[layer] != 0;
}
