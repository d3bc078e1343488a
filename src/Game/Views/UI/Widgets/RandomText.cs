using System.Collections;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>Has the label of its node say a line of a list, and every few seconds another.</summary>
public sealed class RandomText : Behaviour
{
    /// <summary>The name of a file in "interface/lists".</summary>
    public string list = "";
    public float seconds = 6;

    protected override void OnEnable() => StartRoutine(Recite());

    IEnumerator Recite()
    {
        string[] lines =
            Assets.Load<string>($"{Theme.Folder}lists/{list}")?.Split('\n', StringSplitOptions.RemoveEmptyEntries) ?? [];
        if (lines is [] || Object.Get<Label>() is not { } label) yield break;

        // A stream of its own, so that how long a panel stays open changes nothing in the world.
        var random = new XorShift32(Chance.NextSeed());
        int shown = random.NextInt(lines.Length);
        while (true)
        {
            label.Text = lines[shown];
            yield return Wait.RealSeconds(seconds);
            shown = (shown + random.NextInt(1, lines.Length)) % lines.Length;
        }
    }
}
