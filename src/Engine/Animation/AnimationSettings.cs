using Engine.Scene;

namespace Engine.Animation;

/// <summary>Lets templates name rigs, effects and timelines.</summary>
static class AnimationSettings
{
    public static void Register()
    {
        SettingValues.Parse(name => Rigs.Content.Find(name) ?? throw Unknown("rig", name));
        SettingValues.Parse(name => Effects.Content.Find(name) ?? throw Unknown("effect", name));
        SettingValues.Parse(name => Timeline.Find(name) ?? throw Unknown("timeline", name));
    }

    static FormatException Unknown(string kind, string name) => new($"there is no {kind} \"{name}\"");
}
