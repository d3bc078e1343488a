namespace Vesk.Framework;

// What is heard when a view comes and goes.
public partial class ViewBase
{
    const float MusicFadeSeconds = 2.5f;

    void PlayOpeningSounds()
    {
        PlaySound(attri.openSound);
        SwitchMusic(attri);
    }

    void PlayClosingSounds()
    {
        PlaySound(attri.closeSound);
        if (attri is { isScene: false, music: not null } && Views?.currentScene is { } scene
            && !SoundFacade.Instance.ExclusiveMusicBlocked)
            SwitchMusic(scene.attri);
    }

    static void PlaySound(string? name)
    {
        if (name is not null) SoundFacade.Instance.PlaySound(name);
    }

    /// <summary>If its music is already playing, that goes on: the sound facade sees to it.</summary>
    static void SwitchMusic(ViewAttri view)
    {
        if (view.music is "") SoundFacade.Instance.StopMusic();
        else if (view.music is { } music) SoundFacade.Instance.PlayMusic(music, view.musicLoopInterval, MusicFadeSeconds);
    }
}
