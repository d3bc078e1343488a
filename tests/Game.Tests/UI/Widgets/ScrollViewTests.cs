using Engine.Interface;
using Vesk.Utils.Components;

namespace Thornveil.Tests;

public class ScrollViewTests : WidgetFixture
{
    readonly List<string> rows = [.. Enumerable.Range(0, 20).Select(row => $"{row}")];
    readonly List<(int, bool)> selections = [];

    /// <summary>Cells of 100 with gaps of 10 behind a viewport of 450; each cell is named for its row.</summary>
    ScrollView MakeList(ScrollView list)
    {
        var node = Node(450, 450);
        var content = Node(0, 0, node);
        node.Add<ScrollRect>().Content = content.Box();
        list.itemOriginal = Node(100, 100, content);
        Node(100, 100, list.itemOriginal, "area");
        list.arrangementSpace = 10;
        list.selectionBtnName = "area";
        list.onItemUpdate = (cell, index) => cell.Name = index < 0 ? "spare" : rows[index];
        node.Add(list).New(rows.Count);
        list.onSelectChange = (index, selected) => selections.Add((index, selected));
        return list;
    }

    static string Shown(ScrollView list) => string.Join(' ', list.GetGameObjects().Select(cell => cell.Name));

    [Theory]
    [InlineData(Arrangement.Vertical, 230)]
    [InlineData(Arrangement.Horizontal, -230)]
    public void OnlyTheRowsInSightHaveCells(Arrangement arrangement, float position)
    {
        var list = MakeList(new() { arrangement = arrangement });
        Assert.Equal("0 1 2 3 4 5", Shown(list));
        list.SetContentPosition(position);
        Assert.Equal("2 3 4 5 6 7", Shown(list));

        list.MoveToIndex(99, moveTime: 0.2f);
        Seconds(0.3f);
        Assert.Equal("16 17 18 19", Shown(list));
        Assert.True(list.Object.Box().ContainsScreenPoint(Middle(list.GetGameObject(19)!)));
        Assert.Equal(7, list.content.Object.Children.Count);
    }

    [Theory]
    [InlineData(Arrangement.Vertical, 1)]
    [InlineData(Arrangement.Vertical, 3)]
    [InlineData(Arrangement.Horizontal, 2)]
    public void CellsAndSelectionFollowTheirRowsThroughAnyEdits(Arrangement arrangement, int perLine)
    {
        var list = MakeList(new() { arrangement = arrangement, maxPerLine = perLine });
        list.SetSelectionMode(ScrollView.SelectionMode.Multi);
        var random = new Random(1);
        var chosen = new HashSet<string>();
        for (int step = 0; step < 400; step++)
        {
            int at = random.Next(rows.Count), count = Math.Min(random.Next(1, 4), rows.Count - at);
            switch (random.Next(4))
            {
                case 0:
                    rows.InsertRange(at, Enumerable.Range(0, count).Select(n => $"{step}.{n}"));
                    list.Insert(at, count);
                    break;
                case 1 when rows.Count > count:
                    rows.RemoveRange(at, count);
                    list.Remove(at, count);
                    break;
                case 2:
                    chosen.Add(rows[at]);
                    list.SelectSet(at, true);
                    break;
                default:
                    list.MoveToIndex(at);
                    break;
            }
            Assert.Equal(rows.Where((_, index) => list.IndexIsActive(index)), list.GetGameObjects().Select(cell => cell.Name));
            foreach (var item in list.GetScrollViewItems())
            {
                Assert.Equal(chosen.Contains(item.Object.Name), item.Selected);
                Assert.Equal(item.Index, list.GetIndexByLocalPosition(item.Object.LocalPosition.AsVector2(), precise: true));
            }
        }
    }

    [Fact]
    public void ATapSelectsAndADragScrolls()
    {
        var list = MakeList(new() { selectionMode = ScrollView.SelectionMode.Single });
        Stroke(Middle(list.GetGameObject(1)!));
        Stroke(Middle(list.GetGameObject(2)!));
        Stroke(Middle(list.GetGameObject(2)!));
        Stroke(Middle(list.GetGameObject(3)!), by: new(0, 300), frames: 30);
        Assert.Equal([(1, true), (2, true), (2, false)], selections);
        Assert.Null(list.GetGameObject(0));
    }

    [Theory]
    [InlineData(false, new[] { 0, 1 })]
    [InlineData(true, new[] { 1, 2 })]
    public void AtItsLimitASelectionRefusesOrWraps(bool wraps, int[] expected)
    {
        var list = MakeList(new() { selectionMode = ScrollView.SelectionMode.Multi, selectionMultiMax = 2 });
        list.selectionMultiMaxWarp = wraps;
        list.SelectSet([0, 1, 2], [true, true, true]);
        Assert.Equal(expected, list.SelectedIndexs);
    }

    [Fact]
    public void ShortContentStandsInTheMiddleUntilItGrows()
    {
        var list = MakeList(new() { middleIfUnderfill = true });
        list.New(1);
        Stroke(Middle(list.Object), by: new(0, 100), frames: 5);
        Assert.Equal(Middle(list.Object), Middle(list.GetGameObject(0)!));

        list.New(20);
        Assert.Equal((0, true, ScrollMovement.Elastic),
            (list.content.AnchoredPosition.Y, list.scrollRect.Enabled, list.scrollRect.Movement));
    }

    [Fact]
    public void TheEndsTellWhenMoreThanALineIsHiddenBeyondThem()
    {
        var list = MakeList(new());
        var told = new List<(bool Above, bool Below)>();
        list.SetOnContentExceed((above, below) => told.Add((above, below)));
        foreach (int row in new[] { 0, 1, 5, 19 })
        {
            list.MoveToIndex(row);
            Frames(2);
        }
        Assert.Equal([(false, true), (true, true), (true, false)], told);
    }
}
