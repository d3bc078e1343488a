using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// A short list whose rows are copies of a hidden one. They outlast a change of the list, which may come between the press and
/// the release of a click. "Empty", beside the hidden row, is shown while there are none.
/// </summary>
/// <param name="textsOf">For a row's labels by their names. They are what people typed, so they hold no markup.</param>
sealed class RowList<T>(SceneObject template, Func<T, (string Label, string Text)[]> textsOf, Action<T> onClick)
{
    readonly List<SceneObject> rows = [];

    public IReadOnlyList<T> Items { get; private set; } = [];

    public IEnumerable<(SceneObject Row, T Item)> Shown => rows.Zip(Items);

    public void Show(IReadOnlyList<T> items)
    {
        Items = items;
        template.Parent!.Find("Empty")!.Active = items.Count == 0;
        while (rows.Count < items.Count) rows.Add(CreateRow(rows.Count));
        foreach (var (index, row) in rows.Index()) row.Active = index < items.Count;
        foreach (var (row, item) in Shown)
            foreach (var (name, text) in textsOf(item)) row.Find(name)!.Get<Label>()!.Text = text;
    }

    SceneObject CreateRow(int index)
    {
        var row = template.Instantiate(template.Parent);
        row.Name = $"row{index}";
        row.Find("[CLK]BtnJoin")!.Get<Button>()!.Clicked += () => onClick(Items[index]);
        return row;
    }
}
