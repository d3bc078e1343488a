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

    readonly Query requests = new Query().All<DamageTextCreateCpt>();
    readonly List<(SceneObject Text, Vector3 Start, float Timer)> flying = [];
    readonly Stack<SceneObject> spare = [];
    readonly TextCache<float> numbers = new(damage => $"-{damage:G7}");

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
        foreach (var text in spare.Concat(flying.Select(number => number.Text))) text.Destroy();
    }

    void Launch(DamageTextCreateCpt request)
    {
        if (!spare.TryPop(out var text) || !text.Alive()) text = Assets.Load<SceneObject>(Template)?.Instantiate();
        if (text is null) return;
        text.Get<Label>()!.Text = numbers[request.damage];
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
            spare.Push(text);
            flying.RemoveAt(index);
            return;
        }
        float share = timer / ANIMA_TIME;
        text.LocalPosition = start + new Vector3(share, MathF.Sin(share * MathF.PI), 0);
        text.LocalScale = new(1 - share);
        flying[index] = (text, start, timer);
    }
}
