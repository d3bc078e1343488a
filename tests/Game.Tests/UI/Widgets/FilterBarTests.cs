namespace Thornveil.Tests;

public class FilterBarTests : WidgetFixture
{
    [Fact]
    public void OnlyWhatThePlayerChoosesIsTold()
    {
        List<object> told = [];
        var bar = CraftingFilterBar.Create(Node(400, 600), null, Vector2.Zero, id => told.Add(id), isOn => told.Add(isOn));
        bar.SetOptions([new(4, "甲"), new(7, "乙")], preferredId: 7);
        Assert.Equal(7, bar.SelectedId);
        bar.SetOptions([new(3, "丙"), new(5, "丁")], preferredId: 7);
        Assert.Equal(3, bar.SelectedId);
        Frames();

        foreach (string button in new[] { "Sub5", "Craftable", "Craftable" })
            Stroke(Middle(bar.Object.Find($"[CraftingFilter]{button}")!));
        Assert.Equal([5, true, false], told);
    }
}
