using ThornveilPlayerSystem;

namespace Thornveil;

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
