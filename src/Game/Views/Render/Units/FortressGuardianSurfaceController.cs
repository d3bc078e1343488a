using Engine.Animation;
using Engine.Scene;

namespace Thornveil;

/// <summary>The guardian's clips make its noise and raise its dust, so that every peer has both without being told.</summary>
public sealed class FortressGuardianSurfaceController : CreatureSurfaceController
{
    const int TrampleFx = 1, ComboFx = 3, SnatchFx = 4;

    static readonly IReadOnlyDictionary<string, int> AudioIds = new Dictionary<string, int>
    {
        ["Fortress Guardian Attack Heavy"] = 82,
        ["Fortress Guardian Attack Hit"] = 83,
        ["Fortress Guardian Attack Light"] = 84,
        ["Fortress Guardian Attack Medium"] = 85,
        ["Fortress Guardian Footstep"] = 86,
        ["Fortress Guardian Idle"] = 87,
        ["Fortress Guardian Movement"] = 88,
        ["Fortress Guardian Whoosh Heavy"] = 89,
        ["Fortress Guardian Whoosh Light"] = 90,
    };

    readonly List<SceneObject> liveFx = [];

    /// <summary>It fills so much of the screen that quick blows would otherwise turn it into a strobe light.</summary>
    protected override float FlashShare => 0.25f;

    protected override void OnCreate()
    {
        base.OnCreate();
        Clips.Completed += OnAnimationComplete;
    }

    protected override void OnDisable()
    {
        foreach (var effect in liveFx) effect.Destroy();
        liveFx.Clear();
    }

    protected override void OnAnimationEvent(ClipEvent passed)
    {
        base.OnAnimationEvent(passed);
        if (passed.Name == "Fx") PlayFx(passed.Number);
        if (passed.Name == "Audio" && AudioIds.TryGetValue(passed.Text, out int audioId) && World.Default is { } world)
            Sound3DCreateEvent.Post(world.Entities, audioId, new(Object.Position.X, Object.Position.Y));
    }

    void OnAnimationComplete(PlayingClip entry)
    {
        if (entry.Clip.Name == "Die") Clips.Play(LoopTrack, "Dying");
    }

    void PlayFx(int fxIndex)
    {
        var (name, ahead, up) = fxIndex switch
        {
            TrampleFx => ("Guardian_Trample", 2.8f, 0),
            ComboFx => ("Guardian_Sweep", 10, 0),
            SnatchFx => ("Guardian_Snatch", 5, 16),
            _ => ("Guardian_Blow", 8, 0),
        };
        var effect = EffectRenderer.PlayAt(Effects.Content[name], Object.Position + new Vector3(Facing * ahead, up, 0)).Object;
        effect.Layer = RenderLayers.Creature;
        effect.LocalScale = new(Facing, 1);
        liveFx.RemoveAll(earlier => !earlier.Alive());
        liveFx.Add(effect);
    }
}
