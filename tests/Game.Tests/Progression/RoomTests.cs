namespace Thornveil.Tests;

public sealed class RoomTests : PlayerInWorld
{
    const int ProperHome = 1002, Floor = 20, Left = 5;

    /// <summary>Inside it is 25 by 20, the largest that counts.</summary>
    [Theory]
    [InlineData("as built", true), InlineData("a platform in the roof", true), InlineData("one cell larger", false)]
    [InlineData("no torch", false), InlineData("a stool for the chair", false), InlineData("a wall of nature", false)]
    [InlineData("the door in the corner", false), InlineData("a hole", false)]
    public void ARoomIsClosedWalledAndFurnished(string change, bool isRoom)
    {
        var corner = BuildShell(height: 20, width: 25);
        var roof = corner.Offset(20, 3);
        Set(change == "the door in the corner" ? corner.Left.Below : corner.Left, TileTypeConst.Door, 0);
        Set(corner.Offset(0, 20), TileTypeConst.SmallDecoration, TileStateConst.Wooden_Table);
        Set(corner.Offset(0, 10), TileTypeConst.LargeDecoration,
            change == "a stool for the chair" ? TileStateConst.Wooden_Stool : TileStateConst.Wooden_Chair);
        if (change != "no torch") Set(corner.Offset(19, 24), TileTypeConst.Light, TileStateConst.Torch);
        if (change == "a platform in the roof") Set(roof, TileTypeConst.Platform, 0);
        if (change == "a hole") Set(roof, TileTypeConst.Empty, 0);
        if (change == "one cell larger")
        {
            Set(roof, TileTypeConst.Empty, 0);
            Set(roof.Above, TileTypeConst.Stone, 0);
        }
        if (change == "a wall of nature") Grid.WallTypes[roof.Below.Index].type = WallTypeConst.NatureMud;

        Assert.False(UnlocksWhenBuiltAt(corner.Offset(-3, 0)));
        Assert.Equal(isRoom, UnlocksWhenBuiltAt(corner.Offset(-2, -2)));
    }

    /// <summary>In a slow game, and for a guest, it is there only some time after he has placed it.</summary>
    [Theory]
    [InlineData("door"), InlineData("block"), InlineData("wall"), InlineData("torch")]
    public void WhateverIsPlacedLastMayComeLate(string last)
    {
        var corner = BuildShell(height: 4, width: 6);
        Set(corner.Offset(0, 2), TileTypeConst.SmallDecoration, TileStateConst.Wooden_Table);
        Set(corner.Offset(0, 4), TileTypeConst.LargeDecoration, TileStateConst.Wooden_Chair);
        Set(corner.Left, TileTypeConst.Door, 0);
        Set(corner.Above, TileTypeConst.Light, TileStateConst.Torch);
        var place = last switch { "door" => corner.Left, "block" => corner.Below, _ => corner.Above };
        var (type, state) = (place.Type, place.State);

        if (last == "wall") Grid.WallTypes[place.Index].type = WallTypeConst.NatureMud;
        else Set(place, TileTypeConst.Empty, 0);
        Assert.False(UnlocksWhenBuiltAt(place));
        Seconds(1);
        Set(place, type, state);
        Seconds(2);
        Assert.True(AchievementService.Instance.IsUnlocked(ProperHome));
    }

    /// <summary>Returns its lower left cell.</summary>
    static Cell BuildShell(int height, int width)
    {
        foreach (var cell in Grid.Box(Floor, Left, height + 2, width + 2)) Set(cell, TileTypeConst.Stone, 0);
        foreach (var cell in Grid.Box(Floor + 1, Left + 1, height, width)) Set(cell, TileTypeConst.Empty, 0);
        return Grid[Floor + 1, Left + 1];
    }

    static bool UnlocksWhenBuiltAt(Cell cell)
    {
        AchievementService.Instance.ReportPlacedItem(Stone, cell.I, cell.J);
        Seconds(0.2f);
        return AchievementService.Instance.IsUnlocked(ProperHome);
    }

    static void Set(Cell cell, short type, byte state)
    {
        Grid.Types[cell.Index].type = type;
        Grid.States[cell.Index].state = state;
        Grid.WallTypes[cell.Index].type = WallTypeConst.Wool;
    }
}
