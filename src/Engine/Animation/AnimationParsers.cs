using Engine.Scene;

namespace Engine.Animation;

/// <summary>Lets templates name rigs, effects and timelines.</summary>
static class AnimationParsers
{
    public static void Register()
    {
        SettingValues.AddParser(name => Rigs.Content.Find(name) ?? throw Unknown("rig", name));
        SettingValues.AddParser(name => Effects.Content.Find(name) ?? throw Unknown("effect", name));
        SettingValues.AddParser(name => Timeline.Find(name) ?? throw Unknown("timeline", name));
    }

    static FormatException Unknown(string kind, string name) => new($"there is no {kind} \"{name}\"");
}
