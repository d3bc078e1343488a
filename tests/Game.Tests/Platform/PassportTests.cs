/*
 * Takes the passport adapter through sign-in, registration and real-name check against a local
 * HTTPS server. The constructor stores the server's address and installs the adapter; a test then
 * sets the reply with Says, fills a form through Submit and waits for the panel or tip that
 * follows. What was sent is read from server.Asked, and what was kept from the passport list, the
 * role list and AppData.
 */
using Engine.Storage;
using Thornveil.Platform;

namespace Thornveil.Tests;

public class PassportTests : TitleFixture
{
    /// <summary>
    /// The password is full of characters that mean something in a URL-encoded form, and the token
    /// contains the bar that separates entries in the old passport list. Digits 7 to 14 of the card
    /// are the birth date, here 19900307.
    /// </summary>
    const string Password = "p&w=d #%+1", Token = "to:k|en", AdultsCard = "11010119900307123X";

    readonly HttpsServer server = new();

    public PassportTests()
    {
        Preferences.SetString(nameof(AppData.zenloUrl), server.Address);
        UseAdapter<SDKInteractive_Zenlo>();
    }

    public override void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    [Fact]
    public void APassportSignsInAndIsOfferedAgainWithoutAnySecretLyingAbout()
    {
        server.Says(Welcome(AdultsCard));
        SignIn();
        Submit<PanelPassportLogin>("[CLK]BtnLogin");
        Await(IsShown<PanelGamePortal>);
        Assert.Equal(("zenloplay", "42", Token), (AppData.channel, AppData.channelUidChecked, AppData.channelToken));
        Assert.True(AppData.age > 30);
        AssertNothingTells(Password, Token, AdultsCard);
        string key = DataFolder.PathOf(PasswordVault.KeyFileName);
        // The key must be readable and writable by its owner alone; Windows has no such file mode
        // to ask for.
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(key));

        Restart();
        Startup.Launch(new WorldSize(64, 64));
        // The constructor does not run again after Restart, so the trust and the adapter are set
        // up once more.
        server.BeTrusted();
        UseAdapter<SDKInteractive_Zenlo>();
        SignIn();
        Click<PanelPassportSelect>("[CLK]BtnLogin");
        Await(IsShown<PanelGamePortal>);
        // Nothing was typed the second time, so the equal passwords show that the stored one came
        // back unchanged.
        Assert.Equal(
            [("doLoginServer", Password), ("doLoginServer", Password)], server.Asked.Select(asked => (asked["a"], asked["pwd"])));
    }

    [Theory]
    [InlineData("""{"ret":"-4"}""", "Zenlo登录失败，密码不正确!")]
    [InlineData("""{"ret":-7}""", "Zenlo登录失败，未知错误：-7")]
    [InlineData("""{"ret":1}""", "Zenlo登录失败，返回的数据无法识别!")]
    [InlineData("<html>", "Zenlo登录失败，返回的数据无法识别!")]
    [InlineData("", "Zenlo登录失败，登录返回空数据!")]
    [InlineData(null, "Zenlo登录失败，请检查网络后重新登录！(HTTP 500)")]
    public void ARefusalIsToldAndTheButtonWorksAgain(string? reply, string tip)
    {
        server.Says(reply);
        SignIn();
        Submit<PanelPassportLogin>("[CLK]BtnLogin");
        Await(() => LastTip is not null);
        Assert.Equal(tip, LastTip);
        Assert.Empty(PassportMgrModel.Instance.list);

        server.Says(Welcome(AdultsCard));
        // The fields are not written again, so the form must have kept them and released its
        // button.
        Click<PanelPassportLogin>("[CLK]BtnLogin");
        Await(IsShown<PanelGamePortal>);
    }

    [Fact]
    public void APasswordNeverTravelsUnencrypted()
    {
        // The same port without encryption: the refusal has to come before any connection is made.
        Preferences.SetString(nameof(AppData.zenloUrl), $"http://localhost:{server.Port}/");
        SignIn();
        Submit<PanelPassportLogin>("[CLK]BtnLogin");
        Assert.StartsWith("Zenlo登录失败", LastTip);
        Assert.False(server.WasReached);
    }

    [Theory]
    [InlineData(""), InlineData("123"), InlineData("110101abcdefgh123X")]
    [InlineData("11010100010101123X"), InlineData("11010119901340123X")]
    public void ANumberThatNoCardHasMakesNobodyAnAdult(string idCard)
    {
        // An adult's age left from before, which the unusable number must overwrite.
        AppData.age = 30;
        server.Says(Welcome(idCard));
        SignIn();
        Submit<PanelPassportLogin>("[CLK]BtnLogin");
        Await(IsShown<PanelFcmRealNameTip>);
        Assert.Equal(0, AppData.age);
    }

    [Fact]
    public void ANewAccountIsVerifiedAndItsCharactersGetTheirIdsFromTheServer()
    {
        server.Says(Welcome(AdultsCard));
        SignIn();
        Click<PanelPassportLogin>("[CLK]BtnRegister");
        Submit<PanelPassportRegister>("[CLK]BtnRegister");
        Await(IsShown<PanelFcmRealNameTip>);
        Seconds(1);
        Click<PanelFcmRealNameTip>("[CLK]BtnOk");

        Write<PanelRealName>("InputName", "张&三");
        Write<PanelRealName>("InputIdentityCard", "123");
        Click<PanelRealName>("[CLK]BtnOK");
        // Still the one request from the registration, so the malformed number was caught without
        // asking the server.
        Assert.Equal(("身份证号码格式不正确", 1), (LastTip, server.Asked.Count));

        // Someone who turned 17 two days ago, whatever day the test runs on.
        string card = $"110101{DateTime.Now.AddYears(-17).AddDays(-2):yyyyMMdd}1234";
        Write<PanelRealName>("InputIdentityCard", card);
        Click<PanelRealName>("[CLK]BtnOK");
        Await(() => !IsShown<PanelRealName>());
        Assert.Equal((17, "张&三", "42"), (AppData.age, server.Asked.Last()["name"], server.Asked.Last()["uid"]));
        AssertNothingTells(card, "张&三");

        Preferences.SetString(nameof(AppData.gmUrl), server.Address);
        // The id is larger than a 32-bit integer can hold, so it must be read and stored as a
        // 64-bit one.
        server.Says("""{"status":"1","game_uid":9000000000}""");
        RoleRegistration.Create(new() { characterName = "小禾" }, _ => { });
        Await(() => RoleInfo.ReadAll() is [{ id: 9000000000 }]);
        // The server hands out the same id again; the second character must fail and leave the
        // first untouched.
        RoleRegistration.Create(new() { characterName = "冒名" }, _ => { });
        Await(() => LastTip == "创建角色失败，无法写入存档");
        Assert.Equal("小禾", Assert.Single(RoleInfo.ReadAll()).name);
    }

    [Fact]
    public void AGuestDoesNotInheritTheAgeOfWhoeverCameBefore()
    {
        AppData.age = 30;
        PassportMgrModel.Instance.AddPassport(PhysicalNetworkInterface.mac, null);
        SignIn();
        Click<PanelPassportSelect>("[CLK]BtnLogin");
        Click<PanelGamePortal>("[CLK]singlePlayer");
        // Were the 30 still in force, he would be let in; the guest's age is unknown and counts as
        // too young.
        Assert.Equal(PlayTimeRules.TooYoung, TextOf<PanelFcmQuitTip>("descT"));
        Assert.False(server.WasReached);
    }

    [Fact]
    public void PlainPasswordsAreSealedAndForgettingTheLastAccountLeadsToTheFormAndBack()
    {
        // Accounts and passwords alternate, so the fifth entry has no password and is dropped.
        Preferences.SetString(PlayerPrefsHelper.Passport, "first|one|second|plain-two|odd");
        SignIn();
        Click<PanelPassportSelect>("[CLK]OpenPulldown");
        ForgetTheFirst();
        Assert.Equal("second", TextOf<PanelPassportSelect>("Account/Text"));
        // A new model reads the list from storage, which shows that the sealed password can be
        // opened again.
        Assert.Equal("plain-two", Assert.Single(new PassportMgrModel().list).password);
        AssertNothingTells("plain-two");

        ForgetTheFirst();
        Click<PanelPassportLogin>("[CLK]BtnBack");
        Assert.True(Node<PanelLogin>("[CLK]BtnLogin").Active);

        // Deletes whatever is at index 0, so the second call removes the account that has moved
        // up.
        static void ForgetTheFirst() => HudFixture.Click(
            Node<PanelPassportSelect>("ScrollView").Get<Vesk.Utils.Components.ScrollView>()!.GetGameObject(0)!.Find("Delete")!);
    }

    static string Welcome(string idCard) => $$"""{"ret":1,"uid":42,"token":"{{Token}}","adult":1,"idcard":"{{idCard}}"}""";

    /// <summary>
    /// Returns right after the click, before any reply, so callers have to wait for the outcome.
    /// </summary>
    static void Submit<TForm>(string button) where TForm : ViewBase
    {
        Write<TForm>("InputAccount", "xiaohe");
        Write<TForm>("InputPassword", Password);
        Click<TForm>(button);
    }
}
