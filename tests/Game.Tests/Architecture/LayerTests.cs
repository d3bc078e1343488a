namespace Thornveil.Tests;

public class LayerTests
{
    /// <summary>The ways in which a rule reaches a higher layer.</summary>
    static readonly string[] Upcalls =
    [
        "TipsManager", "NetGameManager", "TileExtraDataNetSync", "Sound3DCreateEvent", "EffectCreateEvent", "EffectCreateSystem",
        "QuestTaskProxy", "AchievementService", "CollectionService", "IAccountFile", "ViewArgs",
        "Requests", "Ambience", "ITileView", "IPlayerView", "IUnitViewPool",
    ];

    /// <summary>These have events that say what has happened. They work the same whether or not anybody listens.</summary>
    static readonly string[] Observable =
    [
        "ItemProxy", "InputManager", "BuildHandleSystem", "DigHandleSystem", "PlayerInteractiveGetSystem", "OpenContainer",
        "ContainerSyncSystem", "UnitManager", "MiniMapSystem", "LiquidWaterUpdateSystem", "MapDocument",
        "WorldInitTileSystem", "WorldGenerateTileSystem", "WorldEntryWarmupGate",
    ];

    [Fact]
    public void ALayerUsesOnlyItselfAndThoseBeforeIt() => GameSource.AssertNone(
        LayerCheck.UpwardUses(GameSource.Whole),
        $"Move the type down, or use an upcall: {string.Join(", ", Upcalls)}.");

    [Fact]
    public void ARuleCallsUpwardsOnlyByItsUpcalls() => GameSource.AssertNone(
        from hook in LayerCheck.HooksOfRules(GameSource.Whole)
        where !Upcalls.Contains(hook.Type) && !(hook.IsEvent && Observable.Contains(hook.Type))
        select $"{hook.Type}.{hook.Member}",
        $"Use an upcall. A class whose events only say what has happened is added to {nameof(Observable)}.");

    [Theory]
    [InlineData("class Door { public event Action Opened; }", "", true)]
    [InlineData("class Door { public static Action Show; }", "", true)]
    [InlineData("class Door { public Func<bool> IsSeen { get; set; } }", "", true)]
    [InlineData("interface IShown { void Show(); }", "class Panel : IShown { public void Show() { } }", true)]
    [InlineData("class Door { public virtual void Show() { } }", "class Panel : Door { public override void Show() { } }", true)]
    [InlineData("interface IHinge { void Turn(); } class Door { public Action Creak { get; init; } }", "class Panel { }", false)]
    public void ANewWayUpwardsIsFound(string rule, string view, bool isFound) =>
        Assert.Equal(isFound, LayerCheck.HooksOfRules(GameSource.Of(("Rules/Door.cs", rule), ("Views/Panel.cs", view))).Any());

    [Theory]
    [InlineData("class Door { PanelChest? panel; }", "PanelChest")]
    [InlineData("class Door { string panel = nameof(PanelChest); }", "PanelChest")]
    [InlineData("class Door { int slots = PanelChest.Slots; }", "PanelChest")]
    [InlineData("using static PanelChest; class Door { int slots = Slots; }", "PanelChest")]
    [InlineData("class Door { void Open() => 3.Draw(); }", "Drawing")]
    [InlineData("partial class PanelChest { }", "PanelChest")]
    [InlineData("class Door { int PanelChest; int Draw() => PanelChest; /* PanelChest */ }", null)]
    public void ATileRuleThatNamesAViewIsFound(string rule, string? named)
    {
        const string View = """
            partial class PanelChest { public const int Slots = 20; Door? door; }
            static class Drawing { public static void Draw(this int slot) { } }
            """;

        var upward = LayerCheck.UpwardUses(GameSource.Of(("Rules/World/Door.cs", rule), ("Views/UI/PanelChest.cs", View)));

        Assert.Equal(named is null ? [] : [$"Rules/World/Door.cs uses {named}"], upward);
    }
}
