using Engine.Graphics;
using Engine.Resources;

namespace Engine.Animation;

/// <summary>Finds the pictures that a figure shows and draws them, one quad per slot.</summary>
/// <param name="key">What "{key}" stands for in their names. Such a picture keeps its own size.</param>
public sealed class FigurePainter(Figure figure, string key = "")
{
    readonly Rig rig = figure.Rig;
    readonly (string? Picture, Sprite Sprite, Rect Box)[] found = new (string?, Sprite, Rect)[figure.Rig.Slots.Length];
    readonly Dye[] dyes = new Dye[figure.Rig.Slots.Length];
    readonly int[] cutters =
        [.. figure.Rig.Slots.Select(slot => Array.FindIndex(figure.Rig.Slots, other => other.Cuts == slot.Name))];

    public bool HasPicture(string picture) => Assets.Find<Sprite>(PathOf(picture)) is not null;

    /// <summary>Colours the greys of whatever a slot shows.</summary>
    public void SetDye(string slot, Dye dye)
    {
        int index = rig.IndexOfSlot(slot);
        if (index >= 0) dyes[index] = dye;
    }

    /// <param name="space">From units around the figure's feet to those of the sink.</param>
    public void Draw(IQuadSink sink, in Matrix3x2 space, Color color)
    {
        var fromPixels = Matrix3x2.CreateScale(1f / Sprite.PixelsPerUnit) * space;
        foreach (int slot in figure.Outfit.Order)
        {
            ref readonly var look = ref figure.Outfit.Shown(slot);
            if (look.Picture is null || look.Alpha <= 0 || rig.Slots[slot].Cuts is not null) continue;
            if (found[slot].Picture != look.Picture) found[slot] = Find(rig.Slots[slot], look.Picture);
            var (_, sprite, box) = found[slot];

            var quad = new Quad(box, sprite.Part, (look.Tint * color).WithAlpha(look.Alpha * color.A), dyes[slot]);
            int cutter = cutters[slot];
            if (cutter >= 0 && figure.Outfit.Shown(cutter).Picture is not null)
                quad = Cut(quad, box, box.Intersect(rig.Slots[cutter].Box));
            sink.Add(sprite.Texture, quad.Transformed(figure.Skeleton[rig.Slots[slot].Bone] * fromPixels));
        }
    }

    string PathOf(string picture) => rig.PathOf(picture, key);

    (string, Sprite, Rect) Find(Slot slot, string picture)
    {
        var sprite = Sprite.Load(PathOf(picture));
        var box = rig.OwnBoxes.GetValueOrDefault((slot.Name, picture), slot.Box);
        if (picture.Contains(Rig.KeyMark))
            box = new(new(box.Center.X - sprite.Width / 2f, box.Bottom), sprite.Size);
        return (picture, sprite, box);
    }

    static Quad Cut(Quad quad, Rect whole, Rect kept)
    {
        var perPixel = new Vector2(quad.Part.Z, quad.Part.W) / whole.Size;
        var topLeft =
            new Vector2(quad.Part.X, quad.Part.Y) + new Vector2(kept.Left - whole.Left, whole.Top - kept.Top) * perPixel;
        var size = kept.Size * perPixel;
        return new(kept, new(topLeft, size.X, size.Y), quad.Tint, quad.Look);
    }
}
