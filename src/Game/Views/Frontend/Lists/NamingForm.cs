using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A form that makes something with a name: it proposes one, masks listed words, and steps through choices.</summary>
public abstract class NamingForm<TArgs> : ViewBase<TArgs> where TArgs : ViewArgs
{
    InputField nameInputField = null!;

    /// <summary>How the tips speak of the name, such as "角色名".</summary>
    protected abstract string NameWord { get; }

    /// <summary>An arrow in this row of "InfoGroup" was pressed.</summary>
    protected abstract void Step(string row, int step);

    /// <summary>The name is neither empty nor masked. False keeps the form open.</summary>
    protected abstract bool TrySubmit(string name);

    protected static int Wrap(int index, int count) => (index + count) % count;

    protected static bool Refuse(string tip)
    {
        TipsManager.GetInstance().AddTips(tip);
        return false;
    }

    protected override void OnInitDone()
    {
        var now = DateTime.Now;
        string proposal = $"默认{NameWord}{now.Month + now.Day + now.Hour}{now.Minute}{now.Second}";
        nameInputField = Find<InputField>("InfoGroup/Name/InputField");
        nameInputField.Text = FilterHelper.FilterWordsForName(proposal);
        nameInputField.ValueChanged += FilterHelper.CreateLiveMaskListener(nameInputField, FilterHelper.NameMinMatchLength);
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnLeft": Step(target.Parent!.Name, -1); break;
            case "[CLK]BtnRight": Step(target.Parent!.Name, +1); break;
            case "[CLK]BtnBack":
            case "[CLK]BtnOk" when TrySubmit():
                HideSelf();
                break;
        }
    }

    protected void ShowValue(string row, string text) => Find<Label>($"InfoGroup/{row}/ValueText").Text = text;

    bool TrySubmit()
    {
        string name = FilterHelper.FilterWordsForName(nameInputField.Text.Trim());
        if (name == "") return Refuse($"{NameWord}不能为空");
        return name.Contains('*') ? Refuse($"{NameWord}具有敏感词") : TrySubmit(name);
    }
}
