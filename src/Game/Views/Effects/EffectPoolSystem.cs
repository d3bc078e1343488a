using Engine.Animation;
using Engine.Scene;

namespace ThornveilEffectSystem;

/// <summary>
/// Shows the effects that the rules ask for, and knows all that are alive. Their objects come out of pools, one for each
/// effect, and a pool that nobody has drawn on for a while is emptied.
/// </summary>
[In<SoundAndEffectGroup>, After<EffectCreateSystem>]
public sealed class EffectPoolSystem : EntitySystem
{
    const float CHECK_TIME = 10;

    /// <summary>Times are those of the world; an effect that runs until it is told to stop has an infinite stop time.</summary>
    record struct EffectObject(EffectRenderer Renderer, EffectData Row, double StopTime);

    readonly Dictionary<EffectHandle, EffectObject> effectObjectDic = [];

    /// <summary>By pool.</summary>
    readonly Dictionary<string, double> effectLastTimeDic = [];

    float checkTimer = CHECK_TIME;

    public int LiveCount => effectObjectDic.Count;

    /// <summary>Null once the effect has gone.</summary>
    public EffectRenderer? Find(EffectHandle effect) => effectObjectDic.GetValueOrDefault(effect).Renderer;

    protected override void OnCreate()
    {
        var requests = World.GetSystem<EffectCreateSystem>();
        requests.Requested += CreateEffect;
        requests.MoveRequested += Move;
        requests.StopRequested += effect => Find(effect)?.Stop();
        UnitManager.Clearing += DestroyAll;
        EffectStage.Shared.IsSolid = (column, row) => TileManager.Current?.Grid[row, column].IsFullBlock == true;
        EffectStage.Shared.BehindDepth = GameLayers.FX_BACK_LAYER;
    }

    protected override void OnUpdate()
    {
        foreach (var (handle, effect) in effectObjectDic)
            if (!effect.Renderer.Alive() || TryRelease(handle, effect)) effectObjectDic.Remove(handle);

        checkTimer -= Time.Delta;
        if (checkTimer > 0) return;
        checkTimer += CHECK_TIME;
        EmptyUnusedPools();
    }

    protected override void OnDestroy()
    {
        UnitManager.Clearing -= DestroyAll;
        DestroyAll();
    }

    void CreateEffect(EffectCreateEvent request)
    {
        var row = ConfigManager.Instance.GetEffectDataByEffectId(request.effectId);
        if (Effects.Content.Find(row.PrefabUrl) is not { } effect)
        {
            Log.WarningOnce($"[EffectPoolSystem] There is no effect {request.effectId}.");
            return;
        }

        var view = PoolCtrl.Instance.Take(row.PrefabUrl) ?? EffectViews.Create(row, effect);
        var renderer = EffectViews.Start(view, row, request);
        float lasts = request.stopTimeOverride > 0 ? request.stopTimeOverride : row.StopTime;
        effectObjectDic[request.Handle] = new(renderer, row, lasts >= 0 ? Time.Elapsed + lasts : double.PositiveInfinity);
        effectLastTimeDic[row.PrefabUrl] = Time.Elapsed;
    }

    void Move(EffectHandle effect, Vector2 place, float angle)
    {
        if (Find(effect) is not { } renderer) return;
        renderer.Object.LocalPosition = new(place, GameLayers.FX_FRONT_LAYER);
        renderer.Object.LocalRotation = angle;
    }

    /// <summary>Stops the effect when its time is up; true when it has gone back to its pool.</summary>
    bool TryRelease(EffectHandle handle, EffectObject effect)
    {
        var playing = effect.Renderer.Playing;
        if (Time.Elapsed >= effect.StopTime) playing.Stop();
        else if (playing.IsStopped) effectObjectDic[handle] = effect with { StopTime = Time.Elapsed };
        if (!playing.IsOver && Time.Elapsed < effect.StopTime + effect.Row.DelayDestroyTime) return false;

        PoolCtrl.Instance.Push(effect.Row.PrefabUrl, effect.Renderer.Object);
        effectLastTimeDic.TryAdd(effect.Row.PrefabUrl, Time.Elapsed);
        return true;
    }

    void EmptyUnusedPools()
    {
        foreach (var (pool, lastUse) in effectLastTimeDic)
        {
            if (Time.Elapsed - lastUse < CHECK_TIME) continue;
            PoolCtrl.Instance.Clear(pool);
            effectLastTimeDic.Remove(pool);
        }
    }

    void DestroyAll()
    {
        foreach (var effect in effectObjectDic.Values)
            if (effect.Renderer.Alive()) effect.Renderer.Object.Destroy();
        effectObjectDic.Clear();
    }
}
