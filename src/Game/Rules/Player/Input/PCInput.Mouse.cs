using Engine.Graphics;
using Engine.Input;
using Engine.Time;
using ThornveilFortressGuardianSystem;
using ThornveilPlayerSystem;
using ThornveilTileSystem;

namespace Thornveil;

// The two buttons. A press that begins on the interface never reaches the world, and one that ends on it places nothing.
public sealed partial class PCInput
{
    enum Work { None, Digging, Attacking, Building }

    /// <summary>A held button turns from digging to attacking only after this long without a cell to dig.</summary>
    const float BetweenCellsSeconds = 0.35f;

    /// <summary>So gentle a push of the move stick that he neither runs nor hops onto a step.</summary>
    const float Lean = 0.1f;

    /// <summary>A fall through more rows hurts.</summary>
    const int SafeFall = 6;

    Work work;
    double lastDug;
    bool holdsLeft, holdsItem;

    /// <summary>
    /// This press began by digging, or wanted to. When the tree has fallen, or while it is out of reach, he does not swing at
    /// whatever grazes beside it.
    /// </summary>
    bool wasPressedToDig;

    /// <summary>Its shots reach what he cannot dig.</summary>
    bool HoldsShooter => World.GetSystem<PlayerDataSystem>().Weapon.BulletId > 0;

    void FollowMouse(Entity player)
    {
        if (Camera.Main?.ScreenToWorld(Mouse.Position) is not { } point) return;
        var aim = ItemAim.Towards(Entities.Get<Position>(player).XY, point);
        bool isFree = PointsAtWorld && !Entities.Has<UnitDieComponent>(player);

        if (holdsLeft || holdsItem || GameAction.Dig.WasPressed()) TreatInterfaceAsCancelArea();
        if (GameAction.Dig.WasPressed())
        {
            holdsLeft = isFree;
            wasPressedToDig = false;
            lastDug = double.NegativeInfinity;
        }
        holdsLeft &= GameAction.Dig.IsDown();
        WorkLeftButton(player, point);

        var furniture = isFree && !holdsLeft && !holdsItem ? FurnitureUnder(aim, player) : null;
        World.GetSystem<InteractiveTileSystem>().Select(furniture);
        if (GameAction.Use.WasPressed() && isFree) BeginUse(furniture, point);
        if (holdsItem) WorkItemStick(aim);

        Hub.PointedAt = work is Work.Digging or Work.Attacking || holdsItem ? point : null;
    }

    /// <summary>The hub has been told to let go of everything; what is still held must be pressed anew.</summary>
    void DropMouse()
    {
        work = Work.None;
        holdsLeft = false;
        holdsItem = false;
    }

    /// <summary>What the buttons were about to do does not happen, as it would if they were released.</summary>
    void TakeMouseAway()
    {
        if (work == Work.Building) World.GetSystem<BuildHandleSystem>().CancelPress();
        if (holdsItem) World.GetSystem<ItemHandleSystem>().LetGo();
        Hub.CancelActiveGameplayInput();
        DropMouse();
    }

    void TreatInterfaceAsCancelArea()
    {
        var builder = World.GetSystem<BuildHandleSystem>();
        var user = World.GetSystem<ItemHandleSystem>();
        if (PointsAtWorld)
        {
            builder.OnControlCancelAreaPointExit();
            user.OnControlCancelAreaPointExit();
        }
        else
        {
            builder.OnControlCancelAreaPointEnter();
            user.OnControlCancelAreaPointEnter();
        }
    }

    void WorkLeftButton(Entity player, Vector2 point)
    {
        bool meansFoe = holdsLeft && PointsAtFoe(player, point);
        var digStick = holdsLeft && !meansFoe ? World.GetSystem<DigHandleSystem>().StickFor(point, Hub.DigTileMode) : null;
        if (digStick is not null) lastDug = Clock.UnscaledElapsed;
        if (GameAction.Dig.WasPressed()) wasPressedToDig = digStick is not null || (PointsAtTile(point) && !HoldsShooter);
        if (meansFoe)
        {
            wasPressedToDig = false;
            lastDug = double.NegativeInfinity;
        }
        SwitchTo(WorkOfLeftButton());

        var way = point - StaffWeaponBulletUtil.ShoulderOf(Entities, player);
        switch (work)
        {
            case Work.Digging: Hub.TileJoyStickVector(digStick ?? Hub.TileVector); break;
            case Work.Attacking: Hub.AttackJoyStickVector(way / MathF.Max(1, way.Length())); break;
            case Work.Building: Hub.OnKeepPressInBuildMode(Mouse.Position); break;
        }
    }

    Work WorkOfLeftButton()
    {
        if (!holdsLeft) return Work.None;
        if (Hub.BuildMode) return Work.Building;
        if (Clock.UnscaledElapsed - lastDug < BetweenCellsSeconds) return Work.Digging;
        return wasPressedToDig ? Work.None : Work.Attacking;
    }

    /// <summary>
    /// A shaft is hardly wider than he is, and keys are too coarse to line him up with it. So while he digs downwards and
    /// stands on the rim of the hole that he points into, he edges towards it, as a thumb would make him.
    /// </summary>
    float LeanIntoShaft(Entity player)
    {
        if (work != Work.Digging || !Hub.DigTileMode || Hub.PointedAt is not { } point) return 0;
        var body = Entities.UnitBox(player);
        var hole = TileManager.Instance.Grid.At(point with { Y = body.Bottom - 0.5f });
        bool isOnRim = Entities.Get<UnitColliderStatusComponent>(player).Bottom
            && point.Y < body.Bottom && hole.IsEmpty && body.Left < hole.J + 1 && hole.J < body.Right;

        // Where nothing stops him on the far side, he drifts on over the next column.
        int way = MathF.Sign(hole.Center.X - body.Center.X);
        return isOnRim && IsSafeToDropInto(hole) && IsSafeToDropInto(hole.Offset(0, way)) ? Lean * way : 0;
    }

    /// <summary>There is a floor near enough, and no lava on it. What he digs will not bear him.</summary>
    bool IsSafeToDropInto(Cell hole)
    {
        var dug = World.GetSystem<DigHandleSystem>().Snapshot.Cell;
        for (int rows = 0; rows <= SafeFall && hole.Lava == 0; rows++, hole = hole.Below)
            if (hole.IsFloor && hole != dug) return true;
        return false;
    }

    void SwitchTo(Work next)
    {
        if (next == work) return;
        if (work == Work.Digging) Hub.TileJoyStickVector(Vector2.Zero);
        if (work == Work.Building) Hub.OnEndPressInBuildMode(Mouse.Position);
        if (work == Work.Attacking)
        {
            Hub.AttackJoyStickVector(Vector2.Zero);
            Hub.OnAttackJoyStickUp();
        }

        work = next;
        if (work == Work.Attacking) Hub.OnAttackJoyStickDown();
        if (work == Work.Building)
        {
            // A mouse counts as a long press at once; only a finger might be the start of a pinch.
            Hub.OnBeginPressInBuildMode(Mouse.Position);
            Hub.OnLongPressInBuildMode(Mouse.Position);
        }
    }

    void BeginUse(Cell? furniture, Vector2 point)
    {
        if (World.GetSystem<FortressGuardianSystem>().TryActivateAt(point)) return;
        var bag = ItemProxy.Instance;
        if (furniture is { } tile) TileManager.Instance.UseOrTurn(tile);
        else if (bag.ItemSelectItem is ItemBoundMagicModel || ItemProxy.IsDirectEquipItem(bag.ItemSelectItem))
            bag.ClickInventoryItem(bag.ItemSelectItemIndex);
        else
        {
            holdsItem = true;
            Hub.OnItemJoyStickDown();
        }
    }

    void WorkItemStick(ItemAim aim)
    {
        holdsItem = GameAction.Use.IsDown();
        Hub.ItemJoyStickVector(holdsItem ? aim.Stick : Vector2.Zero);
        if (!holdsItem) Hub.OnItemJoyStickUp();
    }

    /// <summary>What a right click would use. A wall that is to go behind the furniture comes first.</summary>
    Cell? FurnitureUnder(ItemAim aim, Entity player)
    {
        var cell = aim.Cell;
        if (!cell.IsUsable || !aim.IsInReach || Entities.Has<InteractivingComponent>(player)) return null;

        // No room needs a wall behind its door. Fruit and runes are taken by one click, and the next places the wall.
        if (cell.Type is TileTypeConst.Door or TileTypeConst.Tree or TileTypeConst.Rune) return cell.Root;
        return ItemProxy.Instance.ItemSelectItem is { } item && PlayerTileEdits.CanPlace(cell, item.ItemId) ? null : cell.Root;
    }
}
