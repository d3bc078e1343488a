using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>Lets touches through where a picture is see-through.</summary>
public sealed class AlphaHitTestMinimumThreshold : Behaviour
{
    /// <summary>The one on its own node unless set.</summary>
    public Image? image;
    public float alphaHitTestMinimumThreshold = 0.8f;

    protected override void OnStart() => (image ?? Object.Get<Image>())?.MinAlphaToHit = alphaHitTestMinimumThreshold;
}
