using Engine.Resources;

namespace Thornveil.Tests;

public class LayerTests
{
    static readonly string Source = Path.GetFullPath(ContentFolder.PathOf("../src/Game"));

    [Fact]
    public void ALayerUsesOnlyItselfAndThoseBeforeIt()
    {
        var upward = Layers.UpwardUses(
            from file in Directory.GetFiles(Source, "*.cs", SearchOption.AllDirectories)
            select (Path.GetRelativePath(Source, file).Replace('\\', '/'), File.ReadAllText(file)));

        Assert.True(upward.Count == 0, $"Move the type down, or go through Rules/Doors:\n{string.Join('\n', upward)}");
    }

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

        var upward = Layers.UpwardUses([("Rules/World/Door.cs", rule), ("Views/UI/PanelChest.cs", View)]);

        Assert.Equal(named is null ? [] : [$"Rules/World/Door.cs uses {named}"], upward);
    }
}
