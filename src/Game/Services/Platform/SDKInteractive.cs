using System.Collections;
using Engine.Hosting;

namespace Thornveil.Platform;

/// <summary>The channel through which the game is published. It also runs routines for classes that have no object.</summary>
public sealed class SDKInteractive : MonoSingle<SDKInteractive>
{
    public const int Success = 1;

    public static SDKInteractive? GetInstance() => App.IsRunning ? Instance : null;

    /// <summary>
    /// Answers with a code and whether the text holds a sensitive word. The desktop has no service that
    /// objects.
    /// </summary>
    public IEnumerator FilterSensitiveWords(string content, Action<int, bool> resultCallBack)
    {
        resultCallBack(Success, false);
        yield break;
    }
}
