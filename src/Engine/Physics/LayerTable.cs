namespace Engine.Physics;

/// <summary>Which of the 32 layers notice each other. At first none do.</summary>
public sealed class LayerTable
{
    readonly uint[] partners = new uint[32];

    public void Allow(int layer, params ReadOnlySpan<int> others)
    {
        foreach (int other in others)
        {
            partners[layer] |= 1u << other;
            partners[other] |= 1u << layer;
        }
    }

    public bool Meet(int layer, int other) => (partners[layer] & 1u << other) != 0;

    public bool MeetsAny(int layer) => partners[layer] != 0;
}
