using Engine.Scene;

namespace Thornveil;

/// <summary>
/// The view of a unit, or of a tile that a scene object shows. It sits on the template's root; all that is seen hangs on
/// or below the first child, which stands in the middle of the thing's foot.
/// </summary>
public class SurfaceBase : Behaviour, ITileView
{
    int normalLayer;

    public virtual bool Highlighted
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Body.SetLayer(value ? HighlightLayer : NormalLayer);
        }
    }

    /// <summary>Below 0 it looks to the left.</summary>
    public virtual int Facing
    {
        get;
        set
        {
            field = value;
            Body.LocalScale = new(value < 0 ? -1 : 1, 1);
        }
    } = 1;

    public Vector3? Seat => Object.Get<InteractiveController>()?.PlayerSlotList.FirstOrDefault()?.Position;

    protected SceneObject Body => Object.Children[0];

    /// <summary>Its render layer whenever it is not highlighted.</summary>
    protected int NormalLayer
    {
        get => normalLayer;
        set
        {
            normalLayer = value;
            if (!Highlighted) Body.SetLayer(value);
        }
    }

    protected virtual int HighlightLayer => RenderLayers.TileHighLight;

    /// <summary>Called each time the view is put on a tile, fresh or from the pool.</summary>
    public virtual void Init(byte[] info, byte shape)
    {
        Highlighted = false;
        ChangeExtraData(info);
    }

    /// <summary>After <see cref="Init"/>, for a view that goes by the cells around its own.</summary>
    public virtual void FitInto(Cell cell) { }

    public virtual void ChangeExtraData(byte[] info) { }

    public virtual void ChangeShape(byte shape) { }

    public virtual void ChangeSnow(bool isSnowy) { }

    public virtual void ShowInUse(bool isInUse) { }

    /// <summary>Nobody was here to see it begin.</summary>
    public virtual void ShowLongInUse() => ShowInUse(true);

    public virtual void ShowRunning(bool isRunning) { }

    public virtual void ShowWorkDone() { }

    public virtual void Bounce(Vector2 direction) { }

    public virtual bool ShowDigging(bool isDigging) => false;

    /// <summary>A number from 0 to 1 that belongs to the cell, so that a tile looks the same each time it is seen.</summary>
    public static float GetTileRandom(int tI, int tJ)
    {
        int n = tJ + tI * (tJ + 173213) + 87654321;
        n ^= n << 13;
        return ((n * (n * n * 15731 + 789221) + 1376312589) & int.MaxValue) / (float)(1u << 31);
    }

    /// <summary>In [<paramref name="min"/>, <paramref name="max"/>).</summary>
    public static int GetTileRandom(int tI, int tJ, int min, int max) =>
        min + Round.HalfToEven(GetTileRandom(tI, tJ) * ushort.MaxValue + tI + tJ) % (max - min);

    protected override void OnCreate() => normalLayer = Body.Layer;

    /// <summary>One of <paramref name="count"/> looks, chosen by the cell that the view stands on.</summary>
    protected int LookOfCell(int count) =>
        GetTileRandom(Round.TowardZero(Object.Position.Y), Round.TowardZero(Object.Position.X), 0, count);

    /// <summary>A copy of the template as a part of this view: it shares its highlight, even one that is already on.</summary>
    protected SceneObject? Exhibit(SceneObject? template, SceneObject place)
    {
        var exhibit = template?.Instantiate(place);
        Body.SetLayer(Body.Layer);
        return exhibit;
    }
}

/// <summary>Where players sit or lie on a piece of furniture.</summary>
public sealed class InteractiveController : Behaviour
{
    public List<SceneObject> PlayerSlotList = [];
}
