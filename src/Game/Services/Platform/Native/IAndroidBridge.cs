namespace Thornveil.Platform;

/// <summary>Java classes and objects. Any call may throw.</summary>
public interface IAndroidBridge
{
    IJavaObject OpenClass(string className);
    IJavaObject CurrentActivity();
}

/// <summary>A handle on an object, or on a class, whose methods and fields are then the static ones.</summary>
public interface IJavaObject : IDisposable
{
    object? Call(string method, params object?[] args);
    object? Field(string name);
}

/// <summary>The 4399 game box.</summary>
public interface IHykbSdk
{
    void Logout();
    void OpenGameDetail();
}

public interface IUmengSdk
{
    void Start(string appKey, string channel, bool logs);
}
