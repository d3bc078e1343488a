using Engine.Animation;
using Engine.Scene;

namespace Thornveil;

/// <summary>Plays one of the timelines that a skin lists for this node.</summary>
public sealed class PlayableDirectorUtil : Behaviour
{
    public Timeline[] assetList = [];

    /// <summary>An index beyond the list plays nothing.</summary>
    public void Play(int index)
    {
        if (assetList.ElementAtOrDefault(index) is { } timeline) Object.GetOrAdd<TimelinePlayer>().Play(timeline);
    }
}
