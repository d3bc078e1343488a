using System.Diagnostics.CodeAnalysis;
using Engine.Input;
using Engine.Scene;
using Engine.Text;

namespace Engine.Interface;

/// <summary>A PIN is a password of digits.</summary>
public enum InputKind { Text, Digits, Password, Pin }

/// <summary>One line to write in. This file: its text, and the keys.</summary>
public sealed partial class InputField : Control, ISelectHandler, IPressHandler, IDragHandler
{
    readonly LineEditor editor = new();
    string textAtStart = "";

    /// <summary>On every change, whether by the player or by code. A listener may set the text again.</summary>
    public event Action<string>? ValueChanged;

    /// <summary>The player pressed Enter or Escape, or something else was pressed or selected.</summary>
    public event Action<string>? EditEnded;

    /// <summary>The player pressed Enter, after the end of the edit.</summary>
    public event Action? Submitted;

    /// <summary>Shows the text.</summary>
    public Label? Label { get; set; }

    /// <summary>Shown while there is none.</summary>
    public Label? Placeholder { get; set; }

    /// <summary>The most characters; 0 for any number.</summary>
    public int Limit { get; set; }

    public InputKind Kind { get; set; }

    /// <summary>Line breaks that come with a text stay in it, and each is shown as a symbol.</summary>
    public bool KeepsLineBreaks { get => editor.KeepsLineBreaks; set => editor.KeepsLineBreaks = value; }

    [AllowNull]
    public string Text
    {
        get => editor.Text;
        set
        {
            if (value == Text) return;
            string before = Text;
            int caret = editor.Caret;
            editor.SelectAll();
            Type(value ?? "");
            if (IsFocused) editor.MoveTo(caret);
            Announce(before);
        }
    }

    /// <summary>An index into the text. Setting it ends a selection.</summary>
    [NotCopied] public int Caret { get => editor.Caret; set => editor.MoveTo(value); }

    public bool IsFocused { get; private set; }

    /// <summary>The last edit was ended with Escape, which brought back the text from before it.</summary>
    public bool WasCanceled { get; private set; }

    bool IsSecret => Kind is InputKind.Password or InputKind.Pin;

    bool TakesOnlyDigits => Kind is InputKind.Digits or InputKind.Pin;

    /// <summary>Gives it the keys, with the caret at the end.</summary>
    public void Activate() => Pointers.Selected = Object;

    public void Deactivate()
    {
        if (Pointers.Selected == Object) Pointers.Selected = null;

        // A listener may have handed it the keys again.
        if (Pointers.Selected != Object) OnDeselect();
    }

    public void OnSelect()
    {
        if (!Answers) return;
        IsFocused = true;
        WasCanceled = false;
        textAtStart = Text;
        editor.MoveTo(Text.Length);
    }

    public void OnDeselect()
    {
        if (!IsFocused) return;
        IsFocused = false;
        TextInput.End();
        EditEnded?.Invoke(Text);
    }

    public void OnUpdateSelected()
    {
        // It was selected while it was hidden, or its panel took no input yet.
        if (!IsFocused) OnSelect();
        if (!IsFocused) return;
        string before = Text;
        if (TextInput.Composition == "") FollowKeys();
        if (TextInput.Typed != "") Type(TextInput.Typed);
        Announce(before);

        if (TextInput.Composition != "") return;
        WasCanceled = Keyboard.WasPressed(Key.Escape);
        if (WasCanceled) Text = textAtStart;
        bool isSubmitted = Answers && !WasCanceled && Keyboard.WasEnterPressed;
        if (WasCanceled || !Answers || isSubmitted) Deactivate();
        if (isSubmitted) Submitted?.Invoke();
    }

    protected override void OnDisable() => Deactivate();

    void FollowKeys()
    {
        if (Keyboard.WasStruck(Key.Backspace)) editor.Erase(forwards: false);
        if (Keyboard.WasStruck(Key.Delete)) editor.Erase(forwards: true);
        if (Keyboard.WasStruck(Key.Left)) editor.MoveLeft(Keyboard.Shift);
        if (Keyboard.WasStruck(Key.Right)) editor.MoveRight(Keyboard.Shift);
        if (Keyboard.WasStruck(Key.Home)) editor.MoveTo(0, Keyboard.Shift);
        if (Keyboard.WasStruck(Key.End)) editor.MoveTo(Text.Length, Keyboard.Shift);
        if (!Keyboard.Control) return;

        if (Keyboard.WasStruck('A')) editor.SelectAll();
        if (Keyboard.WasStruck('V')) Type(Desktop.Clipboard);
        bool cuts = Keyboard.WasStruck('X');
        if ((cuts || Keyboard.WasStruck('C')) && !IsSecret && editor.Selection != "")
            Desktop.Clipboard = editor.Selection;
        if (cuts) editor.Insert("");
    }

    void Type(string typed) =>
        editor.Insert(TakesOnlyDigits ? string.Concat(typed.Where(char.IsAsciiDigit)) : typed, Limit);

    void Announce(string before)
    {
        if (Text != before) ValueChanged?.Invoke(Text);
    }
}
