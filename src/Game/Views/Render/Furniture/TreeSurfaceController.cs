using Engine.Graphics;
using Engine.Scene;

namespace Thornveil;

/// <summary>Any plant: it sways, bears fruit, wears snow on the mountain and shakes while it is dug.</summary>
public sealed class TreeSurfaceController : SurfaceController
{
    public enum AnimationType { None, Idle, Shake }

    const string FruitSlot = "Fruit", Fruit = "{key}-fruit", SnowyPlant = "{key}-snow";

    /// <summary>It is seen in the dark, and lights nothing around it.</summary>
    public bool shines;

    public AnimationType LoopAnimation
    {
        get;
        set
        {
            if (field != value && value != AnimationType.None) Clips.Play(LoopTrack, Enum.GetName(value)!);
            field = value;
        }
    } = AnimationType.Idle;

    /// <summary>A plant that has no picture for it looks the same either way; so with snow.</summary>
    [NotCopied]
    public bool hasFruit
    {
        get;
        set
        {
            field = value;
            Outfit[FruitSlot] = value && Renderer.Painter.HasPicture(Fruit) ? Fruit : null;
        }
    }

    [NotCopied]
    public bool hasSnow
    {
        get;
        set
        {
            field = value;
            Outfit.PutOn(value && Renderer.Painter.HasPicture(SnowyPlant) ? "Snow" : "Normal");
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (shines) Renderer.Stages |= DrawStage.Light;
    }

    public override void Init(byte[] info, byte shape)
    {
        LoopAnimation = AnimationType.Idle;
        base.Init(info, shape);

        // Each begins at a moment of its own, or a whole wood would sway in step.
        const int Moments = 16;
        if (Clips.Play(LoopTrack, nameof(AnimationType.Idle)) is { } idle)
            idle.Time = idle.Clip.Length * LookOfCell(Moments) / Moments;
    }

    public override void ChangeExtraData(byte[] info) => hasFruit = new TileFruitData(info).fruitItemId != 0;

    public override void ChangeSnow(bool isSnowy) => hasSnow = isSnowy;

    public override bool ShowDigging(bool isDigging)
    {
        LoopAnimation = isDigging ? AnimationType.Shake : AnimationType.Idle;
        Highlighted = isDigging;
        return true;
    }
}
