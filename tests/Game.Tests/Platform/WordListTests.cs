namespace Thornveil.Tests;

/// <summary>The words that the game is shipped with.</summary>
public class WordListTests : GameFixture
{
    [Theory]
    [InlineData("苹果免费领取，火把每人三支")]
    [InlineData("古代练兵场，第三代练功房，第2代练功房")]
    [InlineData("理由交代充分，可以替代充电灯")]
    [InlineData("那个时代充满危险，现代充值中心只剩废墟")]
    [InlineData("我电脑残影好重，头脑残存一点理智")]
    [InlineData("参加微信群，参加QQ群，有空加微信聊")]
    [InlineData("这里刷金币很快，外挂会被没收账号")]
    [InlineData("他走私服装，我今天穿私服")]
    [InlineData("微博彩蛋，赌博彩头是两块铁锭")]
    public void WhatPeopleSayInEarnestIsNoOffence(string text) => Assert.Equal(text, FilterHelper.FilterWords(text));

    [Theory]
    [InlineData("笨蛋"), InlineData("你们都脑残吧")]
    [InlineData("找代练，价格好说"), InlineData("低价代充"), InlineData("代刷金币")]
    [InlineData("加我微信"), InlineData("加微信领红包"), InlineData("加QQ领红包"), InlineData("免费领取会员")]
    [InlineData("高价收账号"), InlineData("出售账号"), InlineData("私服发布"), InlineData("博彩平台")]
    public void InsultsAndTradeAreMasked(string text) => Assert.True(FilterHelper.HaveIllegalName(text));
}
