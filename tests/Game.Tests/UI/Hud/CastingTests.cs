using Engine.Input;
using Engine.Scene;
using ThornveilPlayerComponent;

namespace Thornveil.Tests;

public sealed class CastingTests : HudFixture
{
    const int Heal = 60000015, Hawk = 60000055, Undead = 60000064, RubyStaff = 50000017;

    static string? LastWord =>
        Hud.skin.AllInChildren<UIPickTipItem>().LastOrDefault(row => row.Mode == UIPickTip.Mode.Word)?.Name;

    void Select(int itemId, float mana)
    {
        Bag.PickItem(itemId, InventoryReceive.ResolveRewardItemCount(itemId, 1));
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == itemId));
        World.Entities.Get<PlayerInfomationComponent>(Player).mp = mana;
        InputFeed.MoveMouse(new(900, 600));
        Frames();
    }

    static void Press(GameAction action, int frames)
    {
        action.Press();
        Frames(frames);
        action.Release();
        Frames(2);
    }

    [Theory]
    [InlineData(Hawk, 60, 30, "按住 1.5 秒")]
    [InlineData(Hawk, 60, 100, null)]
    [InlineData(Hawk, 19, 30, "魔力不够")]
    [InlineData(Heal, 60, 4, null)]
    [InlineData(Heal, 14, 4, "魔力不够")]
    [InlineData(Undead, 11, 30, "魔力不够")]
    [InlineData(Undead, 60, 30, "先在身边摆个头骨")]
    public void ASpellThatDoesNotComeSaysWhy(int magic, float mana, int frames, string? word)
    {
        Select(magic, mana);
        Press(GameAction.Use, frames);
        Assert.Equal(word, LastWord);
    }

    [Fact]
    public void TheWaitForTheNextCastIsToldToWhoPressesAgain()
    {
        Select(Heal, 60);
        Press(GameAction.Use, 60);
        Assert.Null(LastWord);
        Press(GameAction.Use, 4);
        Assert.Equal("再等 3 秒", LastWord);
    }

    [Fact]
    public void AFingerIsToldToPushTheStickAndForHowLong()
    {
        Select(Heal, 60);
        Swipe(default, default);
        var stick = Middle(Node<SceneMain>("JoyStickItem"));
        Swipe(stick, stick);
        Assert.Equal((60, "往外推"), (World.Entities.Get<PlayerInfomationComponent>(Player).mp, LastWord));
        Swipe(stick, stick + new Vector2(0, 60));
        Assert.Equal(45, World.Entities.Get<PlayerInfomationComponent>(Player).mp);
        Select(Hawk, 60);
        Swipe(stick, stick + new Vector2(0, 60));
        Assert.Equal("推住 1.5 秒", LastWord);
    }

    [Fact]
    public void APushThatAPauseHasEndedIsNoTap()
    {
        Select(Heal, 60);
        Swipe(default, default);
        var stick = Middle(Node<SceneMain>("JoyStickItem"));
        InputFeed.Finger(1, stick, TouchStage.Began);
        Frames();
        InputFeed.Finger(1, stick + new Vector2(0, 60), TouchStage.Moved);
        Frames();
        GameplayPause.PauseForSoloMenu();
        InputFeed.Finger(1, stick + new Vector2(0, 60), TouchStage.Ended);
        Frames(2);
        GameplayPause.ResumeFromSoloMenu();
        Frames(2);
        Assert.Null(LastWord);
    }

    [Fact]
    public void AStaffWithoutManaSaysSo()
    {
        Select(RubyStaff, 3);
        Press(GameAction.Dig, 30);
        Assert.Equal("魔力不够", LastWord);
    }
}
