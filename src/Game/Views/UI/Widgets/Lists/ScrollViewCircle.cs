using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// An endless vertical wheel on the scroll rect of its node: a ring of rows, of which each that leaves at one end comes
/// back at the other with a new index. The content's first child is their template.
/// </summary>
public class ScrollViewCircle : Behaviour
{
    /// <summary>Fill the row for this index.</summary>
    public Action<SceneObject, int>? onItemUpdate;

    /// <summary>The rows of the ring.</summary>
    public int itemCount;

    /// <summary>The index and the height of the first row at rest.</summary>
    public int startIndex = -1;
    public float startY;

    public float cellSizeY;

    /// <summary>When it is slower than <see cref="autoFixVelocity"/>, it settles on a whole row at that speed.</summary>
    public bool autoFixPos;
    public float autoFixVelocity = 30;

    /// <summary>The ring, and what each of its rows shows.</summary>
    readonly List<(SceneObject Row, int? Index)> ring = [];
    float shownOffset;

    public int CenterIndex { get; protected set; } = -1;

    public Vector2 ScrollRectSize => Object.Box().Size;

    protected ScrollRect ScrollRect => field ??= Object.Get<ScrollRect>()!;

    /// <summary>How far the content has moved up.</summary>
    protected float Offset
    {
        get => ScrollRect.Content!.AnchoredPosition.Y;
        set => ScrollRect.Content!.SetAnchoredPosY(value);
    }

    protected int RowsScrolled => Round.HalfToEven(Offset / cellSizeY);

    /// <summary>Of the ring's uppermost row.</summary>
    protected virtual int FirstIndex => startIndex + RowsScrolled;

    SceneObject Template => ScrollRect.Content!.Object.Children[0];

    /// <summary>Makes as many rows as <see cref="itemCount"/> says, and puts them at rest.</summary>
    public void Init()
    {
        for (int place = itemCount; place < ring.Count; place++) ring[place].Row.DestroyNow();
        if (ring.Count > itemCount) ring.RemoveRange(itemCount, ring.Count - itemCount);
        while (ring.Count < itemCount) ring.Add((MakeRow(), null));
        Reset();
    }

    /// <summary>Back to rest, with every row filled anew.</summary>
    public virtual void Reset()
    {
        for (int place = 0; place < ring.Count; place++) ring[place] = (ring[place].Row, null);
        StopAt(0);
    }

    public virtual bool IsScroll() => ScrollRect.Velocity.Y != 0;

    /// <summary>Null while no row shows this index.</summary>
    public SceneObject? RowOf(int index)
    {
        foreach (var (row, shown) in ring)
            if (shown == index) return row;
        return null;
    }

    protected int? IndexOf(SceneObject row) => ring.Find(entry => entry.Row == row).Index;

    protected override void OnCreate()
    {
        Template.Active = false;
        ScrollRect.Movement = ScrollMovement.Free;
    }

    protected override void OnLateUpdate()
    {
        if (ring is []) return;
        Settle();
        if (Offset != shownOffset) UpdateItemPos();
    }

    protected virtual SceneObject MakeRow() => Template.Instantiate(Template.Parent);

    protected virtual bool Exists(int index) => true;

    protected virtual void Place(SceneObject row, int index) => row.LocalPosition = new(0, HeightOf(index), 0);

    /// <summary>In the content.</summary>
    protected virtual float HeightOf(int index) => startY - (index - startIndex) * cellSizeY;

    protected virtual void OnScrolled() => CenterIndex = FirstIndex + itemCount / 2;

    /// <summary>A frame's share of the motion that is the wheel's own.</summary>
    protected virtual void Settle()
    {
        if (!autoFixPos || ScrollRect.IsDragging || Math.Abs(ScrollRect.Velocity.Y) > autoFixVelocity) return;
        ScrollRect.Velocity = Vector2.Zero;
        Offset = Scalar.MoveTowards(Offset, RowsScrolled * cellSizeY, autoFixVelocity * Clock.UnscaledDelta);
    }

    protected void StopAt(float offset)
    {
        ScrollRect.Velocity = Vector2.Zero;
        Offset = offset;
        UpdateItemPos();
    }

    void UpdateItemPos()
    {
        shownOffset = Offset;
        for (int index = FirstIndex, end = index + ring.Count; index < end; index++)
        {
            int place = (int)Scalar.Repeat(index, ring.Count);
            var (row, shown) = ring[place];
            ring[place] = (row, Exists(index) ? index : null);
            row.Active = Exists(index);
            if (!row.Active) continue;
            if (shown != index) onItemUpdate?.Invoke(row, index);
            Place(row, index);
        }
        OnScrolled();
    }
}
