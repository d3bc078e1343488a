using Engine.Scene;

namespace Thornveil;

/// <summary>The light that the scene object of a tile gives while it works. It goes out when the object is put away.</summary>
public sealed class TileLightCreateComponentMono : Behaviour
{
    public float twinkleScaleOffset, twinkleIntervalFactor;
    public Vector2 offset;
    public Vector3 color;
    public float strength;

    Entity lightEntity;

    public bool Shines => lightEntity != Entity.None;

    public void SetLight(bool on)
    {
        if (on == Shines || World.Default?.FindSystem<TileLightCreateSystem>() is not { } lights) return;
        if (!on) World.Default.Entities.Destroy(lightEntity);
        lightEntity = on
            ? lights.CreateTileLight(Object.ToWorld(offset), color, strength, twinkleScaleOffset, twinkleIntervalFactor)
            : Entity.None;
    }

    protected override void OnDisable() => SetLight(false);
}
