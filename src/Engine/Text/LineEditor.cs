using System.Globalization;
using System.Text;

namespace Engine.Text;

/// <summary>One line of text with a caret and a selection. Places are indexes into the text and never split a letter.</summary>
public sealed class LineEditor
{
    /// <summary>The end of the selection that the caret is not at.</summary>
    int anchor;

    /// <summary>Setting it keeps the caret where it is, as far as the new text reaches.</summary>
    public string Text
    {
        get;
        set
        {
            field = value;
            Caret = Math.Min(Caret, value.Length);
            anchor = Math.Min(anchor, value.Length);
        }
    } = "";

    /// <summary>The text may be several lines that are written in one.</summary>
    public bool KeepsLineBreaks { get; set; }

    public int Caret { get; private set; }
    public int SelectionStart => Math.Min(Caret, anchor);
    public int SelectionEnd => Math.Max(Caret, anchor);
    public string Selection => Text[SelectionStart..SelectionEnd];

    int Next => Caret + StringInfo.GetNextTextElementLength(Text, Caret);
    int Previous => StringInfo.ParseCombiningCharacters(Text).LastOrDefault(start => start < Caret);

    public void MoveTo(int place, bool selecting = false)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (!selecting) anchor = Caret;
    }

    public void MoveLeft(bool selecting) => MoveTo(selecting || Caret == anchor ? Previous : SelectionStart, selecting);

    public void MoveRight(bool selecting) => MoveTo(selecting || Caret == anchor ? Next : SelectionEnd, selecting);

    public void SelectAll()
    {
        anchor = 0;
        Caret = Text.Length;
    }

    /// <summary>Takes the place of the selection. Control characters, and what would pass the limit, are left out.</summary>
    /// <param name="limit">The most characters of the whole text; 0 for any number.</param>
    public void Insert(string typed, int limit = 0)
    {
        string after = Text[SelectionEnd..];
        var before = new StringBuilder(Text[..SelectionStart]);
        foreach (var letter in typed.EnumerateRunes().Where(IsWritten))
        {
            if (limit > 0 && before.Length + letter.Utf16SequenceLength + after.Length > limit) break;
            before.Append(letter.ToString());
        }
        Text = before + after;
        MoveTo(before.Length);
    }

    /// <summary>The selection, or else the letter beside the caret.</summary>
    public void Erase(bool forwards)
    {
        if (Caret == anchor) MoveTo(forwards ? Next : Previous, selecting: true);
        Insert("");
    }

    bool IsWritten(Rune letter) => !Rune.IsControl(letter) || (KeepsLineBreaks && letter.Value == '\n');
}
