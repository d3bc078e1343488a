using Engine.Animation;

namespace ThornveilCreatureSystem;

public struct CreatureDeathFxSpawnedComponent : IComponent;

/// <summary>
/// Slimes splash and skeletons fall apart, and their bodies are gone at once; birds lose their feathers. A giant's effect is
/// larger in proportion.
/// </summary>
[In<SoundAndEffectGroup>]
public sealed class CreatureDeathFxSystem : EntitySystem
{
    const string Catalog = "CreatureDeathFxCatalog";
    const float SlimePlayRate = 0.65f;

    [Gate]
    readonly Query pending = new Query().All<CreatureInfomationComponent, CreatureSpineComponent>()
        .Any<UnitDieComponent, UnLocalUnitComponent>().None<CreatureDeathFxSpawnedComponent>();

    Dictionary<DeathBurst, string> EffectNames => field ??= ReadCatalog();

    protected override void OnUpdate()
    {
        foreach (var creature in pending.Snapshot())
        {
            if (Entities.Get<CreatureInfomationComponent>(creature).hp > 0) continue;
            Entities.Add<CreatureDeathFxSpawnedComponent>(creature);
            var burst = Bestiary.Find(Entities.UnitIndex(creature))?.Burst ?? DeathBurst.None;
            if (!EffectNames.TryGetValue(burst, out string? name) || Effects.Content.Find(name) is not { } effect) continue;

            bool isSlime = burst is DeathBurst.Slime or DeathBurst.IceSlime or DeathBurst.FireSlime;
            var playing = EffectRenderer.PlayAt(effect, new(Entities.Get<Position>(creature).XY, GameLayers.FX_FRONT_LAYER));
            playing.Object.LocalScale = new(World.GetSystem<CreatureClipClockSystem>().RigOf(creature)?.Scale ?? 1);
            if (isSlime) playing.Speed = SlimePlayRate;
            if (isSlime || burst == DeathBurst.Bones) RemoveBody(creature);
        }
    }

    void RemoveBody(Entity creature)
    {
        Entities.Get<CreatureSpineComponent>(creature).opacity = 0;
        if (Entities.Has<UnitDisappearComponent>(creature)) Entities.Get<UnitDisappearComponent>(creature).disappearTimer = 0;
    }

    static Dictionary<DeathBurst, string> ReadCatalog()
    {
        if (TableFile.Read(Catalog, Parse, mayBeMissing: true) is [var names, ..]) return names;
        Debug.LogError("CreatureDeathFxCatalog 加载失败，怪物死亡碎裂效果无法播放。");
        return [];
    }

    static Dictionary<DeathBurst, string> Parse(TableRow row)
    {
        string slime = row["slimeExplosion"].Text;
        return new()
        {
            [DeathBurst.Slime] = slime,
            [DeathBurst.IceSlime] = row["slimeIceExplosion"] is { IsBlank: false } ice ? ice.Text : slime,
            [DeathBurst.FireSlime] = row["slimeFireExplosion"] is { IsBlank: false } fire ? fire.Text : slime,
            [DeathBurst.Bones] = row["skeletonExplosion"].Text,
            [DeathBurst.HawkFeathers] = row["hawkFeatherExplosion"].Text,
            [DeathBurst.FalconFeathers] = row["falconFeatherExplosion"].Text,
        };
    }
}
