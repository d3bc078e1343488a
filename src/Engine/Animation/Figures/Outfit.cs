namespace Engine.Animation;

/// <summary>A slot's picture and how it is coloured.</summary>
public record struct SlotLook(string? Picture, Color Tint, float Alpha);

/// <summary>
/// What one figure wears, and what it shows: a clip may show something else, or in another order, while it plays.
/// </summary>
public sealed class Outfit(Rig rig)
{
    readonly SlotLook[] worn = [.. rig.Slots.Select(FirstLook)], shown = [.. rig.Slots.Select(FirstLook)];
    readonly int[] order = [.. Enumerable.Range(0, rig.Slots.Length)];
    SkinPart[] skin = [];
    bool showsWhatIsWorn = true;

    /// <summary>The slots from back to front.</summary>
    public ReadOnlySpan<int> Order => order;

    public ref readonly SlotLook Shown(int slot) => ref shown[slot];

    /// <summary>
    /// The picture worn in a slot; null for none. A slot that the rig lacks wears nothing, whatever it is given.
    /// </summary>
    public string? this[string slot]
    {
        get
        {
            int index = rig.IndexOfSlot(slot);
            return index >= 0 ? worn[index].Picture : null;
        }
        set
        {
            int index = rig.IndexOfSlot(slot);
            if (index >= 0) Change(index).Picture = value;
        }
    }

    public void SetAlpha(string slot, float alpha)
    {
        int index = rig.IndexOfSlot(slot);
        if (index >= 0) Change(index).Alpha = alpha;
    }

    /// <summary>
    /// Takes off the last skin and puts on this one, if the rig has it. Slots that neither names stay as they are.
    /// </summary>
    public void PutOn(string skinName)
    {
        if (!rig.Skins.TryGetValue(skinName, out var next)) return;
        foreach (var part in skin) Wear(new(part.Slot, null, null));
        foreach (var part in next) Wear(part);
        skin = next;
    }

    internal void Follow(ClipClock clock)
    {
        if (!showsWhatIsWorn)
        {
            worn.CopyTo(shown, 0);
            for (int i = 0; i < order.Length; i++) order[i] = i;
            showsWhatIsWorn = true;
        }
        for (int track = 0; track < ClipClock.TrackCount; track++)
            if (clock[track] is { } entry)
                foreach (var keys in entry.Clip.Slots) Show(keys, entry.Time);
    }

    static SlotLook FirstLook(Slot slot) => new(slot.Picture, slot.Tint, slot.Alpha);

    void Wear(SkinPart part)
    {
        int index = rig.IndexOfSlot(part.Slot);
        if (index < 0) return;
        var slot = rig.Slots[index];
        Change(index) = new(AnimationXml.NameOrNone(part.Picture ?? slot.Picture ?? "-"), part.Tint ?? slot.Tint, slot.Alpha);
    }

    ref SlotLook Change(int slot)
    {
        showsWhatIsWorn = false;
        return ref worn[slot];
    }

    void Show(SlotKeys keys, float time)
    {
        showsWhatIsWorn = false;
        ref var look = ref shown[keys.Slot];
        if (keys.Picture is not null) look.Picture = keys.Picture.At(time, look.Picture);
        if (keys.Tint is not null) look.Tint = keys.Tint.At(time, look.Tint);
        if (keys.Alpha is not null) look.Alpha = keys.Alpha.At(time).X;
        int other = keys.Above?.At(time, -1) ?? -1;
        if (other >= 0) MoveAbove(keys.Slot, other);
    }

    void MoveAbove(int slot, int other)
    {
        int from = Array.IndexOf(order, slot), to = Array.IndexOf(order, other);
        if (to < from)
        {
            to++;
            Array.Copy(order, to, order, to + 1, from - to);
        }
        else Array.Copy(order, from + 1, order, from, to - from);
        order[to] = slot;
    }
}
