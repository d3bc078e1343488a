using Engine.Animation;
using Engine.Scene;
using Engine.Time;

namespace ThornveilEffectSystem;

/// <summary>
/// Shows the effects that the rules ask for, and knows all that are alive. Their objects are pooled, and when nobody has asked
/// for one for a while, those beyond the reserve go.
/// </summary>
[In<SoundAndEffectGroup>, After<EffectCreateSystem>]
public sealed class EffectPoolSystem : EntitySystem
{
    const float CHECK_TIME = 10;
    const int MinReserved = 16;

    /// <summary>Times are those of the world; an effect that runs until it is told to stop has an infinite stop time.</summary>
    record struct EffectObject(EffectRenderer Renderer, EffectData Row, double StopTime);

    readonly Dictionary<EffectHandle, EffectObject> effectObjectDic = [];
    readonly EffectViews views = new();

    Interval check = new(CHECK_TIME);
    double lastUse;
    int reserved;

    public int LiveCount => effectObjectDic.Count;

    /// <summary>Null once the effect has gone.</summary>
    public EffectRenderer? Find(EffectHandle effect) => effectObjectDic.GetValueOrDefault(effect).Renderer;

    protected override void OnCreate()
    {
        var requests = World.GetSystem<EffectCreateSystem>();
        requests.Requested += CreateEffect;
        requests.MoveRequested += Move;
        requests.StopRequested += effect => Find(effect)?.Stop();
        UnitManager.Clearing += ReleaseAll;
        UnitManager.Registered += Reserve;
        EffectStage.Shared.IsSolid = (column, row) => TileManager.Current?.Grid[row, column].IsFullBlock == true;
        EffectStage.Shared.BehindDepth = GameLayers.FX_BACK_LAYER;
    }

    protected override void OnUpdate()
    {
        foreach (var (handle, effect) in effectObjectDic)
            if (!effect.Renderer.Alive() || TryRelease(handle, effect)) effectObjectDic.Remove(handle);

        bool isIdle = Time.Elapsed - lastUse >= CHECK_TIME;
        if (check.Tick(Time.Delta) && isIdle) views.Trim(reserved);
    }

    protected override void OnDestroy()
    {
        UnitManager.Clearing -= ReleaseAll;
        UnitManager.Registered -= Reserve;
        ReleaseAll();
        views.Trim(kept: 0);
    }

    void CreateEffect(EffectCreateEvent request)
    {
        var row = ConfigManager.Instance.GetEffectDataByEffectId(request.effectId);
        if (Effects.Content.Find(row.PrefabUrl) is not { } effect)
        {
            Log.WarningOnce($"[EffectPoolSystem] There is no effect {request.effectId}.");
            return;
        }

        var renderer = views.Start(row, effect, request);
        float lasts = request.stopTimeOverride > 0 ? request.stopTimeOverride : row.StopTime;
        effectObjectDic[request.Handle] = new(renderer, row, lasts >= 0 ? Time.Elapsed + lasts : double.PositiveInfinity);
        lastUse = Time.Elapsed;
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

        views.Return(effect.Row, effect.Renderer);
        return true;
    }

    /// <summary>Any creature may splash or catch fire at any time.</summary>
    void Reserve()
    {
        reserved = MinReserved + Entities.Store<CreatureUnitComponent>().Count;
        views.ReserveMore(reserved);
        effectObjectDic.EnsureCapacity(LiveCount + reserved);
    }

    void ReleaseAll()
    {
        foreach (var effect in effectObjectDic.Values) views.Return(effect.Row, effect.Renderer);
        effectObjectDic.Clear();
    }
}
