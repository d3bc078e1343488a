using ThornveilPlayerSystem;

namespace Thornveil;

/// <summary>The local player swings what he holds. It sits on an entity of its own.</summary>
public record struct WeaponWhooseAudioCreateCpt(Vector2 pos) : IComponent;

/// <summary>One whoosh for all the swings of a frame, before the swing wears the weapon and may break it.</summary>
[In<SoundAndEffectGroup>]
public sealed class WeaponWhooshAudioSystem : EntitySystem
{
    const int DefaultWhoosh = 166;

    [Gate] readonly Query swings = new Query().All<WeaponWhooseAudioCreateCpt>();

    protected override void OnUpdate()
    {
        foreach (var swing in swings) Commands.Destroy(swing);
        if (!Entities.TryGet(UnitManager.Instance.GetLocalPlayer(), out Position player)) return;

        int whoosh = World.GetSystem<PlayerDataSystem>().Weapon.WhooshAudio;
        Sound3DCreateEvent.Post(Entities, whoosh != 0 ? whoosh : DefaultWhoosh, player.XY);
    }
}
