using Engine.Time;
using ThornveilPlayerSystem;

namespace Thornveil;

// When no magic comes, the reason stands over the player's head, where he looks: his hands are shown in a corner.
public sealed partial class SceneMain
{
    const string NoMana = "魔力不够";

    /// <summary>A shorter wait is over before it can be read.</summary>
    const float ShortestWaitToTell = 1;

    MagicHandleSystem caster = null!;
    PlayerControllerSystem fighter = null!;

    /// <summary>The spell under the pressed button, for how many seconds, and whether something was said of it.</summary>
    (ItemMagicModel? Magic, float Seconds, bool IsTold) press;

    bool staffLackedMana;

    void FollowCasting()
    {
        if (fighter.StaffLacksMana && !staffLackedMana) UIPickTip.AddWord(NoMana);
        staffLackedMana = fighter.StaffLacksMana;

        var magic = input.ItemVector == Vector2.Zero ? null : itemProxy.ItemSelectItem as ItemMagicModel;
        if (magic is null) TellHowToHold();
        bool isNew = magic != press.Magic;
        if (isNew) press = (magic, 0, false);
        press.Seconds += Clock.Delta;
        if (magic is not null && !press.IsTold && WhyNot(magic, isNew) is { } reason) Tell(reason);
    }

    /// <summary>The wait that follows a cast needs no word while he just keeps holding.</summary>
    string? WhyNot(ItemMagicModel magic, bool isNew) => caster.Refusal switch
    {
        CastRefusal.NoCharges => "用完了，去魔法面板补",
        CastRefusal.NoMana => NoMana,
        CastRefusal.NoSkulls => "先在身边摆个头骨",
        CastRefusal.Cooldown when isNew && magic.CurCD >= ShortestWaitToTell => $"再等 {MathF.Ceiling(magic.CurCD)} 秒",
        _ => null,
    };

    void TellHowToHold()
    {
        if (press is not { Magic: { } magic, IsTold: false }) return;
        var (seconds, words) = ItemFacts.HoldOf(magic.MagicData);
        if (press.Seconds < seconds) Tell(words);
    }

    /// <summary>A finger has tapped the stick; magic comes where it is pushed.</summary>
    void TellToPush()
    {
        if (itemProxy.ItemSelectItem is ItemMagicModel) UIPickTip.AddWord("往外推");
    }

    void Tell(string word)
    {
        UIPickTip.AddWord(word);
        press.IsTold = true;
    }
}
