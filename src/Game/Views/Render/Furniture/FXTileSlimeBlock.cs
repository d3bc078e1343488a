namespace Thornveil;

/// <summary>A block of jelly: each cell has a look of its own, and it wobbles when something bounces off it.</summary>
public sealed class FXTileSlimeBlock : SurfaceController
{
    const int Looks = 9;

    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        Outfit["Slime"] = $"Slime {1 + LookOfCell(Looks)}";
    }

    public override void Bounce(Vector2 direction)
    {
        string side = direction switch
        {
            { Y: > 0 } => "Top",
            { Y: < 0 } => "Bottom",
            { X: > 0 } => "Right",
            _ => "Left",
        };
        PlayThen(LoopTrack, side, "Idle");
    }
}
