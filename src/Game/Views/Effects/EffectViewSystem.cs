using Engine.Animation;

namespace ThornveilEffectSystem;

/// <summary>Shows the effects that the rules ask for, and tells all effects which cells are solid.</summary>
[In<SoundAndEffectGroup>]
public sealed class EffectViewSystem : EntitySystem
{
    protected override void OnCreate()
    {
        World.GetSystem<EffectCreateSystem>().Requested += Show;
        EffectStage.Shared.IsSolid = (column, row) => TileManager.Instance?.Grid[row, column].IsFullBlock == true;
        EffectStage.Shared.BehindDepth = GameLayers.FX_BACK_LAYER;
    }

    protected override void OnUpdate() { }

    static void Show(EffectCreateEvent request)
    {
        var row = ConfigManager.Instance.GetEffectDataByEffectId(request.effectId);
        if (Effects.Content.Find(row.PrefabUrl) is not { } effect)
        {
            Log.WarningOnce($"[EffectViewSystem] There is no effect {request.effectId}.");
            return;
        }

        var renderer = EffectRenderer.PlayAt(effect, request.pos with { Z = GameLayers.FX_FRONT_LAYER });
        renderer.Object.LocalRotation = request.angle;
        if (request.followEntity != Entity.None)
        {
            var follower = row.Id == ArrowEffectFollowEntity.EffectId ? new ArrowEffectFollowEntity() : new EffectFollowEntity();
            follower.Entity = request.followEntity;
            follower.rotation = (EffectFollowEntity.Turning)row.Rotation;
            renderer.Object.Add(follower);
        }

        float stopTime = request.stopTimeOverride > 0 ? request.stopTimeOverride : row.StopTime;
        if (stopTime >= 0) Tween.After(stopTime, renderer.Stop).BoundTo(renderer);
    }
}
