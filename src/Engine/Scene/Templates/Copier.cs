using System.Collections;

namespace Engine.Scene;

/// <summary>Carries the settings of a tree's behaviours over to its copy.</summary>
sealed class Copier
{
    readonly Dictionary<SceneThing, SceneThing> copies = [];
    readonly List<(Behaviour Original, Behaviour Copy)> behaviours = [];

    public void Pair(SceneThing original, SceneThing copy)
    {
        copies[original] = copy;
        if (original is Behaviour behaviour) behaviours.Add((behaviour, (Behaviour)copy));
    }

    public void CopySettings()
    {
        foreach (var (original, copy) in behaviours)
            foreach (var setting in Setting.Of(original.GetType()))
                if (setting.IsCopied) Copy(setting, original, copy);
        foreach (var (original, copy) in behaviours) copy.OnCopied(original);
    }

    /// <summary>A setting that is right already is left alone, so that its setter may rely on a finished tree.</summary>
    void Copy(Setting setting, Behaviour original, Behaviour copy)
    {
        object? value = CopyOf(setting.Get(original));
        if (!Equals(value, setting.Get(copy))) setting.Set(copy, value);
    }

    /// <summary>Arrays and lists become the copy's own; any other object, such as a picture, is shared.</summary>
    object? CopyOf(object? value)
    {
        if (value is SceneThing thing) return copies.GetValueOrDefault(thing, thing);
        if (value is not IList { IsReadOnly: false } list) return value;

        var copy = list is Array array ? (IList)array.Clone() : (IList)Activator.CreateInstance(list.GetType(), [list])!;
        for (int i = 0; i < copy.Count; i++) copy[i] = CopyOf(copy[i]);
        return copy;
    }
}
