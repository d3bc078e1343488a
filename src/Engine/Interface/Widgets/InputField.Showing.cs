using Engine.Input;
using Engine.Scene;
using Engine.Text;
using Engine.Time;

namespace Engine.Interface;

// What the line shows: as much of the text around the caret as fits, the caret, the selection, what is being composed.
public sealed partial class InputField
{
    const char Hidden = '•', LineBreak = '↵';
    const float CaretWidth = 2, BlinkSeconds = 1, SelectionAlpha = 0.25f;

    readonly TextLayout whole = new();
    Image? caretBar, highlight;

    /// <summary>The first letter that is shown; those before it have moved out to the left.</summary>
    int firstShown;
    (int Place, double Since) caretRest;

    public void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.ClickCount > 1) editor.SelectAll();
        else editor.MoveTo(PlaceAt(pointer.Position), Keyboard.Shift);
    }

    public void OnPointerUp(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) => editor.MoveTo(PlaceAt(pointer.Position), selecting: true);

    protected internal override void OnLateUpdate()
    {
        if (Label is null) return;
        string composing = IsFocused ? TextInput.Composition : "";
        string shown = Text.Replace('\n', LineBreak).Insert(editor.Caret, composing);
        if (IsSecret) shown = new(Hidden, shown.Length);
        int caret = editor.Caret + composing.Length;

        Label.Wrap = false;
        whole.Set(shown, Label.Style);
        Label.Text = shown[WindowAround(IsFocused ? caret : 0, shown.Length)];
        Placeholder?.Enabled = shown == "";

        highlight?.Enabled = IsFocused;
        caretBar?.Enabled = IsFocused;
        if (!IsFocused) return;
        ShowCaret(caret);
        var (from, to) = composing == "" ? (editor.SelectionStart, editor.SelectionEnd) : (editor.Caret, caret);
        Cover(highlight ??= NewMark("Selection"), XOf(from), XOf(to), Label.Color.WithAlpha(SelectionAlpha));
    }

    Range WindowAround(int caret, int length)
    {
        var letters = whole.Letters;
        float space = Label!.Box.Size.X;
        firstShown = Math.Min(firstShown, Math.Max(0, letters.Length - 1));
        while (firstShown > 0 && (letters[firstShown].Index > caret || whole.Size.X - letters[firstShown - 1].X <= space))
            firstShown--;
        while (firstShown + 1 < letters.Length && XOf(caret) > space) firstShown++;

        int start = letters.IsEmpty ? 0 : letters[firstShown].Index;
        foreach (var letter in letters[firstShown..])
            if (letter.X + letter.Width - letters[firstShown].X > space) return start..letter.Index;
        return start..length;
    }

    /// <summary>How far a place in the text lies from the first letter shown.</summary>
    float XOf(int place)
    {
        float start = whole.Letters.IsEmpty ? 0 : whole.Letters[firstShown].X;
        foreach (var letter in whole.Letters)
            if (letter.Index >= place) return letter.X - start;
        return whole.Size.X - start;
    }

    float LeftEdge =>
        Label!.Box.Rect.Left + (Label.Box.Size.X - Label.PreferredWidth) * Label.Alignment.Share().X;

    int PlaceAt(Vector2 screenPoint)
    {
        if (Label?.Box.ScreenToLocal(screenPoint) is not { } point) return Text.Length;
        foreach (var letter in whole.Letters)
            if (point.X - LeftEdge < letter.X + letter.Width / 2 - whole.Letters[firstShown].X) return letter.Index;
        return Text.Length;
    }

    void ShowCaret(int place)
    {
        if (caretRest.Place != place) caretRest = (place, Clock.UnscaledElapsed);
        bool isLit = (Clock.UnscaledElapsed - caretRest.Since) % BlinkSeconds < BlinkSeconds / 2;
        Cover(caretBar ??= NewMark("Caret"), XOf(place), XOf(place) + CaretWidth, Label!.Color.WithAlpha(isLit ? 1 : 0));

        var bar = caretBar.Box;
        if (bar.LocalToScreen(bar.Rect.Min) is { } min && bar.LocalToScreen(bar.Rect.Max) is { } max)
            TextInput.Begin(Rect.FromCorners(min, max));
    }

    void Cover(Image mark, float from, float to, Color color)
    {
        from = Math.Max(0, from);
        to = Math.Min(to, Label!.Box.Size.X + CaretWidth);
        mark.Color = color;
        mark.Box.Size = new(to - from, whole.Size.Y);
        var line = Label.Box.Rect;
        float top = line.Top - (line.Height - whole.Size.Y) * Label.Alignment.Share().Y;
        mark.Object.LocalPosition = new(LeftEdge + (from + to) / 2, top - whole.Size.Y / 2, 0);
    }

    Image NewMark(string name) => new SceneObject(name, Label!.Object).Add<Image>();
}
