using Engine.Audio;

namespace ThornveilAudioSystem;

/// <summary>
/// Takes sounds along with their entities, and ends those whose entities are gone, however they went. Walls of fire burn with
/// one sound together: it comes from the nearest, and ends with the last. The system runs at the end of the frame, which also
/// comes while the game is paused: a cast that the pause interrupts is silent at once, and what hangs in the air does not hum on.
/// </summary>
[In<PresentationGroup>]
public sealed class SoundVoFollowEntitySystem : EntitySystem
{
    readonly Dictionary<int, List<Entity>> sources = [];

    public int Count => sources.Count;

    internal void Follow(int sound, Entity entity)
    {
        if (!sources.TryGetValue(sound, out var entities)) sources[sound] = entities = [];
        entities.Add(entity);
    }

    protected override void OnUpdate()
    {
        var audio = AudioManager.Instance;
        bool standsStill = !World.GetSystem<SimulationGroup>().Enabled;
        foreach (var (sound, entities) in sources)
        {
            for (int index = entities.Count - 1; index >= 0; index--)
                if (!Entities.Exists(entities[index])) entities.RemoveAt(index);
            if (entities.Count == 0) audio.Stop(sound);
            if (audio.GetSoundVO(sound) is not { } playing)
            {
                sources.Remove(sound);
                continue;
            }

            playing.SetPaused(standsStill);
            audio.Set3DSoundPosition(sound, NearestPlace(entities));
        }
    }

    /// <summary>Infinity, which leaves the sound where it is, when none of them has a place.</summary>
    Vector2 NearestPlace(List<Entity> entities)
    {
        var nearest = Vector2.PositiveInfinity;
        foreach (var entity in entities)
            if (Entities.TryGet(entity, out Position place)
                && Vector2.Distance(place.XY, Mixer.Listener) < Vector2.Distance(nearest, Mixer.Listener)) nearest = place.XY;
        return nearest;
    }
}
