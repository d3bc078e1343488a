using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Time;

namespace ThornveilRenderCameraSystem;

/// <summary>Damage numbers hop to the right over one tile and shrink to nothing on the way.</summary>
[In<SoundAndEffectGroup>]
public sealed class DamageTextRenderUpdateSystem : EntitySystem
{
    public const float ANIMA_TIME = 1;

    const string Template = "UI/damageText";
    const int MinReserved = 32;

    /// <summary>A scratch is still no "-0": that is a blow which did nothing.</summary>
    const float MinShown = 0.1f;

    readonly Query requests = new Query().All<DamageTextCreateCpt>();
    readonly List<(SceneObject Text, Vector3 Start, float Timer)> flying = [];
    readonly Pool<SceneObject> spare = new(CreateText);

    protected override void OnCreate() => UnitManager.Registered += Reserve;

    protected override void OnUpdate()
    {
        foreach (var entity in requests)
        {
            Launch(Entities.Get<DamageTextCreateCpt>(entity));
            Commands.Destroy(entity);
        }
        for (int i = flying.Count - 1; i >= 0; i--) Fly(i);
    }

    protected override void OnDestroy()
    {
        UnitManager.Registered -= Reserve;
        foreach (var text in spare.Idle.Concat(flying.Select(number => number.Text))) text.Destroy();
    }

    void Reserve()
    {
        int count = MinReserved + Entities.Store<CreatureUnitComponent>().Count;
        spare.Reserve(count);

        // With some slack, or each death would destroy the number that the next birth makes again.
        spare.Trim(kept: count + MinReserved, static text => text.Destroy());
        flying.EnsureCapacity(count);
    }

    static SceneObject CreateText()
    {
        var text = ResFacade.Instantiate(Template)!;
        text.Active = false;
        return text;
    }

    void Launch(DamageTextCreateCpt request)
    {
        var text = spare.Take();
        while (!text.Alive()) text = spare.Take();
        float shown = request.damage > 0 ? MathF.Max(request.damage, MinShown) : 0;
        text.Get<Label>()!.Write($"-{shown:0.#}");
        text.Active = true;
        flying.Add((text, request.createPos, 0));
    }

    void Fly(int index)
    {
        var (text, start, timer) = flying[index];
        timer += Clock.Delta;
        if (timer >= ANIMA_TIME)
        {
            text.Active = false;
            spare.Return(text);
            flying.RemoveAt(index);
            return;
        }
        float share = timer / ANIMA_TIME;
        text.LocalPosition = start + new Vector3(share, MathF.Sin(share * MathF.PI), 0);
        text.LocalScale = new(1 - share);
        flying[index] = (text, start, timer);
    }
}
