using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>Each cell has one of several flowers, until an item is planted in their place.</summary>
public sealed class FlowerPotSurfaceController : SurfaceBase
{
    public List<Sprite> FlowerPots = [];
    public Sprite EmptyPot = Sprite.Missing;
    public SceneObject PlantArea = null!;

    public SceneObject? PlantGO { get; private set; }

    public ItemData Item
    {
        get;
        set
        {
            if (field.Id == value.Id) return;
            field = value;
            PlantGO?.DestroyNow();
            PlantGO = value.IsEmpty ? null : Exhibit(ItemTemplates.LoadPlacement(value), PlantArea);
            ShowPot();
        }
    } = Table<ItemData>.None;

    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        Item = Table<ItemData>.None;
        ShowPot();
    }

    void ShowPot() => Body.Get<SpriteRenderer>()!.Sprite = Item.IsEmpty ? FlowerPots[LookOfCell(FlowerPots.Count)] : EmptyPot;
}

public sealed class CobwebSurfaceController : SurfaceBase
{
    public Sprite free = Sprite.Missing, ceiling = Sprite.Missing, upperLeft = Sprite.Missing, lowerLeft = Sprite.Missing;

    public override void FitInto(Cell cell) =>
        Set(cell.Above.IsFullBlock, cell.Below.IsFullBlock, cell.Left.IsFullBlock, cell.Right.IsFullBlock);

    /// <summary>Hangs it between the neighbours that are there; with none above and no corner it is a whole wheel.</summary>
    public void Set(bool top, bool bottom, bool left, bool right)
    {
        bool isInCorner = left || right;
        Body.Get<SpriteRenderer>()!.Sprite = (top, bottom, isInCorner) switch
        {
            (true, _, true) => upperLeft,
            (true, _, false) => ceiling,
            (false, true, true) => lowerLeft,
            _ => free,
        };
        Facing = right && !left ? -1 : 1;
    }
}

/// <summary>Shows the last two digits of the world's day.</summary>
public sealed class CalendarSurfaceController : SurfaceBase
{
    public WorldText number = null!;

    int? shownDay;

    /// <summary>The sheet may be mirrored; the number never is.</summary>
    public override int Facing
    {
        set
        {
            base.Facing = value;
            number.Object.LocalScale = Body.LocalScale;
        }
    }

    protected override void OnUpdate()
    {
        if (World.Default?.FindSystem<WorldTimeSystem>()?.WorldDay is not { } day || day == shownDay) return;
        shownDay = day;
        number.Text = $"{day % 100:00}";
    }
}
