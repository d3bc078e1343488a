namespace Thornveil.Platform.Channels;

/// <summary>Signs in through TapTap's dialog. A login that fails leaves the current user as he was.</summary>
public sealed class TapTapLoginService : LoginService
{
    public const int LoginTimeoutSeconds = 120;

    const string Warning = "[TapLogin] ";

    readonly record struct Answer(PlatformResult Result, TapTapAccount? Account = null);

    public override void Login(UserCallback? callback) => AskDialog().Then(answer =>
    {
        NativeSdks.Try(Warning, () => NativeSdks.TapTap.CloseLoginPanel());
        Deliver(answer, callback);
    });

    /// <summary>Takes the account that the SDK still remembers, without a dialog.</summary>
    public void TryRestoreSession(UserCallback? callback) => AskMemory().Then(answer => Deliver(answer, callback));

    public override void Logout(ResultCallback? callback)
    {
        NativeSdks.Try("[TapLogin] Logout ", () => NativeSdks.TapTap.Logout());
        NativeSdks.Try("[TapCompliance] Exit ", () => NativeSdks.TapTap.ExitCompliance());
        base.Logout(callback);
    }

    static async Task<Answer> AskDialog()
    {
        try
        {
            var login = NativeSdks.TapTap.Login(["public_profile"]);
            if (await Task.WhenAny(login, MainThreadTasks.Delay(LoginTimeoutSeconds)).OnMainThread() == login)
                return AnswerOf(await login.OnMainThread(), "Tap 登录无返回");

            NativeSdks.Try(Warning, () => NativeSdks.TapTap.Logout());
            return new(PlatformResult.Fail(LoginCode.TimedOut, "登录超时"));
        }
        catch (OperationCanceledException)
        {
            return new(PlatformResult.Fail(LoginCode.Cancelled, "用户取消登录"));
        }
        catch (Exception failure)
        {
            Debug.LogWarning(Warning + failure.Message);
            return new(PlatformResult.Fail(failure.Message));
        }
    }

    static async Task<Answer> AskMemory()
    {
        try
        {
            return AnswerOf(await NativeSdks.TapTap.CurrentAccount().OnMainThread(), "未登录");
        }
        catch (Exception failure)
        {
            return new(PlatformResult.Fail(failure.Message));
        }
    }

    static Answer AnswerOf(TapTapAccount? account, string whenNone) =>
        new(account is null ? PlatformResult.Fail(whenNone) : PlatformResult.Ok(), account);

    void Deliver(Answer answer, UserCallback? callback)
    {
        var user = answer.Account is { } account ? BindAccount(account) : null;
        callback?.Invoke(answer.Result, user);
        if (user is { Uid: not "" })
            NativeSdks.Try("[TapCompliance] Startup ", () => NativeSdks.TapTap.StartCompliance(user.Uid));
    }

    PlatformUser BindAccount(TapTapAccount account)
    {
        var user = CurrentUser = new()
        {
            ChannelId = TapTapPlatformChannel.Tag,
            Uid = account.OpenId,
            Token = account.AccessToken ?? account.UnionId,
            NickName = account.Name,
        };
        AppData.SignIn(user.ChannelId, user.Uid, user.Token);
        AppData.channelUid = account.UnionId;
        return user;
    }
}
