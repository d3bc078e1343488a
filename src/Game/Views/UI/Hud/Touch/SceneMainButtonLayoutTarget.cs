using Engine.Interface;

namespace Thornveil;

/// <summary>A control of the HUD that the player may move, resize and fade, or that build mode slides aside.</summary>
public sealed class SceneMainButtonLayoutTarget
{
    public const float SmallestScale = 0.5f, LargestScale = 2, MinAlpha = 0.5f;

    /// <summary>By id: where the controls that slide stand in build mode. Most leave the screen, and its tools come in.</summary>
    static readonly Dictionary<string, Vector2> BuildPlaces = new()
    {
        ["bottomLeft/JoyStickL"] = new(-330, -335),
        ["bottomLeft/crafting"] = new(-23.5f, -115),
        ["bottomLeft/digMode"] = new(-385, -115),
        ["bottomLeft/buildMode"] = new(248, 104),
        ["bottomLeft/revoke"] = new(142.4f, 201.5f),
        ["bottomRight/btnJump"] = new(207.9f, -227.6f),
        ["bottomRight/JoyStickAttack"] = new(55.2f, -247.1f),
        ["bottomRight/JoyStickItem"] = new(95.6f, -130),
        ["bottomRight/JoyStickTile"] = new(210.9f, -80.2f),
        ["topRight/interactiveScrollView"] = new(286, 70.5f),
        ["topRight/charactorInfo"] = new(350, 350),
        ["rightCenter/BuildTools"] = new(0, 0),
        ["topCenter/grid"] = new(0, 350),
    };

    /// <summary>The control's present state becomes the default.</summary>
    public SceneMainButtonLayoutTarget(LayoutBox control)
    {
        Control = control;
        Home = control.AnchoredPosition;
        var node = control.Object;
        string id = SceneMainButtonLayoutStore.NormalizeId($"{node.Parent!.Name}/{node.Name}");
        Entry = Default = new(id, scale: node.LocalScale.X, alpha: node.Get<OpacityGroup>()?.Alpha ?? 1);
    }

    public LayoutBox Control { get; }
    public Vector2 Home { get; }
    public SceneMainButtonLayoutEntry Default { get; }
    public SceneMainButtonLayoutEntry Entry { get; private set; }

    /// <summary>How much of the way to its place in build mode it has slid.</summary>
    public float Slide
    {
        get;
        set
        {
            field = value;
            Place();
        }
    }

    public void Apply(SceneMainButtonLayoutEntry entry)
    {
        Entry = entry with
        {
            id = Default.id,
            scale = Math.Clamp(entry.scale, SmallestScale, LargestScale),
            alpha = Math.Clamp(entry.alpha, MinAlpha, 1),
        };
        Preview(Entry, on: Control);
        Place();
    }

    /// <summary>Makes a copy of the control look as the control would with this entry.</summary>
    public void Preview(SceneMainButtonLayoutEntry entry, LayoutBox on)
    {
        on.AnchoredPosition = PlaceOf(entry);
        on.Object.LocalScale = new(entry.scale);
        on.Object.GetOrAdd<OpacityGroup>().Alpha = entry.alpha;
    }

    void Place()
    {
        if (BuildPlaces.TryGetValue(Default.id, out var inBuildMode))
            Control.AnchoredPosition = Vector2.Lerp(PlaceOf(Entry), inBuildMode, Slide);
    }

    Vector2 PlaceOf(SceneMainButtonLayoutEntry entry) => Home + new Vector2(entry.x, entry.y);
}
