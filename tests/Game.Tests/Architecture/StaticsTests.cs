using Engine.Entities;
using Thornveil.Network;

namespace Thornveil.Tests;

public class StaticsTests
{
    const string Marks = """
        class ResetWithGameAttribute(string? by = null) : Attribute;
        class CacheAttribute : Attribute;
        """;

    [Fact]
    public void EveryStaticThatChangesIsResetOrACache() => GameSource.AssertNone(
        StaticsCheck.Faults(GameSource.Whole), "Mark each [ResetWithGame], [ResetWithGame(nameof(Method))] or [Cache]:");

    [Fact]
    public void AnInstanceIsNeverNullOrSaysSo()
    {
        GameSource.AssertNone(StaticsCheck.LyingInstances(GameSource.Whole), "Declare it nullable, or throw:");
        GameSource.AssertNone(StaticsCheck.DoubtedInstances(GameSource.Whole), "These are never null; a manager has Current:");
    }

    [Theory]
    [InlineData("static int x;", "is not declared")]
    [InlineData("static int x { get; set; }", "is not declared")]
    [InlineData("static event Action? x;", "is not declared")]
    [InlineData("static readonly List<int> x = [];", "is not declared")]
    [InlineData("static A x { get; } = new(); int count;", "is not declared")]
    [InlineData("[ResetWithGame] static bool x = true;", "would not get its first value back")]
    [InlineData("[ResetWithGame] static readonly int[] x = new int[3];", "cannot be cleared")]
    [InlineData("[ResetWithGame] static readonly List<int> x = []; [Cache] static int y = 1;", null)]
    [InlineData("static readonly List<int> x = [1, 2]; const int y = 1; static int z => 1;", null)]
    public void AForgottenStaticIsFound(string members, string? fault) => Assert.Equal(
        fault is null ? [] : [$"A.x {fault}"], StaticsCheck.Faults(GameSource.Of(("A.cs", $"class A {{ {members} }} {Marks}"))));

    [Fact]
    public void AnInstanceThatHidesANullIsFound()
    {
        var game = GameSource.Of(("A.cs", "class A { static A? a; static A Instance => a!; void F() => A.Instance?.F(); }"));

        Assert.Single(StaticsCheck.LyingInstances(game));
        Assert.Single(StaticsCheck.DoubtedInstances(game));
    }

    [Fact]
    public void ASecondTileManagerLeavesTheGamesGroundAlone()
    {
        using var game = new GameFixture();
        Array.Fill<ushort>(TileManager.groundHeightArray, 40);
        using (var editorWorld = new World([]))
        using (var editor = new TileManager())
        using (TileManager.PushScopedInstance(editor))
        {
            editor.Init(32, 32, editorWorld);
            Assert.Equal(new ushort[32], TileManager.groundHeightArray);
        }

        Assert.Equal(Enumerable.Repeat<ushort>(40, 64), TileManager.groundHeightArray);
    }

    [Fact]
    public void TheNextRunInTheProcessFindsNothingOfThisOne()
    {
        int heard = 0;
        using (new GameFixture())
        {
            NetPvpSettings.AllowPvp = true;
            WorldEntryWarmupGate.Begin();
            TileExtraDataNetSync.TileExtraDataSynced += (_, _, _) => heard++;
        }
        TileExtraDataNetSync.NotifyTileExtraDataSynced(0, 0, 0);

        Assert.Equal((false, true, 0), (NetPvpSettings.AllowPvp, WorldEntryWarmupGate.UnitCreationAllowed, heard));
    }
}
