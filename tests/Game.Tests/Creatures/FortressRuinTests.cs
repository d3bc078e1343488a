using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilTileComponent;

namespace Thornveil.Tests;

/// <summary>A guardian out of a save, and the ruin around it. The world reaches just past the summit.</summary>
public sealed class FortressRuinTests() : CreatureStage(width: 1340)
{
    const int OriginI = 1, OriginJ = 1242, Gate = 250000;

    static readonly Vector2 Home = new(OriginJ + 25, OriginI + 6);
    static readonly short GuardianKind = KindOf(CreatureIDConst.FORTRESS_GUARDIAN);

    static IEnumerable<Cell> Footprint => Grid.Box(OriginI, OriginJ, height: 45, width: 76);
    List<Entity> Guardians => Entities.Query().All<FortressGuardianComponent>().ToList();

    [Theory]
    [InlineData(true, false, true)]
    [InlineData(true, true, false)]
    [InlineData(false, false, false)]
    public void OnlyAnOldSaveGetsTheRuinAndNeverOverAPlayersWork(bool isOldSave, bool hasBuilt, bool isRebuilt)
    {
        Grid[2, OriginJ + 70].Mark<TileMadeByPlayerComponent>(hasBuilt);
        Load(isOldSave);
        var gate = Footprint.Where(cell => cell.TileId == Gate).ToList();
        Assert.Equal(isRebuilt, gate.Count > 0);
        Assert.All(gate, cell => Assert.True(CrossTileLinks.IsWhole(cell.Root)));
        Assert.False(ThroughTheFile(Assert.Single(SavedCreature.AllOf(Entities))).RuinIsUnchecked);
    }

    [Fact]
    public void AnOldRuinGetsItsOwnWallsAndPlatformsAndKeepsItsHoles()
    {
        Load(isOldSave: true);
        var wall = Grid[OriginI + 8, OriginJ + 1];
        var platform = Grid[OriginI + 20, OriginJ + 8];
        var hole = Grid[OriginI + 5, OriginJ];
        wall.WriteWall(WallTypeConst.StoneBrick);
        platform.Write(TileTypeConst.Platform, 0);
        hole.Write(0, 0);
        Units.ClearRegisteredUnits();
        Load(isOldSave: true);
        Assert.Equal((WallTypeConst.FortressStone, 100006, 0), (wall.WallType, platform.TileId, hole.TileId));
    }

    [Fact]
    public void InEveryWorldARuinWithoutItsGuardianGetsOne()
    {
        TileManager.Instance.GroundHeights[OriginJ] = OriginI + 7;
        Load(isOldSave: true);
        for (int world = 0; world < 2; world++)
        {
            Units.ClearRegisteredUnits();
            AddPlayer(10);
            Frames(10);
            Assert.Equal(Home.X, Entities.Get<Position>(Assert.Single(Guardians)).XY.X);
        }
    }

    static void Load(bool isOldSave)
    {
        ThroughTheFile(new(Home, GuardianKind, Hp: 5000, IsPersistent: true) { RuinIsUnchecked = isOldSave }).Restore(Units);
        Frames(10);
    }

    /// <summary>An old record is a new one without its last byte; the tail of a record is zeros.</summary>
    static SavedCreature ThroughTheFile(SavedCreature creature) =>
        SavedCreature.Read(new([.. BytePackage.Encode(file => SavedCreature.Write(file, creature)), 0]));
}
