using ThornveilEffectComponent;

namespace Thornveil.Tests;

public class LayerTests
{
    /// <summary>The ways in which a rule reaches a later layer.</summary>
    static readonly Type[] Doors =
    [
        typeof(TipsManager), typeof(Network.NetGameManager), typeof(Sound3DCreateEvent), typeof(EffectCreateEvent),
        typeof(QuestTaskProxy), typeof(AchievementService), typeof(CollectionService), typeof(ViewArgs),
        typeof(Requests), typeof(Ambience), typeof(ITileView), typeof(IPlayerView), typeof(IUnitViewPool),
    ];

    [Fact]
    public void ALayerUsesOnlyItselfAndThoseBeforeIt() => GameSource.AssertNone(
        LayerCheck.UpwardUses(GameSource.Whole),
        $"Move the type down, or go through a door: {string.Join(", ", Doors.Select(door => door.Name))}.");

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
