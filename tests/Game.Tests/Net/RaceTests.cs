using Thornveil.Network;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A change takes the host some frames, and a second guest's wish may fall into any of them.</summary>
public class RaceTests : RoomFixture
{
    const int Mud = 10000, Brick = 110000, Wall = 20020000, EmptyBucket = 40000002, FullBucket = 40000003, Apple = 70000000;
    const int LongestGap = 4;
    const short Row = 480;

    readonly MessageCodec codec = new();

    public RaceTests()
    {
        BecomeHost();
        Admit("ann");
        Admit("bob");
    }

    [Fact]
    public void WhatTwoGuestsWantAtOnceGoesToOne()
    {
        short wallType = ConfigManager.GetWallTypeById(Wall);
        short brickType = ConfigManager.GetTileTypeById(Brick);
        (string Name, Func<Cell, byte[]> Prepare, Func<int> Outcome)[] races =
        [
            ("dig a block", cell =>
            {
                cell.Write(brickType, 0);
                return Bytes(new C2H_TileChanged(IsPlace: false, Row, (short)cell.J, brickType, 0));
            }, () => Lying(Brick)),
            ("dig earth that is just growing turf", cell =>
            {
                cell.Write(TileTypeConst.Mud, TurfGrowthRules.StateNormal);
                cell.RequestPlacement(new(Mud + TurfGrowthRules.StateTurf, force: true));
                return Bytes(new C2H_TileChanged(IsPlace: false, Row, (short)cell.J, TileTypeConst.Mud, 0));
            }, () => Lying(Mud)),
            ("dig a wall", cell =>
            {
                cell.WriteWall(wallType);
                return Bytes(new C2H_WallChanged(IsPlace: false, Row, (short)cell.J, wallType));
            }, () => Lying(Wall)),
            ("place a block", cell => Bytes(new C2H_TileChanged(IsPlace: true, Row, (short)cell.J, brickType, 0, Brick, 1)),
                () => Heard<H2P_PlaceRejectedRefund>().Count),
            ("place a wall", cell => Bytes(new C2H_WallChanged(IsPlace: true, Row, (short)cell.J, wallType, Wall)),
                () => Heard<H2P_PlaceRejectedRefund>().Count),
            ("scoop", cell =>
            {
                cell.WriteLiquids(byte.MaxValue, 0);
                return Bytes(new C2H_TileChanged(IsPlace: true, Row, (short)cell.J, 0, 0, EmptyBucket, 1));
            }, () => Heard<H2P_PickItem>().Count(given => given.Rows[0].ItemId == FullBucket)),
            ("pick fruit", cell =>
            {
                Put(cell, tileId: 30002, new TileFruitData { fruitItemId = Apple, fruitItemCount = 1 }.InCode());
                return Bytes(new C2H_TileInfoChange(Row, (short)cell.J, cell.Type, new TileFruitData().InCode()));
            }, () => Lying(Apple)),
            ("empty a frame", cell =>
            {
                Put(cell, tileId: 220001, new TileSingleContainerEventData { itemId = Apple, itemNum = 1 }.InCode());
                return Bytes(new C2H_TileInfoChange(Row, (short)cell.J, cell.Type, new TileSingleContainerEventData().InCode()));
            }, () => Lying(Apple)),
            ("break a statue", cell =>
            {
                uint statue = Units.CreateLocalCreature(cell.Center, UnitManager.GetCreatureStatueCreateInfo(0, false), kind: 3);
                Frames(3);
                return Bytes(new C2H_EntityDespawn([statue]));
            }, () => Lying(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID)),
        ];

        List<string> wrong = [];
        foreach (var (name, prepare, outcome) in races)
            for (int gap = 0; gap <= LongestGap; gap++)
            {
                Race(prepare(Hollow()), gap);
                if (outcome() != 1) wrong.Add($"{name}, {gap} frames apart: {outcome()}");
            }
        Assert.True(wrong is [], string.Join('\n', wrong));
    }

    byte[] Bytes<T>(T wish) where T : struct, ILayout<T> => codec.Write(wish).ToArray();

    /// <summary>A bare cell with rock below and beside it.</summary>
    Cell Hollow()
    {
        var cell = Grid[Row, 50];
        foreach (var near in Grid.Box(Row, cell.J - 5, 12, 11))
        {
            Tiles.SetTileTypeAndState(near.I, near.J, TileTypeConst.Empty, 0);
            near.WriteWall(WallTypeConst.Empty);
            near.WriteLiquids(0, 0);
        }
        Frames(4);
        foreach (var pile in Entities.Query().All<ItemUnitComponent>().ToList()) Entities.Add<UnitDestroyComponent>(pile);
        Frames(2);
        foreach (var rock in (Cell[])[cell.Below, cell.Offset(0, -1), cell.Offset(0, 1)])
            rock.Write(TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK);
        cell.Below.WriteWall(ConfigManager.GetWallTypeById(Wall));
        return cell;
    }

    void Put(Cell cell, int tileId, byte[] record)
    {
        foreach (var near in Grid.Box(Row, cell.J - 1, 3, 3)) near.WriteWall(ConfigManager.GetWallTypeById(Wall));
        Tiles.PlaceTile(cell.I, cell.J, tileId, force: true);
        Frames(4);
        Tiles.SetTileExtraData(cell.I, cell.J, record);
        Frames(2);
    }

    void Race(byte[] wish, int framesApart)
    {
        Relay.Sent.Clear();
        Relay.Post(RelayType.Host, "ann", wish);
        Frames(framesApart);
        Relay.Post(RelayType.Host, "bob", wish);
        Frames(8);
    }

    int Lying(int itemId) => Units.Units.Values.Select(Entities.GetOrDefault<ItemUnitComponent>)
        .Where(pile => pile.itemId == itemId).Sum(pile => pile.count);
}
