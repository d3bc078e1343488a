using Engine.Input;
using Engine.Interface;

namespace Thornveil.Tests;

public class WheelTests : WidgetFixture
{
    const float Pitch = 55;

    /// <summary>Five rows high; each row is named for its index.</summary>
    T Make<T>(T wheel) where T : ScrollViewCircle
    {
        var node = Node(200, 5 * Pitch);
        var content = Node(0, 0, node);
        Node(200, Pitch, content);
        node.Add(new ScrollRect { Content = content.Box(), Vertical = true });
        wheel.cellSizeY = Pitch;
        wheel.autoFixPos = true;
        wheel.autoFixVelocity = 150;
        wheel.onItemUpdate = (row, index) => row.Name = $"{index}";
        return node.Add(wheel);
    }

    [Theory]
    [InlineData(false, 7)]
    [InlineData(false, 40)]
    [InlineData(true, 4)]
    [InlineData(true, 40)]
    public void EveryEntryCanBeReachedByClickingTheNextRow(bool alignsToTop, int count)
    {
        var list = Make(new CraftingItemScrollView { alignItemsToTop = alignsToTop });
        var marked = new List<string>();
        list.onSelectIndexChange = (row, index, selected) =>
        {
            if (selected) marked.Add(row!.Name);
            else marked.Remove($"{index}");
        };
        list.Rebuild(count, maxItemCount: 7);
        for (int index = 1; index < count; index++)
        {
            Assert.True(list.Object.Box().ContainsScreenPoint(Middle(list.RowOf(index)!)));
            Stroke(Middle(list.RowOf(index)!));
            Assert.Equal([$"{index}"], marked);
        }
    }

    [Fact]
    public void TheWheelOfTheMouseADragAndAGlideEndOnAWholeRowWithinTheData()
    {
        var list = Make(new CraftingItemScrollView());
        list.Rebuild(12, maxItemCount: 7);
        InputFeed.MoveMouse(Middle(list.Object));
        InputFeed.TurnWheel(new(0, -2));
        Expect(2);
        Stroke(Middle(list.Object), by: new(0, 80), frames: 60);
        Expect(3);
        Stroke(Middle(list.Object), by: new(0, -400), frames: 5);
        Expect(0);
        list.ScrollToIndexOffset(99);
        Expect(11);

        void Expect(int index)
        {
            Seconds(2);
            Assert.Equal((index, Middle(list.Object)), (list.CenterIndex, Middle(list.RowOf(index)!)));
        }
    }

    [Fact]
    public void AnEndlessWheelTurnsOnBelowItsFirstIndex()
    {
        var wheel = Make(new InteractiveScrollView { itemCount = 5, startIndex = 0 });
        wheel.Init();
        InputFeed.MoveMouse(Middle(wheel.Object));
        InputFeed.TurnWheel(new(0, 9));
        Frames(2);
        Assert.Equal((-7, "-7", Vector2.One), (wheel.CenterIndex, wheel.RowOf(-7)!.Name, wheel.RowOf(-7)!.LocalScale));
    }

    [Fact]
    public void TheCategoryWheelEnlargesTheRowThatItSettlesOnAndSaysSoOnce()
    {
        var wheel = Make(new CraftingTagScrollView { itemCount = 5, startIndex = 0 });
        List<string> log = [];
        wheel.Init();
        wheel.onSelectIndexChange = (row, _, selected) => log.Add($"{row!.Name} {selected}");
        wheel.onAutoFixComplete = () => log.Add("settled");

        Stroke(Middle(wheel.Object), by: new(0, 1.3f * Pitch), frames: 60);
        Seconds(2);
        Assert.Equal(["2 False", "3 True", "settled"], log);
        Assert.Equal((1.25f, Middle(wheel.Object)), (wheel.RowOf(3)!.LocalScale.X, Middle(wheel.RowOf(3)!)));
    }
}
