using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using Engine.Physics;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>The player in row 10 and column 32, worked with keys and mouse.</summary>
public abstract class PlayerAtTheControls : PlayerInWorld
{
    protected static InputManager Hub => InputManager.Instance!;

    protected Vector2 Feet => Entities.Get<Position>(Player).XY;
    protected ref Vector2 Speed => ref Entities.Get<Velocity>(Player).Linear;
    protected ref PlayerSpineComponent Figure => ref Entities.Get<PlayerSpineComponent>(Player);
    protected ref PlayerInfomationComponent Vitals => ref Entities.Get<PlayerInfomationComponent>(Player);
    protected bool Stands => Entities.Get<UnitColliderStatusComponent>(Player).Bottom;

    protected static void Put(int i, int j, int tileId, int rows = 1, int columns = 1)
    {
        foreach (var cell in Grid.Box(i, j, rows, columns)) Footprint.For(cell, tileId).Write();
    }

    protected static void PointAt(Vector2 point) => InputFeed.MoveMouse(Camera.Main!.WorldToScreen(point));

    protected static void Hold(GameAction action, int frames = 1)
    {
        action.Press();
        Frames(frames);
        action.Release();
        Frames();
    }

    protected static void Click(GameAction button, int i, int j)
    {
        PointAt(Grid[i, j].Center);
        Hold(button);
        Frames(4);
    }

    /// <summary>Selects it; gear is put on.</summary>
    protected static void Take(int itemId, int count = 1)
    {
        Bag.PickItem(itemId, InventoryReceive.ResolveRewardItemCount(itemId, count));
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == itemId));
        Frames(3);
    }

    protected static Entity Spawn(int creatureKind, Vector2 place, InfoBlob info = default)
    {
        uint id = UnitManager.Instance.CreateLocalCreature(place, info, (short)creatureKind);
        Frames(3);
        return UnitManager.Instance.GetEntity(id);
    }
}
