namespace Thornveil.Platform.Channels;

/// <summary>What all logins share: they keep the current user, and switching means signing out and in again.</summary>
public abstract class LoginService : ILoginService
{
    public bool IsLoggedIn => CurrentUser is not null;
    public PlatformUser? CurrentUser { get; protected set; }

    public void Init(ResultCallback? callback) => callback?.Invoke(PlatformResult.Ok());
    public abstract void Login(UserCallback? callback);
    public virtual void SwitchAccount(UserCallback? callback) => Logout(_ => Login(callback));

    public virtual void Logout(ResultCallback? callback)
    {
        CurrentUser = null;
        callback?.Invoke(PlatformResult.Ok());
    }
}
