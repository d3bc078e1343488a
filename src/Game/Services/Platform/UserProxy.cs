namespace Thornveil;

public sealed class UserModel : Model
{
    public ulong UserId { get; set => Set(ref field, value, "userId"); }
    public string? UserName { get; set => Set(ref field, value, "userName"); }
}

/// <summary>The user as the game's own server knows him.</summary>
public sealed class UserProxy : ProxyBase
{
    public UserModel userModel { get; } = new();

    public void SetUserModel(ulong userId, string? userName)
    {
        userModel.UserId = userId;
        userModel.UserName = userName;
    }

    protected override void OnCreate() => cache = true;

    protected override void OnDestroy()
    {
        userModel.Dispose();
        base.OnDestroy();
    }
}
