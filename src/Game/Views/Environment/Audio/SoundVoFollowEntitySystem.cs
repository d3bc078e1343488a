namespace ThornveilAudioSystem;

/// <summary>
/// Takes sounds along with their entities, and ends those whose entity is gone, however it went. It runs at the end of the
/// frame, which comes also while the game is paused: a cast that the pause breaks off is silent at once, and what hangs in the
/// air does not hum on.
/// </summary>
[In<PresentationGroup>]
public sealed class SoundVoFollowEntitySystem : EntitySystem
{
    readonly List<(int Sound, Entity Entity)> followers = [];

    public int Count => followers.Count;

    internal void Follow(int sound, Entity entity) => followers.Add((sound, entity));

    protected override void OnUpdate()
    {
        var audio = AudioManager.Instance;
        bool standsStill = !World.GetSystem<SimulationGroup>().Enabled;
        for (int index = followers.Count - 1; index >= 0; index--)
        {
            var (sound, entity) = followers[index];
            if (!Entities.Exists(entity)) audio.Stop(sound);
            if (audio.GetSoundVO(sound) is not { } playing)
            {
                followers.RemoveAt(index);
                continue;
            }

            playing.SetPaused(standsStill);
            if (Entities.TryGet(entity, out Position place)) audio.Set3DSoundPosition(sound, place.XY);
        }
    }
}
