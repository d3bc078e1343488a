namespace Engine.Animation;

/// <summary>A joint. Measures are pixels in the drawing of the figure at rest, x forward and y up; turns are degrees.</summary>
public sealed record Bone(string Name)
{
    public const int None = -1;

    public int Parent { get; init; } = None;

    /// <summary>Measured from the parent's joint.</summary>
    public Vector2 Joint { get; init; }

    /// <summary>The far end, measured from its own joint.</summary>
    public Vector2 Tip { get; init; }

    public float Turn { get; init; }
    public Vector2 Size { get; init; } = Vector2.One;

    /// <summary>Above 0 the bone lags behind on a spring.</summary>
    public float Stiffness { get; init; }

    public float Damping { get; init; }

    /// <summary>Points that can stand on the floor.</summary>
    public Vector2[] Soles { get; init; } = [];
}

/// <summary>A place for one exchangeable picture.</summary>
public sealed record Slot(string Name)
{
    public int Bone { get; init; }

    /// <summary>The frame around the joint that its pictures are fitted into.</summary>
    public Rect Box { get; init; }

    public string? Picture { get; init; }
    public Color Tint { get; init; } = Color.White;
    public float Alpha { get; init; } = 1;

    /// <summary>While this slot shows anything, the one named here is drawn only inside this one's frame.</summary>
    public string? Cuts { get; init; }
}

/// <summary>What a skin changes about one slot.</summary>
public readonly record struct SkinPart(string Slot, string? Picture, Color? Tint);

/// <summary>What a kind of figure is made of, and how it can move. See docs/figures.md.</summary>
public sealed class Rig
{
    internal const string KeyMark = "{key}";

    readonly Dictionary<(string Picture, string Key), string> paths = [];

    public required string Name { get; init; }

    /// <summary>The rig it takes bones, slots and clips from.</summary>
    public required Rig? Family { get; init; }

    /// <summary>The content folder of its pictures.</summary>
    public required string Pictures { get; init; }

    public required float Scale { get; init; }

    /// <summary>Parents before their children.</summary>
    public required Bone[] Bones { get; init; }

    /// <summary>From back to front.</summary>
    public required Slot[] Slots { get; init; }

    public required IReadOnlyDictionary<string, SkinPart[]> Skins { get; init; }

    /// <summary>The few pictures that do not fit the frame of their slot.</summary>
    public required IReadOnlyDictionary<(string Slot, string Picture), Rect> OwnBoxes { get; init; }

    public IReadOnlyDictionary<string, Clip> Clips { get; internal set; } = new Dictionary<string, Clip>();

    /// <summary>The resource path of a picture. A name that begins with a slash is such a path already.</summary>
    public string PathOf(string picture) => picture.StartsWith('/') ? picture[1..] : $"{Pictures}/{picture}";

    /// <summary>The same with the key filled in. It is asked for whenever a figure changes a picture, so it is kept.</summary>
    internal string PathOf(string picture, string key) =>
        paths.GetValueOrDefault((picture, key)) ?? (paths[(picture, key)] = PathOf(picture.Replace(KeyMark, key)));

    /// <summary>-1 when there is none.</summary>
    public int IndexOfBone(string name)
    {
        for (int i = 0; i < Bones.Length; i++)
            if (Bones[i].Name == name) return i;
        return Bone.None;
    }

    /// <summary>-1 when there is none.</summary>
    public int IndexOfSlot(string name)
    {
        for (int i = 0; i < Slots.Length; i++)
            if (Slots[i].Name == name) return i;
        return -1;
    }
}
