namespace Thornveil;

/// <summary>Furniture that opens and closes.</summary>
public abstract class OpeningSurfaceController : SurfaceController
{
    bool isOpened;

    /// <summary>Setting it shows the state at once, without the movement.</summary>
    public bool IsOpened
    {
        get => isOpened;
        set
        {
            isOpened = value;
            Clips.Play(LoopTrack, value ? "Opened" : "Closed");
        }
    }

    public void Open()
    {
        isOpened = true;
        PlayThen(LoopTrack, "Open", "Opened");
    }

    public void Close()
    {
        isOpened = false;
        PlayThen(LoopTrack, "Close", "Closed");
    }

    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        IsOpened = false;
    }

    protected void Swing(bool open)
    {
        if (open == isOpened) return;
        if (open) Open();
        else Close();
    }
}

public class DoorSurfaceController : OpeningSurfaceController
{
    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        Facing = TileFacingRules.FacingFromShape(shape);
        IsOpened = TileDoorShapeData.IsOpen(shape);
    }

    public override void ChangeShape(byte shape)
    {
        Facing = TileFacingRules.FacingFromShape(shape);
        Swing(TileDoorShapeData.IsOpen(shape));
    }
}

/// <summary>A door that is never mirrored.</summary>
public sealed class TrapdoorSurfaceController : DoorSurfaceController
{
    public override int Facing { get; set; } = 1;
}

/// <summary>Opens for whoever knocks, and stays open.</summary>
public sealed class FortressDoorSurfaceController : OpeningSurfaceController
{
    public override void ShowInUse(bool isInUse)
    {
        if (isInUse) Swing(open: true);
    }
}

public sealed class ChestSurfaceController : OpeningSurfaceController
{
    /// <summary>How full it looks.</summary>
    public int ItemCount
    {
        get;
        set
        {
            field = value;
            Outfit["Content"] = value switch
            {
                < 1 => null,
                <= 5 => "Content 1",
                <= 20 => "Content 2",
                <= 35 => "Content 3",
                _ => "Content 4",
            };
        }
    }

    public override void ShowInUse(bool isInUse) => Swing(isInUse);
}
